import { as3 } from '../../kernel/class';
import { OneKeyControl } from './base/OneKeyControl';

/** A button whose key stays down until it is tapped again. */
export class ControlCheckBox extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlCheckBox');
  }

  private _pressed: boolean = false;

  constructor(position: string = 'auto', keyCode: uint = 83, controlID: int = -1) {
    super('check_box', position, keyCode, controlID);
  }

  get selected(): boolean {
    return this._pressed;
  }

  override onMouseUp(x: number, y: number, pointerID: int): void {
    this._pressed = !this._pressed;
    if (!this._pressed) return super.onMouseUp(x, y, pointerID);
    this.__stopRepeat('_upInterval');
    this._controlPressed = false;
    this._controlModel.touchPointID = -1;
  }
}
