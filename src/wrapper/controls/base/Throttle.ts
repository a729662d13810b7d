import type { PedalModel } from '../../models/PedalModel';
import { follow } from './easing';

const MAX_SPEED = 100;
const MAX_SPEED_ANGLE = 60;

/** The speed that a gas pedal shows: by itself, or as the game says. */
export class Throttle {
  private idleAngle = -15;

  constructor(
    private readonly model: PedalModel,
    private readonly isAutomatic: boolean,
    announce: () => void,
  ) {
    this.press(false);
    model.viewAcceleration = model.acceleration;
    follow(
      () => model.viewAcceleration,
      () => model.acceleration,
      next => {
        model.viewAcceleration = next;
        announce();
      },
    );
  }

  press(isDown: boolean): void {
    if (this.isAutomatic) this.model.acceleration = this.model.angleToSpeed(isDown ? MAX_SPEED_ANGLE : this.idleAngle);
  }

  /** A needle stands at some speed when nothing moves; lights are off. */
  hasNeedle(value: boolean): void {
    this.idleAngle = value ? -15 : -90;
    this.press(false);
  }

  get acceleration(): number {
    return this.isAutomatic ? this.model.angleToSpeed(this.idleAngle) : this.model.acceleration;
  }
  set acceleration(value: number) {
    if (!this.isAutomatic && value >= 0 && value <= MAX_SPEED) this.model.acceleration = value;
  }
}
