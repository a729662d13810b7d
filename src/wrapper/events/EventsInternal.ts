import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';

/** What the gamepad's own models and managers tell each other. */
export class EventsInternal extends Event {
  static {
    as3(this, 'com.quillfenlab.base.events::EventsInternal');
  }

  static readonly UPDATE_GAMEDATA: string = 'update_gamedata';
  /** With `{ type, state }` of the button. */
  static readonly CONTROL_UPDATE: string = 'control_update';
  /** A control, or a button in it, is shown, hidden, enabled or disabled. */
  static readonly CONTROL_STATE_CHANGE: string = 'control_state_change';
  static readonly CONTROL_BUTTON_KEY_CHANGE: string = 'control_button_key_change';

  result: unknown;

  constructor(type: string, result: unknown = null, bubbles: boolean = false, cancelable: boolean = false) {
    super(type, bubbles, cancelable);
    this.result = result;
  }

  override clone(): Event {
    return new EventsInternal(this.type!, this.result, this.bubbles, this.cancelable);
  }
}
