import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { Stage } from '../../display/Stage';
import { StageAlign } from '../../display/stage/StageAlign';
import { StageScaleMode } from '../../display/stage/StageScaleMode';
import type { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { FocusEvent } from '../../events/input/FocusEvent';
import { as3 } from '../../kernel/class';

/** The road by which the gamepad's events reach the game: that of a keyboard's keys. */
export class GamepadEventsDispatcher extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.base.events::GamepadEventsDispatcher');
  }

  /** What the gamepad has on the stage. @internal */
  static readonly __layers: DisplayObjectContainer[] = [];
  private static _stage: Stage | null = null;

  static setStage(stage: Stage): void {
    this._stage = stage;
    stage.scaleMode = StageScaleMode.NO_SCALE;
    stage.align = StageAlign.TOP_LEFT;
    // The focus belongs to the game. Fingers on the gamepad would take it.
    stage.addEventListener(FocusEvent.FOCUS_IN, ({ target, relatedObject }: FocusEvent) => {
      if (this.__layers.some(layer => layer.contains(target))) stage.focus = relatedObject;
    });
  }

  /** To whatever has the focus, and from there up to the stage. */
  static sendEvent(event: Event): void {
    const stage = this._stage;
    if (!stage) return;
    const { focus } = stage;
    (focus?.stage ? focus : stage).dispatchEvent(event);
  }
}
