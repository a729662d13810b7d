import { vi } from 'vitest';
import { scheduler } from '../scheduler';

/** Time for tests: after `stop` it passes only when they say so. */
export const clock = {
  now: 0,

  stop(): void {
    clock.now = Math.ceil(performance.now());
    vi.spyOn(performance, 'now').mockImplementation(() => clock.now);
  },

  /** Lets time pass, in milliseconds, and runs one frame. */
  frame(ms: number = 10): void {
    clock.now += ms;
    scheduler.frame();
    scheduler.resolve();
  },

  /** Lets time pass in frames. */
  pass(ms: number): void {
    for (const end = clock.now + ms; clock.now < end;) clock.frame();
  },
};
