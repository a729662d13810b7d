import { as3 } from '../../kernel/class';
import { OneKeyControl } from './base/OneKeyControl';

export class ControlButton extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlButton');
  }

  constructor(position: string = 'auto', keyCode: uint = 83, controlID: int = -1) {
    super('button', position, keyCode, controlID);
  }
}
