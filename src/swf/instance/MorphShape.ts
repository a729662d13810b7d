import { MorphShape as PublicMorphShape } from '../../display/MorphShape';
import { Shape } from '../../display/Shape';
import type { Stage } from '../../display/Stage';
import { as3 } from '../../kernel/class';
import { Graphics } from '../../render2d/vector/Graphics';
import type { TagDefineMorphShape } from '../tags/TagDefineMorphShape';
import { showsTag } from './showsTag';

/** The states that all shapes on the stage may keep together, and the bytes of the movie that those of one may stand for. */
const MOST_STATES = 20_000;
const MOST_BYTES = 4e6;
let shownCount = 0;

/** A shape of a movie between two forms. What was drawn for a ratio is there for all that show the shape. */
export class MorphShape extends showsTag<TagDefineMorphShape, typeof PublicMorphShape>(PublicMorphShape, 'MorphShape') {
  static {
    as3(this, 'flash.__native.format.swf.instance::MorphShape', { fields: { __isShown: false } });
  }

  declare __isShown: boolean;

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
      const mostDrawings = MOST_BYTES / tag._tagContentLength;
      const state = this.__takeOldest(Math.min(mostDrawings, MOST_STATES / shownCount)) ?? new Shape();
      Graphics.__clone__lazy(drawingFor(tag, ratio, mostDrawings), (state.__internal._graphics ??= new Graphics()));
      states.set(ratio, state);
    }
    super.__setRatio(ratio);
  }

  /** When the shape has as many states as it may have, the oldest is used again. */
  private __takeOldest(most: number): Shape | null {
    const { __shapeStates: states, __currentState: current } = this.__internal;
    let oldest: Shape | null = null;
    for (const [ratio, state] of states!) {
      if (states!.size + 1 <= Math.max(2, most)) return oldest;
      if (state === current) continue;
      states!.delete(ratio);
      oldest = state;
    }
    return oldest;
  }

  override __broadcastSetStage(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    super.__broadcastSetStage(stage, stageInternal, suppress);
    const isShown = this.__internal._stage !== null;
    if (isShown !== this.__isShown) shownCount += isShown ? 1 : -1;
    this.__isShown = isShown;
  }
}

function drawingFor(tag: TagDefineMorphShape, ratio: number, most: number): Graphics {
  const drawings = (tag.graphics ??= new Map()) as Map<number, Graphics>;
  let drawing = drawings.get(ratio);
  if (drawing) return drawing;
  if (drawings.size >= most) drawings.delete(drawings.keys().next().value!);
  drawings.set(ratio, (drawing = new Graphics().__fromTag(tag, ratio)));
  return drawing;
}
