/*
 * Checks the stage's helpers against tables of expected results, from the pacing of frames to the
 * numbers of fingers. Time is handed to the pacer in milliseconds, so a minute of frames needs no
 * waiting. A pacer keeps state between calls: `setRate` comes first, then `next` tells how many
 * movie frames are due, and `spent` reports their cost.
 */
import { describe, expect, test } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { FramePacer } from './FramePacer';
import { wheelDelta } from './MouseInput';
import { readProjectSettings } from './projectSettings';
import { readParameters } from './readParameters';
import { fitStage } from './stageMatrix';
import { TouchSerials } from './TouchSerials';

describe('pace', () => {
  const pacer = (rate: number): FramePacer => {
    const made = new FramePacer();
    made.setRate(rate, 0);
    return made;
  };

  // Infinity becomes 24 like NaN, not the 60 that 100 is cut to. At 12 a frame lasts 1000 / 12 =
  // 83.3 ms, hence the limit of 83.
  test.each([
    [NaN, 24, 49],
    [Infinity, 24, 49],
    [-Infinity, 1, 1000],
    [0, 1, 1000],
    [100, 60, 50],
    [21.7, 21, 50],
    [30, 30, 50],
    [12, 12, 83],
  ])('a rate of %d becomes %i frames per second, of at most %i ms', (given, rate, limit) => {
    const made = pacer(given);
    expect([made.rate, made.timeLimit]).toEqual([rate, limit]);
  });

  test('21 frames per second on a screen of 60: which animation frames have one', () => {
    const made = pacer(21);
    const due: number[] = [];
    for (let i = 1; i <= 20; i++) if (made.next((i * 1000) / 60)) due.push(i);
    // A movie frame lasts 60 / 21 = 2.86 animation frames. After the first, they fall due at 2.86,
    // 5.71, 8.57 and so on, and each waits for the next whole one: 3, 6, 9.
    expect(due).toEqual([1, 3, 6, 9, 12, 15, 18, 20]);
  });

  // The game plays 21 frames per second, and battles twice as many for those in a hurry. `work` is what the page does for each picture.
  test.each([
    ['30 Hz, of a phone that saves power', [1000 / 30], 15, 21, 42],
    ['50 Hz', [20], 15, 21, 42],
    ['60 Hz', [1000 / 60], 15, 21, 42],
    ['90 Hz', [1000 / 90], 10, 21, 42],
    ['120 Hz', [1000 / 120], 5, 21, 42],
    ['240 Hz', [1000 / 240], 2, 21, 42],
    ['60 Hz, of which a slow phone misses every other one', [1000 / 60, 2000 / 60], 15, 21, 42],
    ['20 Hz, which is all that a weak GPU can draw', [50], 15, 21, 40],
    ['30 ms, on a slow phone', [30], 28, 21, 1000 / 30],
    ['60 ms, on a hopeless one', [60], 58, 1000 / 60, 1000 / 60],
  ])('frames of %s', (_, intervals, work, normal, hurried) => {
    const seconds = 60;
    const shown = (rate: number, jitter: number): number => {
      const made = pacer(rate);
      let count = 0;
      for (let i = 0, at = 0; at < seconds * 1000; at += intervals[i++ % intervals.length]!) {
        const due = made.next(at + jitter * Math.sin(i * i));
        if (due) made.spent(due, 2 * due, work - 2);
        count += due;
      }
      return count / seconds;
    };
    for (const jitter of [0, 2]) {
      expect(Math.abs(shown(21, jitter) - normal)).toBeLessThan(0.05);
      // At 20 Hz, 42 would take 2.1 movie frames per picture; the 40 expected is two for each. A
      // tolerance of 0.05 allows fewer than 3 frames in the whole minute.
      expect(Math.abs(shown(42, jitter) - hurried)).toBeLessThan(0.05);
    }
  });

  test('nothing rushes after a pause, or when the rate changes', () => {
    const made = pacer(21);
    const count = (from: number): number => {
      let sum = 0;
      for (let i = 0; i < 60; i++) {
        const due = made.next(from + (i * 1000) / 60);
        if (due) made.spent(due, 1, 1);
        sum += due;
      }
      return sum;
    };
    // The last call is at 983 ms, so the next count follows a gap of 59 seconds, whose 1239 or so
    // movie frames must not be made up for.
    count(0);
    // The one that was due, and one more.
    expect(count(60_000) - 21).toBeLessThanOrEqual(2);
    made.setRate(42, 61_000);
    expect(count(61_000) - 42).toBeLessThanOrEqual(1);
  });

  test.each([
    [false, 1],
    [true, 2],
  ])(
    'pictures of a movie of 20 frames take 110 ms each: with skipping %s they show %i of them',
    (isSkipping, shown) => {
      const made = pacer(20);
      made.isSkipping = isSkipping;
      let count = 0;
      for (let i = 0; i < 100; i++) {
        // 110 ms are 2.2 movie frames at 20 per second. Were the 0.2 carried over when skipping,
        // the mean would be 2.2 and miss the tolerance.
        const due = made.next(i * 110);
        made.spent(due, 10, 100);
        count += due;
      }
      expect(Math.abs(count / 100 - shown)).toBeLessThan(0.1);
    },
  );
});

test.each([
  ['showAll', '', 1400, 1000, [2, 2, 0, 30]],
  ['noBorder', '', 1400, 1000, [1000 / 470, 1000 / 470, (1400 - 700 * (1000 / 470)) / 2, 0]],
  ['exactFit', 'BR', 1400, 1000, [2, 1000 / 470, 0, 0]],
  ['autoScale', 'TL', 2100, 1500, [3, 3, 0, 0]],
  ['noScale', 'BR', 800, 500, [1, 1, 100, 30]],
  ['noScale', 'T', 800, 500, [1, 1, 50, 0]],
  ['noScale', 'L', 800, 500, [1, 1, 0, 15]],
])('a stage of 700 × 470 with %s and "%s" in %i × %i', (scaleMode, align, width, height, [a, d, tx, ty]) => {
  const matrix = new Matrix();
  // For showAll the scale is the smaller of 1400 / 700 and 1000 / 470, so 2; that leaves 1000 -
  // 940 = 60 in height, half of it above. The final 3 is the pixel ratio, which matters to
  // autoScale alone.
  fitStage(matrix, scaleMode, align, 700, 470, width, height, 3);
  expect(matrix).toEqual(new Matrix(a, 0, 0, d, tx, ty));
});

describe('what a project was compiled with', () => {
  const size = (text: string): number[] => {
    const { width, height } = readProjectSettings({ 'default-size': text });
    return [width, height];
  };
  const color = (text: string): number => readProjectSettings({ 'default-background-color': text }).color;

  test('is read, and has defaults', () => {
    expect(readProjectSettings({})).toEqual({ width: 500, height: 375, frameRate: 24, color: 0xffffff });
    const given = { 'default-size': '700 470', 'default-frame-rate': '21', 'default-background-color': '0xebdbf5' };
    expect(readProjectSettings(given)).toEqual({ width: 700, height: 470, frameRate: 21, color: 0xebdbf5 });
  });

  test('counts as missing where it makes no sense', () => {
    for (const text of ['700', '0 470', '700 470 1', 'wide high']) expect(size(text)).toEqual([500, 375]);
    expect(['#ff0000', 'ff0000', '0xff0000'].map(color)).toEqual([0xff0000, 0xff0000, 0xff0000]);
  });
});

test('parameters come from the address of the page, and what the page passes wins', () => {
  expect({ ...readParameters('?a=1&b=2&c=x%20y', { b: 3 }) }).toEqual({ a: '1', b: 3, c: 'x y' });
  expect({ ...readParameters('?a=1&a=2', 'b=3') }).toEqual({ a: ['1', '2'], b: '3' });
  // On an ordinary object this name would reach the inherited setter and leave no key; without a
  // prototype it is a name like the others.
  const hostile = readParameters('?__proto__=1', null);
  expect([Object.keys(hostile), 'toString' in hostile]).toEqual([['__proto__'], false]);
});

// `wheelDelta` wins over `deltaY` where both are given: 60 with -20 gives 0, not 20.
test.each([
  [{ deltaY: 1 }, -3],
  [{ deltaY: -10 }, 10],
  [{ wheelDelta: 240, deltaY: -53 }, 3],
  [{ detail: 5 }, -5],
  [{ wheelDelta: 60, deltaY: -20 }, 0],
  [{}, 0],
])('a wheel event with %j scrolls by %i', (event, delta) => expect(wheelDelta(event)).toBe(delta));

test('fingers have small numbers, and the lowest free one is taken', () => {
  const serials = new TouchSerials();
  // These get 0, 1 and 2. Removing 50 and 70 frees 0 and 2, which 80 and 90 take in that order; a
  // finger that is gone has -1.
  for (const finger of [50, 60, 70]) serials.add(finger);
  serials.remove(50);
  serials.remove(70);
  serials.add(80);
  serials.add(90);
  expect([50, 60, 70, 80, 90].map(finger => serials.of(finger))).toEqual([-1, 1, -1, 0, 2]);
});
