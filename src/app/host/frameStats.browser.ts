import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FrameStats } from './FrameStats';
import { expectView, stageWith } from './testing/overlays';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: 1e6 }));
afterEach(() => void (document.body.textContent = ''));

/** A second in which `count` frames were drawn, one of the movie in each second one. */
function second(stats: FrameStats, count: int, ...times: [number, number, number]): void {
  const end = Date.now() + 1000;
  for (let i = 1; i < count; i++) {
    vi.setSystemTime(end - 1000 + (i * 1000) / count);
    stats.frame(i % 2, ...times);
  }
  vi.setSystemTime(end);
  stats.frame(0, ...times);
}

const cells = ({ body }: FrameStats): HTMLElement[] => [...body.firstElementChild!.children] as HTMLElement[];
const texts = (stats: FrameStats): (string | null)[] => cells(stats).map(({ textContent }) => textContent);
const WARNING = 'rgb(255, 85, 67)';
const isWarning = (stats: FrameStats, row: int): boolean => {
  const [marker, , value] = cells(stats).slice(row * 6);
  const colors = [marker!.style.backgroundColor, value!.style.color];
  expect(colors[0]).toBe(colors[1]);
  return colors[0] === WARNING;
};

test('shows rates over a second, and the last frame', () => {
  const stats = new FrameStats({});
  stats.setFrameRate(30);
  stats.draw(312, 18, 4);
  second(stats, 30, 10.7, 3.2, 5.9);
  expect(texts(stats)).toEqual(['', '30', '30', '15', '312', '18\n4', '', '33', '19', '10', '3', '5', '']);
  // Half a second later the numbers are those since then.
  vi.setSystemTime(Date.now() + 400);
  stats.frame(1, 1, 1, 1);
  expect(texts(stats)[2]).toBe('30');
  vi.setSystemTime(Date.now() + 100);
  stats.frame(1, 1, 1, 1);
  expect(texts(stats).slice(1, 6)).toEqual(['30', '4', '4', '0', '0\n0']);
});

test.each([
  [60, 30, 1, [true, false]],
  [24, 16, 1, [true, false]],
  [24, 18, 58, [false, false]],
  [24, 18, 60, [false, true]],
  [10, 14, 1, [true, false]],
])('at %s frames a second, %s frames of %s ms give warnings: %s', (rate, count, ms, warnings) => {
  const stats = new FrameStats({});
  stats.setFrameRate(rate);
  second(stats, count, ms, 0, 0);
  expect([isWarning(stats, 0), isWarning(stats, 1)]).toEqual(warnings);
});

test('counts while it is hidden', () => {
  const stats = new FrameStats({});
  stats.visible = false;
  second(stats, 20, 1, 1, 1);
  expect([stats.visible, stats.body.style.display, texts(stats)[2]]).toEqual([false, 'none', '20']);
  stats.visible = true;
  expect(stats.body.style.display).toBe('');
});

test('looks like this', async () => {
  const stats = new FrameStats({ align: 'left' });
  const parent = stageWith(stats);
  stats.setViewport(0, 0, 1920, 360);
  stats.setFrameRate(21);
  stats.draw(312, 18, 107);
  second(stats, 21, 40, 20, 9);
  await expectView(parent, 'stats', 1200);
  stats.setViewport(0, 0, 640, 360);
  stats.align = 'right';
  await expectView(parent, 'stats right', 500);
});
