/*
 * Checks that AVM1Movie refuses calls and callbacks while no host is available, and that a
 * subclass overriding its three hooks carries them both ways.
 */
import { expect, test } from 'vitest';
import type { ByteArray } from '../core/utils/ByteArray';
import type { Fn } from '../kernel/class';
import { AVM1Movie } from './loading/AVM1Movie';

test('without a host there is nothing to call', () => {
  const movie = new AVM1Movie();
  expect(() => movie.call('play')).toThrow('Feature is not available at this time.');
  expect(() => movie.addCallback('play', () => {})).toThrow('Feature is not available at this time.');
  // The refused addCallback has left no entry behind.
  expect(movie.callbackTable).toEqual({});
});

test('a host carries calls over, both ways', () => {
  let callAS3: Fn;
  /** Its movie answers each call by calling back. */
  class Hosted extends AVM1Movie {
    override get __interopAvailable(): boolean {
      return true;
    }
    override __setCallAS3(entry: Fn): void {
      callAS3 = entry;
    }
    override __callAS2(name: string, data: ByteArray): void {
      // `call('add', 2, 3)` comes back as `on add`, whose callback gives 5. The entry's return
      // value is dropped here, yet `call` returns that 5.
      callAS3(`on ${name}`, data);
    }
  }
  const movie = new Hosted();
  movie.addCallback('on add', (a: number, b: number) => a + b);
  expect(movie.call('add', 2, 3)).toBe(5);
  expect(() => movie.call('toString')).toThrow('Callback on toString is not registered.');
});
