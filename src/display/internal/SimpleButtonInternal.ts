import { as3 } from '../../kernel/class';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import type { DisplayObject } from '../DisplayObject';
import type { DisplayObjectStats } from '../DisplayObjectStats';
import { InteractiveObjectInternal } from '../InteractiveObjectInternal';
import type { SimpleButton } from '../SimpleButton';
import type { Stage } from '../Stage';
import type { DisplayObjectInternal } from './DisplayObjectInternal';
import { showsState } from './showsState';

/** Shows one of a button's states, and is hit where its hit-test state is, or else the one on show. */
export class SimpleButtonInternal extends showsState(InteractiveObjectInternal) {
  static {
    as3(this, 'flash.__native.display::SimpleButtonInternal');
  }

  declare readonly __external: SimpleButton;

  /** The pointer came over the button while it was pressed: no over state until it leaves or is released. */
  __ignoreEvent: boolean = false;

  override __isInteractiveStrict(): boolean {
    return true;
  }

  /** A button that was pressed and has no down state shows the up state again from the next frame on. */
  private __showSomething(): void {
    if (!this.__currentState) this.__external.__setCurrentState(this.__external.__upState);
  }

  override __predraw(ctx: WebGLContext2D, scope: int, maskMode: int): boolean {
    this.__showSomething();
    return super.__predraw(ctx, scope, maskMode);
  }

  override __setDirty0(): void {
    this.__showSomething();
    super.__setDirty0();
  }

  override __stats(stats: DisplayObjectStats): void {
    this.__showSomething();
    super.__stats(stats);
  }

  override __hitTest(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
    owner: DisplayObjectInternal,
  ): boolean {
    if (!this.__isHitPossible(x, y, owner)) return false;
    if (!interactiveOnly) {
      this.__hitTestStates(x, y, shapeFlag, hits, false);
      return false;
    }
    if (!this.__hitTestStates(x, y, shapeFlag, null, true)) return false;
    // One that lets the mouse through still hides what lies below.
    if (hits && this._mouseEnabled) hits.push(owner.__external);
    return true;
  }

  /** A tap can be over before the next frame shows something again, so the up state is hit in the meantime. */
  private __hitTestStates(
    x: number,
    y: number,
    shapeFlag: boolean,
    hits: DisplayObject[] | null,
    interactiveOnly: boolean,
  ): boolean {
    const button = this.__external;
    const shown = (this.__currentState ?? button.__upState)?.__internal;
    const area = button.hitTestState?.__internal ?? shown;
    if (!area) return false;
    // The area is placed under the button for the time of the test, wherever it belongs.
    const { __renderParent } = area;
    const isElsewhere = __renderParent !== button;
    if (isElsewhere) {
      area.__renderParent = button;
      area.__setWorldTransformInvalid();
    }
    const isHit = area.__hitTest(x, y, shapeFlag, hits, interactiveOnly, shown ?? area);
    if (isElsewhere) {
      area.__renderParent = __renderParent;
      area.__setWorldTransformInvalid();
    }
    return isHit;
  }

  override __setStageChildren(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    super.__setStageChildren(stage, stageInternal, suppress);
    const area = this.__external.hitTestState;
    if (area && !area.parent) area.__broadcastSetStage(stage, true, true);
  }
}
