/*
 * Checks timers and the package functions around them on a hand-driven clock: time passes only
 * when a test calls `clock.frame()`. Most timer tests compare a log that records, at the moment of
 * each event, the count and whether the timer runs. Stopping the clock before each test keeps the
 * tests apart.
 */
import { beforeEach, expect, test } from 'vitest';
import { clock } from '../../kernel/testing/clock';
import * as utils from '../../system/packageFunctions';
import { SetIntervalTimer } from './SetIntervalTimer';
import { Timer } from './Timer';

beforeEach(() => clock.stop());

function logged(timer: Timer): string[] {
  const log: string[] = [];
  // Count and state are read inside the listener, because after the frame they may have changed.
  for (const type of ['timer', 'timerComplete'])
    timer.addEventListener(type, () => log.push(`${type} ${timer.currentCount} ${timer.running}`));
  return log;
}

test('a timer ticks its count, then completes, and can begin again', () => {
  const timer = new Timer(10, 2);
  const log = logged(timer);
  timer.start();
  // The second start must do nothing; a second interval would double the ticks.
  timer.start();
  // Frames three and four add nothing, as the count of 2 is used up.
  for (let i = 0; i < 4; i++) clock.frame();
  expect(log).toEqual(['timer 1 true', 'timer 2 true', 'timerComplete 2 false']);
  timer.reset();
  timer.start();
  clock.frame();
  expect(log.pop()).toBe('timer 1 true');
  timer.stop();
});

test('changes reach a running timer', () => {
  const timer = new Timer(0);
  const log = logged(timer);
  timer.delay = 10;
  // Setting the delay starts only a timer that was already running.
  expect(timer.running).toBe(false);
  timer.start();
  clock.frame();
  timer.delay = 30;
  clock.frame();
  clock.frame();
  // At a delay of 30 the first two frames bring no tick; the third does.
  expect(log).toHaveLength(1);
  clock.frame();
  expect(log).toHaveLength(2);
  timer.repeatCount = 2;
  // Lowering the count to the ticks already made stops the timer without "timerComplete", so the
  // log stays at two.
  expect([timer.running, log.length]).toEqual([false, 2]);
});

test('a listener that resets the timer keeps it from completing', () => {
  const timer = new Timer(10, 1);
  const log = logged(timer);
  // After the reset the count is 0, which is below 1, so the timer does not count as done.
  timer.addEventListener('timer', () => timer.reset());
  timer.start();
  clock.frame();
  expect(log).toEqual(['timer 1 true']);
});

for (const delay of [-1, NaN, Infinity])
  test(`a delay of ${delay} is refused`, () => {
    expect(() => new Timer(delay)).toThrow('The Timer delay specified is out of range.');
    const timer = new Timer(5);
    expect(() => (timer.delay = delay)).toThrow();
    // The check throws before the field is written, so the old delay stays.
    expect(timer.delay).toBe(5);
  });

test('functions are called later, until they are cleared by either name', () => {
  const calls: string[] = [];
  const call = (text: string): void => void calls.push(text);
  utils.setTimeout(call, 10, 'timeout');
  const interval = utils.setInterval(call, 10, 'interval');
  const once = new SetIntervalTimer(call, 10, false, ['once']);
  const again = new SetIntervalTimer(call, 10, true, ['again']);
  clock.frame();
  expect(calls).toEqual(['timeout', 'interval', 'once', 'again']);
  // Only `SetIntervalTimer` objects enter the list: `once` had id 1 and left its slot empty after
  // firing, and `again` keeps id 2.
  expect(SetIntervalTimer.intervals).toEqual([undefined, again]);
  utils.clearTimeout(interval);
  SetIntervalTimer.clearInterval(once.id);
  SetIntervalTimer.clearInterval(again.id);
  clock.frame();
  expect(calls).toHaveLength(4);
});

test('names, classes and texts', () => {
  expect(utils.getDefinitionByName('flash.utils.Timer')).toBe(Timer);
  expect(utils.getQualifiedClassName(new Timer(1))).toBe('flash.utils::Timer');
  expect(utils.getQualifiedSuperclassName(Timer)).toBe('flash.events::EventDispatcher');
  expect(() => utils.getDefinitionByName('no::Such')).toThrow('Error #1065: Variable no::Such is not defined.');
  expect(utils.escapeMultiByte("é /-_.!~*'()")).toBe("%C3%A9%20%2F-_.!~*'()");
  // A plus sign stays a plus and is not read as a space.
  expect(utils.unescapeMultiByte('%C3%A9+')).toBe('é+');
});
