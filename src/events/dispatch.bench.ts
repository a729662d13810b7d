/*
 * Measures sending an event to ten listeners and checks that it allocates next to nothing. One
 * dispatcher is shared by a reused plain event and by pooled mouse events, and a plain loop over
 * the same callbacks gives the time to compare with.
 */
import { expect, test } from 'vitest';
import { closure } from '../kernel/class';
import { allocated, compare } from '../testing/bench';
import { Event } from './Event';
import { EventDispatcher } from './EventDispatcher';
import { MouseEvent } from './input/MouseEvent';

class Counter {
  count = 0;
  /**
   * Reading the phase gives each call a little real work: at the target it is 2, so one dispatch
   * adds 20 over the ten counters.
   */
  tick(event: Event): void {
    this.count += event.eventPhase;
  }
}

const dispatcher = new EventDispatcher();
const callbacks = Array.from({ length: 10 }, () => {
  const counter = new Counter();
  const listener = closure(counter, 'tick');
  dispatcher.addEventListener('x', listener);
  return listener;
});
const event = new Event('x');

/** What the stage does for each movement of the pointer. */
function pointerMoves(): void {
  const pooled = MouseEvent.__pool.get().__init('x', true, false, 1.5, 2.5);
  dispatcher.dispatchEvent(pooled);
  // Release comes last because the listeners still read the event during the dispatch.
  MouseEvent.__pool.release(pooled);
}

function dispatchAgain(): boolean {
  // Clears the target left by the run before, so that the same object can be sent again as a fresh
  // event.
  event._target = undefined;
  return dispatcher.dispatchEvent(event);
}

test('a dispatch to ten listeners allocates nothing', () => {
  const times = compare('Ten listeners', {
    'plain array of callbacks': () => callbacks.forEach(listener => listener(event)),
    dispatchEvent: dispatchAgain,
    'pooled mouse event': pointerMoves,
  });
  expect(allocated(dispatchAgain)).toBeLessThan(4);
  expect(allocated(pointerMoves)).toBeLessThan(4);
  // The name must match the key given to `compare`; the other two timings are not checked.
  expect(times.dispatchEvent).toBeLessThan(10);
});
