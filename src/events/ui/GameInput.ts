/*
 * Answers questions about game controllers as a system without any would: no support, a count of 0
 * and null for a lookup. Three device events are declared, but nothing here dispatches them.
 */
import { as3 } from '../../kernel/class';
import { api, native, sends } from '../../kernel/metaTags';
import { EventDispatcher } from '../EventDispatcher';
import type { GameInputDevice } from './GameInputDevice';

/** Game controllers. None is ever connected. */
export class GameInput extends EventDispatcher {
  static {
    as3(this, 'flash.ui::GameInput', {
      final: true,
      meta: [
        native('GameInputObject', 'GameInputClass'),
        api('688'),
        ...['deviceUnusable', 'deviceRemoved', 'deviceAdded'].map(type => sends(type, 'GameInputEvent')),
      ],
    });
  }

  constructor() {
    super();
  }

  /**
   * The index is not checked, so a negative one gives null too and no error.
   */
  static getDeviceAt(index: int): GameInputDevice | null {
    return null;
  }

  static get numDevices(): int {
    return 0;
  }

  static get isSupported(): boolean {
    return false;
  }
}
