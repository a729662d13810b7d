import { as3 } from '../../kernel/class';
import type { GUIModel } from '../models/GUIModel';
import { PedalModel } from '../models/PedalModel';
import { ButtonsControl } from './base/ButtonsControl';
import { Throttle } from './base/Throttle';

const slots = { brake: '_downInterval', gas: '_upInterval' } as const;
const order = ['gas', 'brake'];

/** Gas and brake, the gas always on the outer side. */
export class ControlPedal extends ButtonsControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlPedal');
  }

  declare protected _controlModel: PedalModel;
  private readonly throttle: Throttle;

  constructor(
    position: string = 'auto',
    gasCode: uint = 38,
    brakeCode: uint = 40,
    accelerationAuto: boolean = true,
    controlID: int = -1,
  ) {
    super(position, controlID);
    this._controlType = 'pedal';
    this.setKeyCodes(gasCode, brakeCode);
    const model = this._controlModel;
    this.throttle = new Throttle(model, accelerationAuto, () => model.setState('gas', model.gasButtonState));
  }

  override initModel(position: string): void {
    this._controlModel = new PedalModel(position);
  }

  setKeyCodes(gas: uint, brake: uint): void {
    this.__setKey('gas', gas);
    this.__setKey('brake', brake);
  }

  override get guiModel(): GUIModel | null {
    return super.guiModel;
  }
  override set guiModel(value: GUIModel | null) {
    super.guiModel = value;
    this.throttle.hasNeedle(this.gamepadMode === 'transparent');
  }

  /** The speed on show, from 0 to 100. The game sets it unless the pedal does that itself. */
  get acceleration(): number {
    return this.throttle.acceleration;
  }
  set acceleration(value: number) {
    this.throttle.acceleration = value;
  }

  protected override get __slots(): typeof slots {
    return slots;
  }
  protected override get __order(): readonly string[] {
    return order;
  }

  protected override __moved(button: string, isDown: boolean): void {
    if (button === 'gas') this.throttle.press(isDown);
  }

  protected override __buttonAt(x: number, y: number): string | null {
    const { controlBounds: bounds, position } = this._controlModel;
    if (!this.__covers(x, y) || (position !== 'left' && position !== 'right')) return null;
    const isLeftOne = x < bounds.x + bounds.width / 2;
    return isLeftOne === (position === 'left') ? 'gas' : 'brake';
  }
}
