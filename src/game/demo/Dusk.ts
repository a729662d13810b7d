import { speedOf, type GaitName } from '../../../art/demo/gaits';
import type { SimpleButton } from '../../display/SimpleButton';
import type { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { as3, closure } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { Watchman } from './Watchman';

/** How wide the pictures are that make up the land. */
const TILE = 700;
/** After a click the watchman … */
const next: Record<GaitName, GaitName> = { stand: 'walk', walk: 'run', run: 'stand' };

/** The watchman on his round. The land passes by as fast as he goes, and what is far away more slowly. */
export class Dusk extends MovieClip {
  static {
    as3(this, '__00000000000000000000000000000de3.Demo::Dusk');
  }

  declare watchman: Watchman;
  declare next: SimpleButton;
  declare woods: Sprite;
  declare path: Sprite;
  declare briars: Sprite;
  declare meadow: Sprite;

  private way = 0;
  private speed = 0;

  constructor() {
    super();
    this.next.addEventListener(MouseEvent.CLICK, closure(this, 'sendOn'));
    this.addEventListener(Event.ENTER_FRAME, closure(this, 'pass'));
  }

  sendOn(): void {
    this.watchman.gait = next[this.watchman.gait];
  }

  pass(): void {
    const { watchman, woods, path, briars, meadow } = this;
    const goal = speedOf(watchman.currentLabel as GaitName) * watchman.scaleX;
    this.speed += (goal - this.speed) * 0.4;
    this.way += this.speed;
    woods.x = -((this.way * 0.3) % TILE);
    path.x = -(this.way % TILE);
    briars.x = -((this.way * 1.5) % TILE);
    meadow.x = -((this.way * 2) % TILE);
  }
}
