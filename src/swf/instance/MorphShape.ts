import { MorphShape as PublicMorphShape } from '../../display/MorphShape';
import { Shape } from '../../display/Shape';
import { as3 } from '../../kernel/class';
import { Graphics } from '../../render2d/Graphics';
import type { TagDefineMorphShape } from '../tags/TagDefineMorphShape';
import { showsTag } from './showsTag';

/** A shape of a movie between two forms. What was drawn for a ratio is there for all that show the shape. */
export class MorphShape extends showsTag<TagDefineMorphShape, typeof PublicMorphShape>(PublicMorphShape, 'MorphShape') {
  static {
    as3(this, 'flash.__native.format.swf.instance::MorphShape');
  }

  /** The timeline has said how far the shape has turned, if it does so at all. */
  override __build(tag: TagDefineMorphShape): void {
    if (!this.__internal.__currentState) this.__setRatio(0);
  }

  override __setRatio(ratio: number): void {
    const tag = this.__tag;
    const internal = this.__internal;
    if (!tag || ratio === internal.__currentRatio) return;
    const states = (internal.__shapeStates ??= new Map());
    if (!states.has(ratio)) {
      const drawings = (tag.graphics ??= new Map()) as Map<number, Graphics>;
      let drawing = drawings.get(ratio);
      if (!drawing) drawings.set(ratio, (drawing = new Graphics().__fromTag(tag, ratio)));
      const state = new Shape();
      Graphics.__clone__lazy(drawing, (state.__internal._graphics = new Graphics()));
      states.set(ratio, state);
    }
    super.__setRatio(ratio);
  }
}
