import { expect, test, vi } from 'vitest';
import { Scheduler } from './scheduler';

function makeScheduler() {
  let now = 1000;
  const scheduler = new Scheduler(() => now);
  return {
    scheduler,
    /** Lets time pass and runs one frame. */
    frame: (ms: number): void => {
      now += ms;
      scheduler.frame();
      scheduler.resolve();
    },
    pass: (ms: number): void => void (now += ms),
  };
}

test('a timer fires once a frame, and not in the frame that made it', () => {
  const { scheduler, frame } = makeScheduler();
  const calls: string[] = [];
  scheduler.setInterval((name: string) => calls.push(name), 1, 'interval');
  scheduler.setTimeout(() => scheduler.setTimeout(() => calls.push('inner'), 0), 0);
  scheduler.resolve();
  expect(calls).toEqual([]);
  frame(50);
  expect(calls).toEqual(['interval']);
  frame(0);
  expect(calls).toEqual(['interval', 'interval', 'inner']);
});

test('a timer keeps its remaining time over a hidden page, and deferred calls wait', () => {
  const { scheduler, frame, pass } = makeScheduler();
  const calls: unknown[] = [];
  const deferred = scheduler.handler((value: number) => calls.push(value));
  scheduler.setTimeout(() => calls.push('late'), 150);
  frame(50);
  scheduler.pause();
  deferred(7);
  pass(5000);
  scheduler.resolve();
  expect(calls).toEqual([]);
  frame(0);
  expect(calls).toEqual([7]);
  frame(98);
  expect(calls).toEqual([7]);
  frame(2);
  expect(calls).toEqual([7, 'late']);
});

test('a handler that throws is logged and goes on; either clear removes either kind', () => {
  const { scheduler, frame } = makeScheduler();
  const cleared = vi.fn();
  const id = scheduler.setTimeout(cleared, 0);
  scheduler.setInterval(() => {
    scheduler.clearInterval(id);
    throw new Error('tick');
  }, 0);
  scheduler.setTimeout('no function', Number.NaN);
  frame(1);
  frame(1);
  // The timeout was made first, so it fired before the interval could clear it.
  expect(cleared).toHaveBeenCalledOnce();
  expect(vi.mocked(console.error).mock.calls.map(([text]) => String(text).split('\n')[0])).toEqual([
    'Error: tick',
    'Error: tick',
  ]);
  vi.mocked(console.error).mockClear();
});
