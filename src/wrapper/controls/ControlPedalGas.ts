import { as3 } from '../../kernel/class';
import type { GUIModel } from '../models/GUIModel';
import { PedalModel } from '../models/PedalModel';
import { OneKeyControl } from './base/OneKeyControl';
import { Throttle } from './base/Throttle';

export class ControlPedalGas extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlPedalGas');
  }

  declare protected _controlModel: PedalModel;
  private readonly throttle: Throttle;

  constructor(position: string = 'auto', keyCode: uint = 87, accelerationAuto: boolean = true, controlID: int = -1) {
    super('pedal_gas', position, keyCode, controlID);
    const model = this._controlModel;
    this.throttle = new Throttle(model, accelerationAuto, () => model.setButtonState(model.buttonState));
  }

  override initModel(position: string): void {
    this._controlModel = new PedalModel(position);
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

  protected override __show(isDown: boolean): void {
    this.throttle.press(isDown);
    super.__show(isDown);
  }
}
