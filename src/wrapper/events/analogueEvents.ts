import { Event } from '../../events/Event';
import { as3 } from '../../kernel/class';
import type { BaseControl } from '../controls/base/BaseControl';

/** How far a stick is from its middle, from -1 to 1, and in which direction. */
export abstract class StickEvent extends Event {
  constructor(
    type: string,
    readonly velocityX: number,
    readonly velocityY: number,
    readonly angle: number,
    readonly control: BaseControl,
    bubbles: boolean = false,
    cancelable: boolean = false,
  ) {
    super(type, bubbles, cancelable);
  }

  override clone(): Event {
    const { type, velocityX, velocityY, angle, control, bubbles, cancelable } = this;
    const Own = this.constructor as StickEventClass;
    return new Own(type!, velocityX, velocityY, angle, control, bubbles, cancelable);
  }
}

export interface StickEventClass {
  readonly START: string;
  readonly CHANGE: string;
  readonly END: string;
  new (...values: ConstructorParameters<typeof StickEvent>): StickEvent;
}

export class GamepadJoystickEvent extends StickEvent {
  static {
    as3(this, 'com.quillfenlab.events::GamepadJoystickEvent');
  }

  static readonly START: string = 'joystickStart';
  static readonly CHANGE: string = 'joystickChange';
  static readonly END: string = 'joystickEnd';
}

export class GamepadCameraEvent extends StickEvent {
  static {
    as3(this, 'com.quillfenlab.events::GamepadCameraEvent');
  }

  static readonly START: string = 'cameraStart';
  static readonly CHANGE: string = 'cameraChange';
  static readonly END: string = 'cameraEnd';
}

/** How far a steering wheel is turned, in degrees to the right. */
export class GamepadRotateEvent extends Event {
  static {
    as3(this, 'com.quillfenlab.events::GamepadRotateEvent');
  }

  static readonly START: string = 'rotateStart';
  static readonly CHANGE: string = 'rotateChange';
  static readonly END: string = 'rotateEnd';

  constructor(
    type: string,
    readonly angle: number,
    readonly control: BaseControl,
    bubbles: boolean = false,
    cancelable: boolean = false,
  ) {
    super(type, bubbles, cancelable);
  }

  override clone(): Event {
    return new GamepadRotateEvent(this.type!, this.angle, this.control, this.bubbles, this.cancelable);
  }
}
