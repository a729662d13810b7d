/*
 * Checks the filter classes through their hashes, copies, bounds, settings and reflection data,
 * without drawing anything. Two tables supply most cases: one pairs a filter with its expected
 * hash, the other with the rectangles it should report. Tests that look at a filter's inner object
 * call `__init` with the shared `context` first, because `__wfilter` is read only after that. The
 * tests at the end cover later changes to settings, a refused filter list, identity detection,
 * reflected names and the classes per WebGL version.
 */
import { expect, onTestFinished, test } from 'vitest';
import { Matrix } from '../core/geom/Matrix';
import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import { describeTypeJSON, FLASH10_FLAGS } from '../core/utils/reflection';
import { Sprite } from '../display/Sprite';
import { classNameOf, definitionOf, shortName } from '../kernel/class';
import { current } from '../kernel/current';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BevelFilter } from './BevelFilter';
import type { BitmapFilter } from './BitmapFilter';
import { BlurFilter } from './BlurFilter';
import { ColorMatrixFilter } from './ColorMatrixFilter';
import { ConvolutionFilter } from './ConvolutionFilter';
import { DisplacementMapFilter } from './DisplacementMapFilter';
import { DropShadowFilter } from './DropShadowFilter';
import { GlowFilter } from './GlowFilter';
import { GradientBevelFilter, GradientGlowFilter } from './GradientGlowFilter';
import { NoiseFilter } from './NoiseFilter';
import { PerlinNoiseFilter } from './PerlinNoiseFilter';
import { ShaderFilter } from './ShaderFilter';
import { WGL10FilterManager, WGL20FilterManager } from './WFilterManager';

/**
 * Holds nothing but a filter manager, hence the double cast. Code under test that reads another
 * member of the context would find undefined here.
 */
const context = { filterManager: new WGL20FilterManager() } as unknown as WebGLContext2D;

/** Under the names that tests show: the class, and the settings. */
const named = <T extends readonly [BitmapFilter, ...unknown[]]>(cases: T[]): [string, ...T][] =>
  cases.map(row => [`${shortName(classNameOf(row[0])!)}(${row[0].__getHash()})`, ...row]);

// `named` calls `__getHash()` while the table is built, so a hash that throws breaks collection
// rather than one test. The blur row with 4.5 and -2.5 expects 5 and -2: halves round upwards,
// also below zero. The shadow's alpha of 0.3 stays unrounded.
test.each(
  named<[BitmapFilter, hash: string]>([
    [new BlurFilter(), '4,4,1'],
    [new BlurFilter(4.5, -2.5, 5), '5,-2,5'],
    [new DropShadowFilter(), '4,45,0,1,4,4,1,1,false,false,false'],
    [new DropShadowFilter(5, 90, 0, 0.3, 7, 7), '5,90,0,0.3,7,7,1,1,false,false,false'],
    [new GlowFilter(), '16711680,1,6,6,2,1,false,false,false'],
    [new BevelFilter(), '4,45,16777215,1,0,1,4,4,1,1,inner,false,false'],
    [new GradientGlowFilter(), '4,45,,,,4,4,1,1,inner,false'],
    [new GradientBevelFilter(4, 45, [0xffffff, 0], [1, 1], [0, 255]), '4,45,16777215,0,1,1,0,255,4,4,1,1,inner,false'],
    [new ColorMatrixFilter(), '1,0,0,0,0,0,1,0,0,0,0,0,1,0,0,0,0,0,1,0'],
    [new ConvolutionFilter(2, 1, [0.5, 1]), '2,1,0.5,1,1,0,true,true,0,0'],
    [new DisplacementMapFilter(null, new Point(1, 2), 1, 2, 3, 4), '0,0,1,2,0,0,(x=1, y=2),wrap,3,4'],
    [new NoiseFilter(), '0,0,255,7,false'],
    [new PerlinNoiseFilter(64, 32, 4, 7, false, true), '64,32,4,7,false,true,7,false,'],
  ]),
)('%s and its copies have a hash of their settings', (_, filter, hash) => {
  expect(filter.__getHash()).toBe(hash);
  const copy = filter.clone();
  expect(copy).toEqual(filter);
  // `toEqual` ignores the class of an object, so the constructor needs its own check.
  expect(copy.constructor).toBe(filter.constructor);
  filter.__setFixedHash();
  // The filter has a fixed hash by now, yet a new clone must start with null. Fixing the hash of
  // the earlier copy must not alter the text that it returns.
  expect([filter.clone().__fixedHash, copy.__setFixedHash().__getHash()]).toEqual([null, hash]);
});

/**
 * Scales by 2 across and 3 down. The shift by 50 and 60 must leave no trace in the expected
 * bounds, as a blur margin of 6 and 3 becomes just 12 and 9.
 */
const stage = new Matrix(2, 0, 0, 3, 50, 60);

// Each row gives x, y, width and height for a 10 by 10 source, first for `__bounds`, then for
// `__boundsDraw`. A blur of 8 adds 6 on each side, so the width is 10 + 2 * 6 = 22. Huge blurs
// stop at 191.25, three quarters of 255, and NaN adds no margin. The two rectangles can differ: a
// shadow 4 below needs a height of 14, but 18 for drawing, and an inner shadow grows only the
// latter.
test.each(
  named<[BitmapFilter, bounds: number[], boundsDraw: number[], matrix?: Matrix]>([
    [new BlurFilter(1, 1), [0, 0, 10, 10], [0, 0, 10, 10]],
    [new BlurFilter(8, 4), [-6, -3, 22, 16], [-6, -3, 22, 16]],
    [new BlurFilter(8, 1), [-6, -1, 22, 12], [-6, -1, 22, 12]],
    [new BlurFilter(10, 5, 3), [-12, -6, 34, 22], [-12, -6, 34, 22]],
    [new BlurFilter(8, 4), [-12, -9, 34, 28], [-12, -9, 34, 28], stage],
    [new BlurFilter(32767, 1e300), [-191.25, -191.25, 392.5, 392.5], [-191.25, -191.25, 392.5, 392.5]],
    [new BlurFilter(NaN, 4), [0, -3, 10, 16], [0, -3, 10, 16]],
    [new DropShadowFilter(NaN, 90, 0, 1, 1, 1), [0, 0, 10, 10], [0, 0, 10, 10]],
    [new DropShadowFilter(4, 90, 0, 1, 1, 1), [0, 0, 10, 14], [0, 0, 10, 18]],
    [new DropShadowFilter(4, 90, 0, 1, 1, 1), [0, 0, 10, 22], [0, 0, 10, 34], stage],
    [new DropShadowFilter(4, 0, 0, 1, 4, 4, 1, 1, true), [0, 0, 10, 10], [-4, -3, 17, 16]],
    [new GlowFilter(0, 1, 4, 4, 2, 1, true), [0, 0, 10, 10], [-3, -3, 16, 16]],
    [new BevelFilter(4, 0, 0, 1, 0, 1, 1, 1, 1, 1, 'outer'), [-4, 0, 18, 10], [-8, 0, 26, 10]],
    [new BevelFilter(), [0, 0, 10, 10], [-6, -6, 22, 22]],
    [new GradientGlowFilter(0, 0, [], [], [], 4, 4), [-3, -3, 16, 16], [-3, -3, 16, 16]],
    [new ConvolutionFilter(4, 3), [-1, -1, 12, 12], [-1, -1, 12, 12]],
    [new ConvolutionFilter(-3, 2.9), [0, 0, 10, 10], [0, 0, 10, 10]],
  ]),
)('%s takes the room that it needs', (_, filter, bounds, boundsDraw, matrix) => {
  filter.__init(context);
  // Rounds to thousandths, so that floating-point noise doesn't fail the exact comparison.
  const rounded = ({ x, y, width, height }: Rectangle): number[] =>
    [x, y, width, height].map(value => Math.round(value * 1000) / 1000);
  expect(rounded(filter.__bounds(new Rectangle(0, 0, 10, 10), matrix))).toEqual(bounds);
  expect(rounded(filter.__wfilter!.__boundsDraw(new Rectangle(0, 0, 10, 10), matrix))).toEqual(boundsDraw);
});

test('only some filters take a change after their first use', () => {
  // Initialises the filter, changes it and initialises it again, then returns the settings that
  // the inner object holds after the second call.
  const use = (filter: BitmapFilter, change: object): any => {
    filter.__init(context);
    Object.assign(filter, change).__init(context);
    return filter.__wfilter!.settings;
  };
  // The blur keeps its first value of 4 despite the second `__init`, whereas the noise and colour
  // matrix filters below take the new one.
  expect(use(new BlurFilter(), { blurX: 9 }).blurX).toBe(4);
  expect(use(new NoiseFilter(), { low: 9 }).low).toBe(9);
  // Has 25 entries, of which the settings keep the first 20.
  const matrix = [2, ...Array<number>(24).fill(0)];
  expect(use(new ColorMatrixFilter(), { matrix }).matrix).toEqual(matrix.slice(0, 20));
});

test('a list that is refused changes nothing, and the right one still counts', () => {
  current.context = context;
  // Runs even when an expectation fails, so the global context doesn't leak into later tests.
  onTestFinished(() => void (current.context = null));
  const sprite = new Sprite();
  const blur = new BlurFilter();
  // The valid blur comes before the null, so this also shows that no part of a refused list is
  // kept.
  expect(() => (sprite.filters = [blur, null!])).toThrow();
  expect(sprite.filters).toEqual([]);
  // Uses the same blur instance as the refused list, which must still be accepted and mark the
  // sprite as needing a cache.
  sprite.filters = [blur];
  expect(sprite.__internal._cacheNeed).toBe(true);
});

test('a colour matrix that changes nothing is known', () => {
  const isIdentical = (filter: BitmapFilter): boolean => (filter.__init(context), filter.__isIdentical());
  // Adds 1 to the last of the 20 entries only; that small offset is enough to make the matrix
  // count as a change.
  const almost = new ColorMatrixFilter().matrix.map((value, i) => value + +(i === 19));
  // A blur of 0 by 0 still answers false.
  expect([new ColorMatrixFilter(), new ColorMatrixFilter(almost), new BlurFilter(0, 0)].map(isIdentical)).toEqual([
    true,
    false,
    false,
  ]);
});

test('reflection lists each setting once', () => {
  for (const filter of [new GlowFilter(), new BevelFilter(), new ShaderFilter()]) {
    const { variables, accessors } = describeTypeJSON(filter, FLASH10_FLAGS)!.traits!;
    // Variables and accessors are joined without removing duplicates, so a setting reported as
    // both would appear twice and fail the comparison.
    const names = [...variables!, ...accessors!].map(({ name }) => name);
    expect(names.sort()).toEqual(
      Object.keys(filter)
        .filter(name => !name.startsWith('_'))
        .sort(),
    );
  }
});

test('each WebGL version has classes of its own', () => {
  for (const [version, manager] of [
    [20, new WGL20FilterManager()],
    [10, new WGL10FilterManager()],
  ] as const) {
    // Looks the class up by its qualified name, so the test also depends on that name being
    // registered for each version.
    const type = definitionOf<any>(`flash.__native.filters.webgl.webgl${version}::WGL${version}GlowFilter`);
    const made = manager.createGlowFilter!(0xff);
    expect(made).toBeInstanceOf(type);
    // Only the colour was passed; the blur of 6, strength of 2 and distance of 0 must come from
    // defaults.
    expect(made.settings).toMatchObject({ color: 0xff, blurX: 6, strength: 2, distance: 0 });
  }
});
