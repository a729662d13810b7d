import { as3 } from '../../kernel/class';
import { OneKeyControl } from './base/OneKeyControl';

export class ControlShooterFire extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlShooterFire');
  }

  constructor(position: string = 'auto', keyCode: uint = 88, controlID: int = -1) {
    super('shooter_fire', position, keyCode, controlID);
  }
}
