import { as3 } from '../../kernel/class';
import { GamepadCameraEvent } from '../events/analogueEvents';
import { CameraModel } from '../models/stickModels';
import { FloatingStick } from './base/FloatingStick';

/** A pad to look around with. */
export class ControlCamera extends FloatingStick {
  static {
    as3(this, 'com.quillfenlab.controls::ControlCamera');
  }

  constructor(
    position: string = 'auto',
    controlID: int = -1,
    verticalMove: boolean = true,
    horizontalMove: boolean = true,
    arrowsMode: boolean = false,
  ) {
    super('camera', position, controlID, verticalMove, horizontalMove, arrowsMode, GamepadCameraEvent);
  }

  override initModel(position: string): void {
    this._controlModel = new CameraModel(position);
  }
}
