/*
 * Adds a tap position to the gesture event in its interface only: the constructor accepts the
 * coordinates, but no field holds them and the getters return 0. Phase and modifier keys live in
 * the base class, so this class has no state of its own.
 */
import { as3 } from '../../kernel/class';
import type { Event } from '../Event';
import { GestureEvent } from './GestureEvent';

export class PressAndTapGestureEvent extends GestureEvent {
  static {
    as3(this, 'flash.events::PressAndTapGestureEvent');
  }

  static readonly GESTURE_PRESS_AND_TAP: string = 'gesturePressAndTap';

  constructor(
    type: string,
    bubbles: boolean = true,
    cancelable: boolean = false,
    phase: string | null = null,
    localX: number = 0,
    localY: number = 0,
    tapLocalX: number = 0,
    tapLocalY: number = 0,
    ctrlKey: boolean = false,
    altKey: boolean = false,
    shiftKey: boolean = false,
  ) {
    // The tap coordinates are left out because the base constructor has no place for them; passed
    // on, they would land in ctrlKey and altKey.
    super(type, bubbles, cancelable, phase, localX, localY, ctrlKey, altKey, shiftKey);
  }

  get tapLocalX(): number {
    return 0;
  }
  set tapLocalX(value) {}

  get tapLocalY(): number {
    return 0;
  }
  set tapLocalY(value) {}

  get tapStageX(): number {
    return this.getTapStageX();
  }

  get tapStageY(): number {
    return this.getTapStageY();
  }

  override clone(): Event {
    // The two tap values are always 0 and serve to keep the modifier keys in their positions.
    return new PressAndTapGestureEvent(
      this._type,
      this._bubbles,
      this._cancelable,
      this.phase,
      this.localX,
      this.localY,
      this.tapLocalX,
      this.tapLocalY,
      this.ctrlKey,
      this.altKey,
      this.shiftKey,
    );
  }

  override toString(): string {
    return this.__show('PressAndTapGestureEvent', 'phase localX localY tapLocalX tapLocalY ctrlKey altKey shiftKey');
  }

  private getTapStageX(): number {
    return 0;
  }

  private getTapStageY(): number {
    return 0;
  }
}
