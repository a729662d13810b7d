import type { Event } from '../../events/Event';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { as3 } from '../../kernel/class';
import type { BaseControl } from '../controls/base/BaseControl';

/** A key that a touch control has pressed or released. */
export class GamepadKeyboardEvent extends KeyboardEvent {
  static {
    as3(this, 'com.quillfenlab.events::GamepadKeyboardEvent');
  }

  static override readonly KEY_DOWN: string = KeyboardEvent.KEY_DOWN;
  static override readonly KEY_UP: string = KeyboardEvent.KEY_UP;

  readonly control: BaseControl;

  constructor(
    type: string,
    keyCode: uint,
    control: BaseControl,
    bubbles: boolean = false,
    cancelable: boolean = false,
  ) {
    super(type, bubbles, cancelable, 0, keyCode);
    this.control = control;
  }

  override clone(): Event {
    return new GamepadKeyboardEvent(this.type!, this.keyCode, this.control, this.bubbles, this.cancelable);
  }
}
