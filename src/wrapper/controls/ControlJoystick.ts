import { as3 } from '../../kernel/class';
import { GamepadJoystickEvent } from '../events/analogueEvents';
import { JoystickModel } from '../models/stickModels';
import { FloatingStick } from './base/FloatingStick';

export class ControlJoystick extends FloatingStick {
  static {
    as3(this, 'com.quillfenlab.controls::ControlJoystick');
  }

  constructor(
    position: string = 'auto',
    controlID: int = -1,
    verticalMove: boolean = true,
    horizontalMove: boolean = true,
    arrowsMode: boolean = false,
  ) {
    super('joystick', position, controlID, verticalMove, horizontalMove, arrowsMode, GamepadJoystickEvent);
  }

  override initModel(position: string): void {
    this._controlModel = new JoystickModel(position);
  }
}
