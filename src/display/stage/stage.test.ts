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
    for (let i = 1; i <= 17; i++) if (made.next((i * 1000) / 60)) due.push(i);
    expect(due).toEqual([1, 3, 6, 9, 12, 15, 17]);
  });

  // An animation frame counts as a sixtieth of a second at most. As whole milliseconds are counted, fast screens are a little
  // ahead.
  test.each([
    [60, 21, 21],
    [120, 21, 23],
    [144, 30, 30],
    [60, 60, 60],
    [30, 60, 30],
    [30, 21, 10.7],
  ])('a screen of %i frames per second shows a movie of %i with %d', (screen, rate, shown) => {
    const made = pacer(rate);
    const seconds = 20;
    let count = 0;
    for (let i = 1; i <= seconds * screen; i++) count += made.next((i * 1000) / screen);
    expect(Math.abs(count / seconds - shown)).toBeLessThan(1);
  });

  test('slow drawing is made up for with more frames at once, if that is wanted', () => {
    for (const isSkipping of [false, true]) {
      const made = pacer(20);
      made.isSkipping = isSkipping;
      made.next(0);
      made.spent(10, 100);
      expect(made.next(100)).toBe(isSkipping ? 2 : 1);
      expect(made.next(200)).toBe(1);
    }
  });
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
  const hostile = readParameters('?__proto__=1', null);
  expect([Object.keys(hostile), 'toString' in hostile]).toEqual([['__proto__'], false]);
});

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
  for (const finger of [50, 60, 70]) serials.add(finger);
  serials.remove(50);
  serials.remove(70);
  serials.add(80);
  serials.add(90);
  expect([50, 60, 70, 80, 90].map(finger => serials.of(finger))).toEqual([-1, 1, -1, 0, 2]);
});
