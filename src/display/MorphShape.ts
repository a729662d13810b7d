import { as3 } from '../kernel/class';
import { Graphics } from '../render2d/vector/Graphics';
import { DisplayObject } from './DisplayObject';
import { DIRTY_CONTENT } from './internal/bits';
import { MorphShapeInternal } from './internal/MorphShapeInternal';

/**
 * A shape between two forms. Each ratio that has been shown has a state of its own, so an animation that comes round again
 * blends and rasterises nothing. Movies make the states.
 */
export class MorphShape extends DisplayObject {
  static {
    as3(this, 'flash.display::MorphShape');
  }

  declare readonly __internal: MorphShapeInternal;

  override __createInternal(): MorphShapeInternal {
    return new MorphShapeInternal(this);
  }

  /** @internal Shows the state for the ratio, from 0 to 1, if there is one. */
  __setRatio(ratio: number): void {
    const internal = this.__internal;
    const state = ratio === internal.__currentRatio ? null : internal.__shapeStates?.get(ratio);
    if (!state) return;
    internal.__currentRatio = ratio;
    this.__setCurrentState(state);
  }

  /** @internal */
  __setCurrentState(state: DisplayObject): DisplayObject {
    const internal = this.__internal;
    if (internal.__currentState === state) return state;
    internal.__exchangeState(state);
    Graphics.__clone__lazy(state.__internal._graphics!, (internal._graphics ??= new Graphics()));
    this.__setDirty(DIRTY_CONTENT);
    return state;
  }

  override __concatTotalFrames(frames: int): void {
    super.__concatTotalFrames(frames);
    this.__internal.__currentState?.__concatTotalFrames(this.__internal._totalFrames + frames);
  }

  override toString(): string {
    return '[object MorphShape]';
  }
}
