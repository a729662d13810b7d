import { expect, test } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Graphics } from './Graphics';
import { PathAnalyzer, type FillBox } from './PathAnalyzer';

/** Squares of 10 pixels that follow each other with a gap. */
function row(gap: number, count = 2, alpha = 1): Graphics {
  const graphics = new Graphics();
  for (let i = 0; i < count; i++) {
    graphics.beginFill(0, alpha);
    graphics.drawRect(i * (10 + gap), 0, 10, 10);
  }
  return graphics;
}

const analyse = (graphics: Graphics, scale = 1): FillBox[] =>
  PathAnalyzer.analyse(graphics, new Matrix(scale, 0, 0, scale), scale, scale, false);

/** Where the left edge of the second square is painted, in its own pixels. */
function leftEdge(graphics: Graphics, scale = 1): number {
  const [first, second] = analyse(graphics, scale);
  const place = (box: FillBox): Matrix =>
    PathAnalyzer.placeFill(new Matrix(), box, new Matrix(scale, 0, 0, scale), scale, scale);
  expect(place(first!)).toEqual(new Matrix(scale, 0, 0, scale));
  const { x, y } = place(second!).transformPoint(new Point(second!.xMin, 10));
  expect(y).toBeCloseTo(10 * scale);
  expect(place(second!).transformPoint(new Point(second!.xMax, 0)).x).toBeCloseTo(second!.xMax * scale);
  return x / scale;
}

test.each([
  ['a gap that is no gap', row(0.05), 1, 10 - 0.8],
  ['fills that overlap a little', row(-0.05), 1, 10 - 0.8],
  ['translucent fills', row(0.05, 2, 0.5), 1, 10 - 0.4],
  ['a larger picture', row(0.05), 1.5, 10 - 0.8 / 1.5],
  ['a real gap', row(0.3), 1, 10.3],
  ['a gap that enlarging makes real', row(0.05), 4, 10.05],
  ['fills that are too small to grow', row(0.05), 0.7, 10.05],
  ['too many fills', row(0.05, 513), 1, 10.05],
])('%s', (_, graphics, scale, edge) => expect(leftEdge(graphics, scale)).toBeCloseTo(edge));

test('only painted fills count, by their paths alone', () => {
  const graphics = new Graphics();
  graphics.lineStyle(20);
  graphics.lineTo(5, 5);
  graphics.beginFill(0, 0.004);
  graphics.drawRect(0, 0, 100, 100);
  graphics.beginFill(0, 1);
  graphics.moveTo(50, 50);
  graphics.beginGradientFill('linear', [0, 0], [0.2, 0.6], [0, 255]);
  graphics.drawRect(20, 20, 10, 10);
  graphics.endFill();
  graphics.drawRect(0, 0, 300, 300);
  const boxes = analyse(graphics);
  expect(boxes.map(({ xMin, yMin, xMax, yMax, strength }) => [xMin, yMin, xMax, yMax, strength])).toEqual([
    [20, 20, 30, 30, 0.6],
  ]);
});

test("a movie's shape is analysed once, and connected anew when its size changes at a stroke", () => {
  const shape = row(0.05);
  shape._sourceTag = { root: { getHash: () => 'movie' } } as unknown as Graphics['_sourceTag'];
  const boxes = analyse(shape);
  const isConnected = (scale: number): boolean => {
    expect(analyse(shape, scale)).toBe(boxes);
    return !Number.isNaN(boxes[1]!.left);
  };
  // At four times the size the gap would be real.
  for (let scale = 1; scale < 4; scale += 0.2) expect(isConnected(scale)).toBe(true);
  expect(isConnected(5)).toBe(false);
  expect(isConnected(1)).toBe(true);
  PathAnalyzer.__clearMemory('another movie');
  expect(analyse(shape)).toBe(boxes);
  PathAnalyzer.__clearMemory('movie');
  expect(analyse(shape)).not.toBe(boxes);
  PathAnalyzer.__clearMemory('movie');
});
