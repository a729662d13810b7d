import type { Stage } from '../../display/Stage';
import { StageAlign } from '../../display/stage/StageAlign';
import { StageScaleMode } from '../../display/stage/StageScaleMode';
import type { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { ThemeBackground } from '../themes/ThemeBackground';

/** The road by which the gamepad's events reach the game. */
export class GamepadEventsDispatcher extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.base.events::GamepadEventsDispatcher');
  }

  private static _stage: Stage | null = null;

  static setStage(stage: Stage): void {
    this._stage = stage;
    stage.scaleMode = StageScaleMode.NO_SCALE;
    stage.align = StageAlign.TOP_LEFT;
  }

  /** To whatever has the focus, then to the stage. The border, which takes the focus when it is touched, loses it. */
  static sendEvent(event: Event): void {
    const stage = this._stage;
    if (!stage) return;
    if (stage.focus instanceof ThemeBackground) stage.focus = null;
    const { focus } = stage;
    if (focus && (focus as unknown) !== stage) focus.dispatchEvent(event);
    stage.dispatchEvent(event);
  }
}
