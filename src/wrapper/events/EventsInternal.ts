import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';

/** What the gamepad's own models and managers tell each other. */
export class EventsInternal extends Event {
  static {
    as3(this, 'com.quillfenlab.base.events::EventsInternal');
  }

  static readonly UPDATE_GAMEDATA: string = 'update_gamedata';

  result: unknown;

  constructor(type: string, result: unknown = null, bubbles: boolean = false, cancelable: boolean = false) {
    super(type, bubbles, cancelable);
    this.result = result;
  }

  override clone(): Event {
    return new EventsInternal(this.type!, this.result, this.bubbles, this.cancelable);
  }
}
