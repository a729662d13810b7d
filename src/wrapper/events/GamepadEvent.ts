import type { Rectangle } from '../../core/geom/Rectangle';
import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';

/** Tells the game where on the stage it lies. */
export class GamepadEvent extends Event {
  static {
    as3(this, 'com.quillfenlab.events::GamepadEvent');
  }

  static readonly VIEWPORT: string = 'viewport';

  data: Rectangle | null;

  constructor(type: string, data: Rectangle | null, bubbles: boolean = false, cancelable: boolean = false) {
    super(type, bubbles, cancelable);
    this.data = data;
  }

  override clone(): Event {
    return new GamepadEvent(this.type!, this.data, this.bubbles, this.cancelable);
  }
}
