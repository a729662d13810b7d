import { Sprite as PublicSprite } from '../../display/Sprite';
import { as3 } from '../../kernel/class';
import { playsTimeline } from './playsTimeline';

/** A clip of a movie that only ever shows its first frame. */
export class Sprite extends playsTimeline(PublicSprite) {
  static {
    as3(this, 'flash.__native.format.swf.instance::Sprite');
  }

  override constructFromTag(...values: unknown[]): void {
    this.__maxTotalFrames = 1;
    super.constructFromTag(...values);
  }
}
