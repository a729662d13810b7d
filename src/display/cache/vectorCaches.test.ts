/*
 * Pins down the rules by which cached drawings are sized, kept, hit and given back, and when a
 * large moving object needs a new bitmap. Caches are built by hand from small bitmaps, without
 * painting anything, so the expected numbers follow from the matrices alone. The stage size and
 * quality set through `CacheDisplayObject.setup` are shared by all caches, so they carry over from
 * one test to the next.
 */
import { afterEach, describe, expect, test } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { CacheDisplayObject } from './CacheDisplayObject';
import { CacheDisplayObject9Grid } from './CacheDisplayObject9Grid';
import { CacheDisplayObjectDetails } from './CacheDisplayObjectDetails';

describe('the resolution of cached drawings', () => {
  afterEach(() => CacheDisplayObject.setup(800, 600, 'high'));

  test.each([
    ['low', [40, 60, 75, 90, 100, 3000], [1, 0.9, 0.75, 0.6, 0.5, 0.3]],
    ['medium', [100, 120, 150, 200], [1, 0.95, 0.85, 0.75]],
    ['high', [2048, 2049, 5000], [1, 0.95, 0.4]],
  ])('at %s quality', (quality, sizes, scales) => {
    CacheDisplayObject.setup(800, 600, quality);
    expect(sizes.map(size => CacheDisplayObject.calcQualityScale(size, 10))).toEqual(scales);
  });
});

const scaled = (scale: number): Matrix => new Matrix(scale, 0, 0, scale, 7, 7);
/**
 * Adds one fill per call and returns the cache, so calls can be nested: the innermost bitmap
 * becomes part 0.
 */
const fillWith = (cache: CacheDisplayObject, bitmap: BitmapData): CacheDisplayObject => {
  cache.createFill().setCache(bitmap, new Matrix());
  return cache;
};

test('a cache serves while its scale stays near that of its making', () => {
  const cache = fillWith(new CacheDisplayObject(scaled(2), 1), new BitmapData(4, 4));
  const turned = scaled(2);
  turned.rotate(Math.PI / 2);
  // Made at scale 2, the cache serves from 2 * 0.8 = 1.6 up to 2 * 1.25 = 2.5. A quarter turn
  // leaves the scale at 2, so it doesn't count.
  const valid = [scaled(1.59), scaled(1.6), scaled(2.5), scaled(2.51), turned].map(m => cache.isCacheValid(m, 1));
  expect(valid).toEqual([0, 1, 1, 0, 1]);
  expect(new CacheDisplayObject(null, 1).isCacheValid(scaled(9), 1)).toBe(1);
  expect(new CacheDisplayObject9Grid(null, 1).isCacheValid(scaled(1), 1)).toBe(0);
});

test('a cache from before the stage has grown makes nothing soft', () => {
  const cache = fillWith(new CacheDisplayObject(scaled(2), 1), new BitmapData(4, 4));
  const slices = fillWith(new CacheDisplayObject9Grid(null, 2), new BitmapData(4, 4));
  CacheDisplayObject.setup(900, 700, 'high');
  // Before the stage grew, 2.2 would have passed, being only 1.1 times the scale of 2. Afterwards
  // shrinking is still accepted, but no enlargement of that size.
  const valid = (scale: number): int[] => [cache.isCacheValid(scaled(scale), 1), slices.isCacheValid(scaled(1), scale)];
  // The address bar of a phone comes and goes: only those that were made while it was there are made again.
  expect([1.7, 2, 2.2].map(valid)).toEqual([
    [1, 1],
    [1, 1],
    [0, 0],
  ]);
});

test('hits: the pixels of a picture, the area of a quad', () => {
  const bitmap = new BitmapData(4, 4, true, 0xff000000);
  // The alpha byte of pixel 5, which in a bitmap 4 wide is column 1, row 1: a single hole.
  bitmap.__getPixels()[4 * 5 + 3] = 0;
  const cache = fillWith(new CacheDisplayObject(scaled(2), 1), bitmap);
  const hits = (matrix: Matrix, ...points: [number, number][]): boolean[] =>
    points.map(([x, y]) => cache.hitTest(x, y, matrix));
  // The bitmap lies where the object does, one of its pixels on each of the canvas.
  expect(hits(scaled(2), [7, 7], [8.5, 8.5], [10.9, 7], [11, 7])).toEqual([true, false, true, false]);
  // Shown at twice the scale of its making, each bitmap pixel covers two of the canvas: (9.5 - 7)
  // / 2 = 1.25 falls in the hole, and (15 - 7) / 2 = 4 is just outside.
  expect(hits(scaled(4), [9.5, 9.5], [14.9, 7], [15, 7])).toEqual([false, true, false]);
  cache.setSimplified(1);
  (cache.getPartAt(0) as ReturnType<CacheDisplayObject['createFill']>).getCacheBounds().setTo(0, 0, 4, 4);
  // As a quad, the hole no longer matters. The bounds are in the object's space and include their
  // far edge: (15 - 7) / 2 = 4 hits, 4.05 misses.
  expect(hits(scaled(2), [8.5, 8.5], [15, 15], [15.1, 15])).toEqual([true, true, false]);
});

test('an ended cache gives back its own bitmaps only', () => {
  const [own, foreign] = [new BitmapData(4, 4), new BitmapData(4, 4)] as const;
  const cache = fillWith(fillWith(new CacheDisplayObject(null, 1), own), foreign);
  (cache.getPartAt(1) as ReturnType<CacheDisplayObject['createFill']>).setSystemTexture(0);
  // With 1 the own bitmap is handed back still usable, so it can fill the next cache; with 0
  // nothing is returned and it is invalidated.
  expect(cache.dispose(1)).toEqual([own]);
  const other = fillWith(new CacheDisplayObject(null, 1), own);
  expect([other.dispose(0), own._invalid, foreign._invalid]).toEqual([null, true, false]);
});

describe('the bitmap of a large object that moves', () => {
  /** How a cache was built, or would be now: its width, what it holds and what must be in it. */
  function geometry(
    isCropped: boolean,
    width = 100,
    holds = new Rectangle(),
    needs = holds,
  ): CacheDisplayObjectDetails {
    const details = new CacheDisplayObjectDetails();
    details.contextScope.__setTo(0, 0, 800, 600);
    details.visibleRect.__copyFrom(holds);
    details.necessaryRect.__copyFrom(needs);
    return Object.assign(details, { w: width, h: 100, withScopeCrop: isCropped });
  }
  const inside = new Rectangle(0, 0, 800, 600);
  // Reaches 100 pixels beyond the stage on every side, so a need that starts at -101 is one pixel
  // short.
  const held = new Rectangle(-100, -100, 1000, 800);

  test.each([
    ['neither is cropped', geometry(false), geometry(false), true],
    ['the old one holds everything', geometry(false), geometry(true), true],
    ['everything is needed again', geometry(true), geometry(false), false],
    ['what is needed is there', geometry(true, 100, held), geometry(true, 100, inside), true],
    ['a pixel is missing', geometry(true, 100, held), geometry(true, 100, new Rectangle(-101, 0, 800, 600)), false],
  ])('%s', (_, stored, fresh, isEqual) => expect(stored.__equals(fresh)).toBe(isEqual));

  test('one that is far too big is given up the third time in a row', () => {
    // Twenty times as wide as needed, though it holds everything. Asking counts, so the three
    // calls must be made in a row on the same pair.
    const stored = geometry(true, 2000, held);
    const fresh = geometry(true, 100, inside);
    expect([1, 2, 3].map(() => stored.__equals(fresh))).toEqual([true, true, false]);
  });

  test('cropping must pay', () => {
    const fresh = geometry(false);
    const scope = fresh.__getScopeRect(new Rectangle());
    // The stage of 800 by 600, widened by half its size on each side.
    expect(scope).toMatchObject({ x: -400, y: -300, width: 1600, height: 1200 });
    expect(fresh.__isNeedScopeCrop(scope, new Rectangle(0, 0, 320, 240))).toBe(false);
    // From -800 to 1600, of which the scope keeps -400 to 1200: 1600 of 2400, or two thirds. In
    // the next case 1600 of 2100 would stay, about 76%, which saves too little.
    expect(fresh.__isNeedScopeCrop(scope, new Rectangle(-800, 0, 2400, 600))).toBe(true);
    expect(fresh.__isNeedScopeCrop(scope, new Rectangle(-400, 0, 2100, 600))).toBe(false);
  });
});
