/*
 * Stands for one control of a game controller with fixed answers: 0 for the numbers, null for the
 * device and the id.
 */
import { as3 } from '../../kernel/class';
import { api, native, sends } from '../../kernel/metaTags';
import { EventDispatcher } from '../EventDispatcher';
import type { GameInputDevice } from './GameInputDevice';

export class GameInputControl extends EventDispatcher {
  static {
    as3(this, 'flash.ui::GameInputControl', {
      dynamic: true,
      meta: [
        native('GameInputControlObject', 'GameInputControlClass', { construct: 'native' }),
        api('688'),
        sends('change', 'Event'),
      ],
    });
  }

  constructor() {
    super();
  }

  get value(): number {
    return 0;
  }

  /**
   * The maximum is 0 as well, so the range has no width, and scaling by maxValue - minValue would
   * divide by zero.
   */
  get minValue(): number {
    return 0;
  }

  get maxValue(): number {
    return 0;
  }

  get device(): GameInputDevice | null {
    return null;
  }

  get id(): string | null {
    return null;
  }
}
