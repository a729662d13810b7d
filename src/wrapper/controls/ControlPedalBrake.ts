import { as3 } from '../../kernel/class';
import { OneKeyControl } from './base/OneKeyControl';

export class ControlPedalBrake extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlPedalBrake');
  }

  constructor(position: string = 'auto', keyCode: uint = 83, controlID: int = -1) {
    super('pedal_brake', position, keyCode, controlID);
  }
}
