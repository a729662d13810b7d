import { as3 } from '../../kernel/class';
import { ControlModel } from './ControlModel';

/** A stick: `x` and `y` run from -1 to 1, right and down; angles are degrees, 0 to the right and 90 down. */
export abstract class StickModel extends ControlModel {
  angle: number = 0;
  x: number = 0;
  y: number = 0;
  /** Where the knob is drawn; its distance is 1 at the rim. */
  viewAngle: number = 0;
  viewDistance: number = 0;
  verticalMove: boolean = false;
  horizontalMove: boolean = false;
}

export class JoystickModel extends StickModel {
  static {
    as3(this, 'com.quillfenlab.models.controls::JoystickModel');
  }
}

export class CameraModel extends StickModel {
  static {
    as3(this, 'com.quillfenlab.models.controls::CameraModel');
  }
}

/** Angles are degrees to the right of upright. The drawn one follows the other. */
export class WheelRotateModel extends ControlModel {
  static {
    as3(this, 'com.quillfenlab.models.controls::WheelRotateModel');
  }

  angle: number = 0;
  x: number = 0;
  y: number = 0;
  viewAngle: number = 0;
  viewDistance: number = 0.66;
}
