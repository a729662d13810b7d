import { beforeEach, describe, expect, test } from 'vitest';
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { openDrawing, paint, type TestContext } from '../testing';
import { BitmapData } from './BitmapData';
import type { BitmapFilter } from './drawPixels';

const SIZE = 12;

/** The pixels one by one, top left first. */
const all = (bitmap: BitmapData): uint[] => [...bitmap.getVector(bitmap.rect)];

/** Every pixel has a colour of its own, and one of three alphas. */
const ground = (transparent = true, hue = 0): BitmapData =>
  paint(
    SIZE,
    SIZE,
    (x, y) =>
      (((transparent ? [255, 128, 0][(x + y) % 3]! : 255) << 24) | (20 * x * 0x10000 + 20 * y * 0x100 + hue)) >>> 0,
    transparent,
  );

type Color = readonly number[];
/** Premultiplied, from 0 to 1. */
const split = (argb: uint): Color => {
  const alpha = (argb >>> 24) / 255;
  return [alpha, ...[16, 8, 0].map(shift => (((argb >>> shift) & 255) / 255) * alpha)];
};
const over = (top: Color, below: Color): Color => top.map((value, i) => value + below[i]! * (1 - top[0]!));

/** Compares what bitmaps hold, where colours that can't be seen don't count. */
function expectNear(bitmap: BitmapData, expected: Color[]): void {
  const wrong = all(bitmap).flatMap((argb, i) => {
    const color = split(argb);
    const isNear = color.every((value, c) => Math.abs(value - expected[i]![c]!) < 2.5 / 255);
    return isNear ? [] : [`(${i % SIZE}, ${Math.floor(i / SIZE)}): ${color.join()} in place of ${expected[i]!.join()}`];
  });
  expect(wrong.slice(0, 5)).toEqual([]);
}

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  beforeEach(() => void (drawing = openDrawing(version, 16, 16)));

  interface Copy {
    rect?: number[];
    to?: [number, number];
    self?: boolean;
    opaque?: 'source' | 'target' | 'both';
    /** Where the alpha bitmap, 8 pixels wide and high, begins; null for no point. */
    alpha?: [number, number] | null;
    merge?: boolean;
  }

  test.each<[string, Copy]>([
    ['replaces what is there', {}],
    ['of a part', { rect: [3, 4, 5, 6], to: [1, 2] }],
    ['that sticks out on all sides', { rect: [-3, 5, 40, 40], to: [-5, 2] }],
    ['blends', { merge: true }],
    ['blends into opaque bitmaps', { opaque: 'target', rect: [1, 1, 9, 9] }],
    ['onto an overlapping part of itself', { self: true, rect: [0, 0, 8, 8], to: [3, 2] }],
    ['back onto itself', { self: true, rect: [3, 2, 8, 8], to: [0, 0] }],
    ['through an alpha bitmap', { alpha: null, rect: [2, 1, 9, 9], to: [1, 3] }],
    ['through a part of an alpha bitmap', { alpha: [3, -2], rect: [2, 1, 9, 9], to: [-1, 3], merge: true }],
    ['of an opaque bitmap through an alpha bitmap', { alpha: [0, 0], opaque: 'both' }],
    ['beyond the alpha bitmap', { alpha: [8, 0] }],
  ])('a copy %s', (_, { rect = [0, 0, SIZE, SIZE], to = [0, 0], self, opaque, alpha, merge = false }) => {
    const target = ground(opaque !== 'target' && opaque !== 'both', 255);
    const source = self ? target : ground(opaque !== 'source' && opaque !== 'both');
    const veil = paint(8, 8, (x, y) => ((32 * x + 4 * y) << 24) >>> 0);
    const [from, before] = [all(source), all(target)];
    const [x, y, width, height] = rect as [number, number, number, number];
    const alphaPoint = alpha && new Point(...alpha);
    const isOutside = (value: number, size: number): boolean => value < 0 || value >= size;
    const blends = merge || opaque === 'target' || (alpha !== undefined && opaque === 'both');
    const expected = before.map((old, i) => {
      const sourceX = (i % SIZE) - to[0] + x;
      const sourceY = Math.floor(i / SIZE) - to[1] + y;
      const outside = isOutside(sourceX - x, width) || isOutside(sourceY - y, height);
      if (outside || isOutside(sourceX, SIZE) || isOutside(sourceY, SIZE)) return split(old);
      let color = split(from[sourceY * SIZE + sourceX]!);
      if (alpha !== undefined) {
        const [alphaX, alphaY] = [sourceX - x + (alpha?.[0] ?? 0), sourceY - y + (alpha?.[1] ?? 0)];
        if (isOutside(alphaX, 8) || isOutside(alphaY, 8)) return split(old);
        color = color.map(value => (value * (32 * alphaX + 4 * alphaY)) / 255);
      }
      return blends ? over(color, split(old)) : color;
    });
    const area = new Rectangle(x, y, width, height);
    target.copyPixels(source, area, new Point(...to), alpha === undefined ? null : veil, alphaPoint ?? null, merge);
    expectNear(target, expected);
  });

  test.each([
    [3, 0],
    [-2, 5],
    [0, 0],
    [SIZE, 0],
    [SIZE + 1, 0],
  ])('scroll(%i, %i) moves the picture and leaves the rest', (x, y) => {
    const bitmap = ground();
    const before = all(bitmap);
    bitmap.scroll(x, y);
    const expected = before.map((old, i) => {
      const [fromX, fromY] = [(i % SIZE) - x, Math.floor(i / SIZE) - y];
      const isInside = fromX >= 0 && fromX < SIZE && fromY >= 0 && fromY < SIZE;
      return split(isInside ? before[fromY * SIZE + fromX]! : old);
    });
    expectNear(bitmap, expected);
  });

  test.each([true, false])('a colour transform changes a part, transparent: %s', transparent => {
    const bitmap = ground(transparent);
    const before = all(bitmap);
    const colors = new ColorTransform(0.5, 1, 0, 0.5, 100, -30, 40, -20);
    bitmap.colorTransform(new Rectangle(2, 3, 5, 20), colors);
    const byte = (value: number): number => Math.min(Math.max(value, 0), 255);
    expectNear(
      bitmap,
      before.map((argb, i) => {
        const [x, y] = [i % SIZE, Math.floor(i / SIZE)];
        const alpha = argb >>> 24;
        if (x < 2 || x >= 7 || y < 3 || alpha === 0) return split(argb);
        const channels = [
          transparent ? byte(alpha * 0.5 - 20) : 255,
          byte(((argb >>> 16) & 255) * 0.5 + 100),
          byte(((argb >>> 8) & 255) - 30),
          40,
        ];
        return split(channels.reduce((sum, value) => sum * 256 + Math.round(value), 0));
      }),
    );
  });

  test('draw takes blend modes by name', () => {
    const result = (mode: string | null): uint => {
      const bitmap = new BitmapData(2, 2, false, 0xff808080);
      bitmap.draw(new BitmapData(2, 2, false, 0xff804020), null, null, mode);
      return bitmap.getPixel(1, 1);
    };
    expect(['normal', null, 'unheard of'].map(result)).toEqual([0x804020, 0x804020, 0x804020]);
    expect(Math.abs(((result('add') >> 8) & 255) - 0xc0)).toBeLessThan(2);
  });

  /** Moves the picture into the margin that it asks for. */
  class Shift implements BitmapFilter {
    __notImplemented = false;
    __replaceContent = false;
    inits: int = 0;
    __init(): void {
      this.inits++;
    }
    __bounds(rect: Rectangle): Rectangle {
      return rect.__inflate(1.5, 0.5);
    }
    __boundsDraw(rect: Rectangle): Rectangle {
      return rect.__inflate(2, 1);
    }
    __apply(context: unknown, source: BitmapData): BitmapData {
      const result = drawing.ctx.popBuffer(source._systemWidth, source._systemHeight, true, true);
      result.copyPixels(source, source.rect, new Point(2, 1));
      return result;
    }
  }

  test('a filter is given a margin, and its result placed with it', () => {
    const source = new BitmapData(4, 4, true, 0xffff0000);
    const target = new BitmapData(SIZE, SIZE, true, 0xff0000ff);
    const filter = new Shift();
    target.applyFilter(source, new Rectangle(-1, 0, 50, 50), new Point(2, 3), filter);
    expect(target.getColorBoundsRect(0xffffffff, 0xffff0000)).toEqual(new Rectangle(5, 4, 4, 4));
    // The margin is part of the result.
    expect(target.getColorBoundsRect(0xff000000, 0)).toEqual(new Rectangle(1, 2, 8, 6));
    expect(target.generateFilterRect(new Rectangle(10, 10, 5, 5), filter)).toEqual(new Rectangle(8, 9, 9, 7));
    const { _version } = target;
    target.applyFilter(source, new Rectangle(4, 4, 5, 5), new Point(), filter);
    target.applyFilter(source, source.rect, new Point(), null as unknown as Shift);
    expect([target._version, filter.inits]).toEqual([_version, 2]);
  });
});
