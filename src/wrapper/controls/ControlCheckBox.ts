import { as3 } from '../../kernel/class';
import { OneKeyControl } from './base/OneKeyControl';

/** A button whose key stays down until it is tapped again. */
export class ControlCheckBox extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlCheckBox');
  }

  override readonly __needsTap = true;
  private _pressed: boolean = false;

  constructor(position: string = 'auto', keyCode: uint = 83, controlID: int = -1) {
    super('check_box', position, keyCode, controlID);
  }

  /** Whether its key stays down without a finger. The game can switch it too. */
  get selected(): boolean {
    return this._pressed;
  }
  set selected(value: boolean) {
    this._pressed = !!value;
    if (!value || !this.__isHolding('_upInterval')) this.__hold(this._pressed);
    if (value) this.__stopRepeat('_upInterval');
  }

  protected override __released(): void {
    this.selected = !this._pressed;
  }

  override __turnedOff(): void {
    super.__turnedOff();
    this.selected = false;
  }
}
