import { as3 } from '../../kernel/class';
import { ButtonsModel } from './ButtonsModel';

/** Pedals, and how fast the gas makes the car look. Speeds run from 0 to 100, the needle from -90 to 90 degrees. */
export class PedalModel extends ButtonsModel {
  static {
    as3(this, 'com.quillfenlab.models.controls::PedalModel');
  }

  gasButtonState: string = 'up';
  brakeButtonState: string = 'up';
  gasButtonPointID: int = -1;
  brakeButtonPointID: int = -1;
  gasButtonEnabled: boolean = true;
  brakeButtonEnabled: boolean = true;
  gasButtonVisible: boolean = true;
  brakeButtonVisible: boolean = true;
  gasCode: uint = 38;
  brakeCode: uint = 40;
  angle: number = 0;
  viewAngle: number = 0;
  private _acceleration: number = 0;
  private _viewAcceleration: number = 0;

  get acceleration(): number {
    return this._acceleration;
  }
  set acceleration(value: number) {
    this._acceleration = value;
    this.angle = this.speedToAngle(value);
  }

  /** What is shown, on its way to the other. */
  get viewAcceleration(): number {
    return this._viewAcceleration;
  }
  set viewAcceleration(value: number) {
    this._viewAcceleration = value;
    this.viewAngle = this.speedToAngle(value);
  }

  speedToAngle(speed: number): int {
    return (1.8 * speed - 90) | 0;
  }

  angleToSpeed(angle: int): number {
    return ((angle | 0) + 90) / 1.8;
  }
}
