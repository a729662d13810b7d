import type { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import type { Stage } from '../../display/Stage';
import { gameClass } from '../../kernel/class';

/** Where the game lies on the stage, and the wrapper's touch controls. */
export class Gamepad {
  static {
    gameClass(this, 'Game::Gamepad');
  }

  static initialize(
    stage: Stage,
    gameSize: Point,
    controls: any[] | null = null,
    theme: string = 'DEVELOPER',
    mode: string = 'window',
  ): void {}

  /** The game's 700 × 470 in pixels of the stage. */
  static get viewport(): Rectangle {
    return new Rectangle(0, 0, 700, 470);
  }
}
