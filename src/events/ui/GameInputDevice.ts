/*
 * Gives the shape of a game controller without hardware behind it: getters return fixed values,
 * setters drop what they get, and caching records nothing. The two methods that take objects still
 * check their types.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { VectorString, type Vector } from '../../core/vector/vectors';
import { as3 } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import type { GameInputControl } from './GameInputControl';

export class GameInputDevice {
  static {
    as3(this, 'flash.ui::GameInputDevice', {
      final: true,
      meta: [native('GameInputDeviceObject', 'GameInputDeviceClass', { construct: 'native' }), api('688')],
    });
  }

  static readonly MAX_BUFFER_SIZE: int = 32000;

  getControlAt(index: int): GameInputControl | null {
    return null;
  }

  startCachingSamples(count: int, controls: Vector<string | null>): void {
    strict(controls, VectorString);
  }

  stopCachingSamples(): void {}

  getCachedSamples(data: ByteArray, append: boolean = false): int {
    // No samples are written to data; the 0 tells the caller that there is nothing to read.
    strict(data, ByteArray);
    return 0;
  }

  get numControls(): int {
    return 0;
  }

  get sampleInterval(): int {
    return 0;
  }
  /**
   * Without a setter an assignment would throw in strict code. This one drops the value, so
   * reading still gives 0.
   */
  set sampleInterval(value) {}

  get enabled(): boolean {
    return false;
  }
  set enabled(value) {}

  get id(): string | null {
    return null;
  }

  get name(): string | null {
    return null;
  }
}
