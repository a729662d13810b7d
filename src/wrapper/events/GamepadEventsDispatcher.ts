import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { InteractiveObject } from '../../display/InteractiveObject';
import type { Stage } from '../../display/Stage';
import { StageAlign } from '../../display/stage/StageAlign';
import { StageScaleMode } from '../../display/stage/StageScaleMode';
import type { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { FocusEvent } from '../../events/input/FocusEvent';
import { as3 } from '../../kernel/class';
import { GamepadEvent } from './GamepadEvent';

/** The road by which the gamepad's events reach the game. */
export class GamepadEventsDispatcher extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.base.events::GamepadEventsDispatcher');
  }

  /** What the gamepad has on the stage. Fingers on it take the focus, which belongs to the game. @internal */
  static readonly __layers: DisplayObjectContainer[] = [];
  private static _stage: Stage | null = null;
  /** What had the focus before a finger took it. */
  private static _oldFocus: InteractiveObject | null = null;

  static setStage(stage: Stage): void {
    this._stage = stage;
    stage.scaleMode = StageScaleMode.NO_SCALE;
    stage.align = StageAlign.TOP_LEFT;
    stage.addEventListener(FocusEvent.MOUSE_FOCUS_CHANGE, () => {
      if (!this.isOwn(stage.focus)) this._oldFocus = stage.focus;
    });
  }

  private static isOwn(object: InteractiveObject | null): boolean {
    return !!object && this.__layers.some(layer => layer.contains(object));
  }

  /** To whatever has the focus, then to the stage. */
  static sendEvent(event: Event): void {
    const stage = this._stage;
    if (!stage) return;
    if (this.isOwn(stage.focus)) stage.focus = event.type === GamepadEvent.VIEWPORT ? null : this._oldFocus;
    const { focus } = stage;
    if (focus && (focus as unknown) !== stage) focus.dispatchEvent(event);
    stage.dispatchEvent(event);
  }
}
