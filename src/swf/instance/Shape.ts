import { Shape as PublicShape } from '../../display/Shape';
import { as3 } from '../../kernel/class';
import { Graphics } from '../../render2d/vector/Graphics';
import type { TagDefineShape } from '../tags/TagDefineShape';
import { showsTag } from './showsTag';

/** A shape of a movie. All that show it share one drawing until somebody draws into theirs. */
export class Shape extends showsTag<TagDefineShape, typeof PublicShape>(PublicShape, 'Shape') {
  static {
    as3(this, 'flash.__native.format.swf.instance::Shape');
  }

  override __build(tag: TagDefineShape): void {
    const drawing = (tag.graphics ??= new Graphics().__fromTag(tag, 0)) as Graphics;
    Graphics.__clone__lazy(drawing, (this.__internal._graphics ??= new Graphics()));
  }
}
