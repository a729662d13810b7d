/*
 * Checks the pixel operations of bitmaps against slower models that are written out here. A seeded
 * generator makes bitmaps, rectangles and points, a model works out the colours before the
 * operation runs, and the two are compared afterwards. Other tests use small bitmaps whose results
 * can be worked out by hand. The tests share the state of the generator, so a change in how many
 * numbers one test draws gives later ones other cases.
 */
import { expect, test, vi } from 'vitest';
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { ByteArray } from '../../core/utils/ByteArray';
import { VectorUint } from '../../core/vector/vectors';
import { Bitmap } from '../../display/Bitmap';
import { BitmapData } from './BitmapData';
import { BitmapDataChannel } from './BitmapDataChannel';

/** A number from 0 to 1, the same ones in every run. */
let seed = 1;
/**
 * The seed goes from 1 to 16807 and then to 282475249. The products stay far below 2 ** 53 and so
 * are exact, and as the modulus is prime the seed never becomes 0, where it would stay.
 */
const random = (): number => (seed = (seed * 16807) % 2147483647) / 2147483647;
const below = (n: number): int => Math.floor(random() * n);

/** Half of the colours come from a few, so that some pixels are equal. */
const randomColor = (): uint => {
  const few = [0, 0xff000000, 0xffffffff, 0x80ff0000, 0x4000ff00];
  return below(2) ? few[below(few.length)]! : Math.floor(random() * 0x100000000);
};

function randomBitmap(transparent = true): BitmapData {
  // With sides of 3 to 14 pixels, the rectangles and points drawn below often reach over an edge.
  const bitmap = new BitmapData(3 + below(12), 3 + below(12), transparent, 0);
  for (let y = 0; y < bitmap.height; y++) for (let x = 0; x < bitmap.width; x++) bitmap.setPixel32(x, y, randomColor());
  return bitmap;
}

type Color = [a: number, r: number, g: number, b: number];
const split = (argb: uint): Color => [argb >>> 24, (argb >>> 16) & 255, (argb >>> 8) & 255, argb & 255];
/**
 * The bit operations drop fractions, and the masks make sums wrap: 300 becomes 44. The models of
 * `merge` and `paletteMap` rely on both.
 */
const join = ([a, r, g, b]: readonly number[]): uint =>
  (((a! & 255) << 24) | ((r! & 255) << 16) | ((g! & 255) << 8) | (b! & 255)) >>> 0;

const at = (bitmap: BitmapData, x: number, y: number): uint => bitmap.getPixel32(x, y);
const all = (bitmap: BitmapData): uint[] => [...bitmap.getVector(bitmap.rect)];

/** Operations that write one pixel for one of the source, and what they make of the two. */
type Args = [source: BitmapData, rect: Rectangle, point: Point];
const { RED, GREEN, ALPHA } = BitmapDataChannel;
/**
 * Entry 100 has alpha 100, red 155, green 44 (300 wrapped) and blue 50, so channels that are mixed
 * up show.
 */
const palette = Array.from({ length: 256 }, (_, i) => join([i, 255 - i, 3 * i, i >> 1]));
/**
 * Each entry pairs a call with its model. The model gets both colours as `getPixel32` gives them,
 * and also the stored bytes of the source, because `threshold` compares those.
 */
const perPixel: Record<string, [(t: BitmapData, ...args: Args) => void, (s: uint, t: uint, stored: number[]) => uint]> =
  {
    'copyChannel to a colour': [
      (t, ...args) => t.copyChannel(...args, RED, GREEN),
      (s, t) => join([split(t)[0], split(t)[1], split(s)[1], split(t)[3]]),
    ],
    'copyChannel of an unknown channel': [
      (t, ...args) => t.copyChannel(...args, 3, RED),
      (s, t) => join([split(t)[0], split(s)[1], split(t)[2], split(t)[3]]),
    ],
    'copyChannel to alpha': [
      (t, ...args) => t.copyChannel(...args, ALPHA, ALPHA),
      (s, t) => join([split(s)[0], ...split(t).slice(1)]),
    ],
    merge: [
      (t, ...args) => t.merge(...args, 0, 64, 128, 256),
      (s, t) => {
        // In the order of `split`, alpha first, while `merge` takes alpha last. Alpha comes wholly
        // from the source and red wholly from the target; a green of 200 over 100 gives (200 * 64
        // + 100 * 192) / 256 = 125.
        const parts = [256, 0, 64, 128];
        return join(split(s).map((value, i) => (value * parts[i]! + split(t)[i]! * (256 - parts[i]!)) / 256));
      },
    ],
    paletteMap: [
      (t, ...args) => t.paletteMap(...args, palette, null, palette),
      s => {
        // Red and blue are looked up, and each adds a whole colour with its own alpha. Green has
        // null and alpha no list, so these two pass through unchanged. Alpha 255, red 100 and blue
        // 200 add up to an alpha of 555, which wraps to 43.
        const [a, r, g, b] = split(s);
        const colors = [split(palette[r]!), split(palette[b]!), [a, 0, g, 0]];
        return join([0, 1, 2, 3].map(i => colors.reduce((sum, color) => sum + color[i]!, 0)));
      },
    ],
    threshold: [
      (t, ...args) => t.threshold(...args, '<', 0x01000000, 0x80123456, 0xff000000),
      (s, t, [a]) => (a! << 24 < 0x01000000 ? 0x80123456 : t),
    ],
    'threshold that copies the rest': [
      (t, ...args) => t.threshold(...args, '>=', 0x80, 0xffff0000, 0xff, true),
      (s, t, [, , , b]) => (b! >= 0x80 ? 0xffff0000 : s),
    ],
  };

/** What is left of a colour when it is stored with its alpha; off by one step of the stored colour at most. */
const expectNear = (actual: uint, expected: uint, name: string): void => {
  const [a, ...colors] = split(actual);
  expect(a, name).toBe(split(expected)[0]);
  // The lower the alpha, the coarser the colours that can be stored: at alpha 51 one stored step
  // is 5, so 10 is allowed. At alpha 0 no colour is left, and 256 lets any value pass.
  const step = a ? 2 * (255 / a) : 256;
  for (const [i, value] of colors.entries())
    expect(
      Math.abs(value - split(expected)[i + 1]!),
      `${name}: ${actual.toString(16)}, ${expected.toString(16)}`,
    ).toBeLessThanOrEqual(step);
};

test.each(Object.entries(perPixel))('%s agrees with pixel by pixel, also within one bitmap', (_, [run, expected]) => {
  for (let round = 0; round < 40; round++) {
    const target = randomBitmap();
    // In odd rounds the bitmap is its own source, so an operation that read pixels it had already
    // written would be caught.
    const source = round % 2 ? target : randomBitmap();
    // The corner lies between -2 and 5 and the sides between 0 and 11, which includes empty
    // rectangles and ones that start outside.
    const rect = new Rectangle(below(8) - 2, below(8) - 2, below(12), below(12));
    const point = new Point(below(12) - 4, below(12) - 4);
    // Has to be complete before the operation runs, since that changes the target and in odd
    // rounds the source with it.
    const colors: uint[][] = [];
    for (let y = 0; y < target.height; y++)
      colors.push(
        Array.from({ length: target.width }, (__, x) => {
          // Goes back from the target to the source: with `rect.x` 2 and `point.x` 5, column 6
          // takes its colour from column 3.
          const sourceX = x - point.x + rect.x;
          const sourceY = y - point.y + rect.y;
          if (!rect.contains(sourceX, sourceY) || !source.rect.contains(sourceX, sourceY)) return at(target, x, y);
          const i = 4 * (sourceY * source.width + sourceX);
          // Stored pixels are red, green, blue, alpha; the model wants alpha first.
          const [r, g, b, a] = source.__getPixels().slice(i, i + 4) as unknown as number[];
          return expected(at(source, sourceX, sourceY), at(target, x, y), [a!, r!, g!, b!]);
        }),
      );
    run(target, source, rect, point);
    for (const [y, row] of colors.entries())
      for (const [x, color] of row.entries()) expectNear(at(target, x, y), color, `round ${round}, (${x}, ${y})`);
  }
});

test('threshold counts what it writes, compares with a sign, and without a hit leaves no trace', () => {
  const bitmap = new BitmapData(4, 1, true, 0);
  for (const [x, alpha] of [0x00, 0x10, 0x80, 0xff].entries()) bitmap.setPixel32(x, 0, (alpha << 24) >>> 0);
  const run = (operation: string, limit: uint): uint =>
    bitmap.threshold(bitmap, bitmap.rect, new Point(), operation, limit, 0xff0000ff, 0xff000000);
  const { _version } = bitmap;
  expect(run('==', 0x77000000)).toBe(0);
  expect(bitmap._version).toBe(_version);
  // As signed numbers 0x80000000 and 0xff000000 are negative, so they are below the limit, as 0
  // is. Only 0x10000000 is not.
  expect(run('<', 0x01000000)).toBe(3);
  expect(all(bitmap)).toEqual([0xff0000ff, 0x10000000, 0xff0000ff, 0xff0000ff]);
  expect(() => run('=', 0)).toThrow('Parameter 0 is of the incorrect type. Should be type Operation');
});

test('floodFill paints what hangs together', () => {
  for (let round = 0; round < 60; round++) {
    const bitmap = new BitmapData(9, 7, round % 2 === 0, 0);
    // Two colours at random make winding areas, with parts that touch only at corners and must not
    // be joined.
    for (let i = 0; i < 63; i++) bitmap.setPixel32(i % 9, Math.floor(i / 9), [0xff000000, 0xffff0000][below(2)]!);
    const expected = all(bitmap);
    const start = below(63);
    const old = expected[start]!;
    // One pixel after the other, until nothing changes.
    expected[start] = 0xff00ff00;
    for (let isChanged = true; isChanged;) {
      isChanged = false;
      for (let i = 0; i < 63; i++) {
        // The tests on `i % 9` keep a row's end from touching the next row's start. Above the
        // first row and below the last one the index finds undefined, which is never green.
        const neighbours = [i % 9 ? i - 1 : -1, i % 9 < 8 ? i + 1 : -1, i - 9, i + 9];
        if (expected[i] !== old || !neighbours.some(n => expected[n] === 0xff00ff00)) continue;
        expected[i] = 0xff00ff00;
        isChanged = true;
      }
    }
    bitmap.floodFill(start % 9, Math.floor(start / 9), 0xff00ff00);
    expect(all(bitmap)).toEqual(expected);
  }
  // Stored, the two colours are the same.
  const dark = new BitmapData(50, 50, true, 0x01000000);
  const { _version } = dark;
  // The first call stops because the stored pixel would not change, the second because column 50
  // is outside. Neither gets to `__endModifyPixels`.
  dark.floodFill(5, 5, 0x01fe0000);
  dark.floodFill(50, 5, 0xff000000);
  expect(dark._version).toBe(_version);
});

test('getColorBoundsRect finds the box of all matches', () => {
  const bitmap = new BitmapData(10, 10, true, 0);
  // Looks for pixels whose alpha is not 0. There are none, and the box is empty.
  expect(bitmap.getColorBoundsRect(0xff000000, 0, false)).toEqual(new Rectangle());
  expect(bitmap.getColorBoundsRect(0xff000000, 0)).toEqual(bitmap.rect);
  bitmap.setPixel32(4, 7, 0x80ff0000);
  expect(bitmap.getColorBoundsRect(0xff000000, 0, false)).toEqual(new Rectangle(4, 7, 1, 1));
  bitmap.setPixel32(8, 2, 0xffff00ff);
  bitmap.setPixel32(1, 5, 0xff00ff00);
  // Only (4, 7) and (8, 2) have full red, so the box covers columns 4 to 8 and rows 2 to 7. The
  // green pixel at (1, 5) counts just in the next check.
  expect(bitmap.getColorBoundsRect(0x00ff0000, 0x00ff0000)).toEqual(new Rectangle(4, 2, 5, 6));
  expect(bitmap.getColorBoundsRect(0xff000000, 0, false)).toEqual(new Rectangle(1, 2, 8, 6));
});

test('compare shows the differences, or says why it cannot', () => {
  const bitmap = new BitmapData(4, 1, true, 0xff102030);
  const other = new BitmapData(4, 1, true, 0xff102030);
  expect([bitmap.compare(bitmap), bitmap.compare(other)]).toEqual([0, 0]);
  expect([bitmap.compare(new BitmapData(5, 1)), bitmap.compare(new BitmapData(4, 2))]).toEqual([-3, -4]);
  other.setPixel32(1, 0, 0xff201030);
  other.setPixel32(2, 0, 0x00000000);
  bitmap.setPixel32(3, 0, 0x80ffffff);
  other.setPixel32(3, 0, 0x40ffffff);
  // Equal pixels give 0. In the second, red 0x10 - 0x20 wraps to 0xf0 and green leaves 0x10. The
  // third is compared with 0 and keeps its colour, opaque. The last differs in alpha alone, so it
  // is white with 0x80 - 0x40 as alpha.
  expect(all(bitmap.compare(other))).toEqual([0, 0xfff01000, 0xff102030, 0x40ffffff]);
});

test('hitTest meets points, rectangles and bitmaps', () => {
  const bitmap = new BitmapData(10, 10, true, 0);
  bitmap.setPixel32(9, 5, 0x80ffffff);
  const hits = (second: object, point: Point | null = null, first = 0x80, other = 1): boolean =>
    bitmap.hitTest(new Point(100, 100), first, second, point, other);
  // The bitmap lies at (100, 100), so its one visible pixel is at (109, 105). 109.5 is cut to
  // column 9, column 8 is transparent and column 10 is outside.
  expect([hits(new Point(109.5, 105)), hits(new Point(108, 105)), hits(new Point(110, 105))]).toEqual([
    true,
    false,
    false,
  ]);
  // A height of 6 reaches row 5, where the pixel is; a height of 5 ends at row 4.
  expect([hits(new Rectangle(105, 100, 5, 6)), hits(new Rectangle(105, 100, 5, 5))]).toEqual([true, false]);
  const second = new BitmapData(10, 10, true, 0);
  second.setPixel32(0, 5, 0x40ffffff);
  // One column is in both.
  expect([hits(second, new Point(109, 100)), hits(new Bitmap(second), new Point(108, 100))]).toEqual([true, false]);
  // Each limit is one above the alpha of the pixel it is for, 0x80 and 0x40.
  expect([hits(second, new Point(109, 100), 0x81), hits(second, new Point(109, 100), 1, 0x41)]).toEqual([false, false]);
  // A `Bitmap` that shows nothing stands for itself, and that is none of the accepted types.
  for (const wrong of [{}, null, new Bitmap()])
    expect(() => hits(wrong as object)).toThrow(expect.objectContaining({ errorID: 2005 }));

  const filled = new BitmapData(10, 10, true, 0x80ffffff);
  // A bitmap of one colour is judged by its fill colour alone. The spy has to be in place before
  // the calls that must not read its pixels.
  const read = vi.spyOn(filled, '__getPixels');
  expect(filled.hitTest(new Point(), 0x80, new Point(5, 5))).toBe(true);
  expect(filled.hitTest(new Point(), 0x81, new Rectangle(5, 5, 1, 1))).toBe(false);
  expect(filled.hitTest(new Point(), 0x80, second, new Point(0, 0), 0x41)).toBe(false);
  expect(read).not.toHaveBeenCalled();
});

test('colours of a rectangle, as far as it lies in the bitmap', () => {
  const bitmap = randomBitmap(false);
  const { width, height } = bitmap;
  // Reaches over the top and the right edge; what is left are the last two columns of rows 0 and
  // 1.
  const rect = new Rectangle(width - 2, -1, 5, 3);
  const expected = [
    at(bitmap, width - 2, 0),
    at(bitmap, width - 1, 0),
    at(bitmap, width - 2, 1),
    at(bitmap, width - 1, 1),
  ];
  expect([...bitmap.getVector(rect)]).toEqual(expected);
  const bytes = bitmap.getPixels(rect);
  bytes.position = 0;
  expect(expected.map(() => bytes.readUnsignedInt())).toEqual(expected);
  // Nothing is written for the pixels outside, so four colours are all there is.
  expect(bytes.bytesAvailable).toBe(0);

  const copy = new BitmapData(width, height, false, 0);
  bytes.position = 0;
  copy.setPixels(rect, bytes);
  expect([...copy.getVector(rect)]).toEqual(expected);
  // An opaque bitmap ignores the alpha of what is set: 0x112233 reads back as 0xff112233.
  copy.setVector(new Rectangle(0, 1, 2, 1), VectorUint.create(0x112233, 0xff445566, 1));
  expect([at(copy, 0, 1), at(copy, 1, 1)]).toEqual([0xff112233, 0xff445566]);
  // Without width nothing is written, and the corner keeps the opaque black it was made with.
  copy.setVector(new Rectangle(0, 0, 0, 5), VectorUint.create(1));
  expect(at(copy, 0, 0)).toBe(0xff000000);
});

test('what setPixels wrote before its bytes ran out counts', () => {
  const bitmap = new BitmapData(2, 2, true, 0);
  const bytes = new ByteArray();
  bytes.writeUnsignedInt(0xffffffff);
  bytes.position = 0;
  expect(() => bitmap.setPixels(bitmap.rect, bytes)).toThrow('End of file');
  // One colour for four pixels: the second read throws, but the first pixel stays and the bitmap
  // is still marked as modified.
  expect([at(bitmap, 0, 0), at(bitmap, 1, 0), bitmap._modifiedPixels]).toEqual([0xffffffff, 0, true]);
});

test('histogram counts colours as scripts see them', () => {
  const bitmap = new BitmapData(4, 2, true, 0x80ff0000);
  bitmap.setPixel32(0, 0, 0xff00ff00);
  // Three of the four pixels are half transparent red. They count as red 255, not as the smaller
  // value that is stored.
  const [red, green, blue, alpha] = bitmap.histogram(new Rectangle(0, 0, 2, 2)) as unknown as number[][];
  expect([red![255], red![0], green![255], blue![0], alpha![0x80], alpha![255]]).toEqual([3, 1, 1, 4, 3, 1]);
});

test('pixelDissolve takes the same steps from the same seed', () => {
  const steps = (source: BitmapData | null): [int, uint[]] => {
    const bitmap = new BitmapData(30, 10, true, 0);
    // The order matters: the dissolve runs first, and then the colours are read.
    return [bitmap.pixelDissolve(source ?? bitmap, bitmap.rect, new Point(), 7, 0, 0xffff0000), all(bitmap)];
  };
  const [next, painted] = steps(null);
  const count = painted.filter(color => color === 0xffff0000).length;
  expect(count).toBeGreaterThan(5);
  expect(count).toBeLessThanOrEqual(10);
  expect(next).toBeGreaterThanOrEqual(0);
  // Copying from a red bitmap must choose the same pixels as painting red, so picture and next
  // seed are equal.
  expect(steps(new BitmapData(30, 10, true, 0xffff0000))).toEqual([next, painted]);
});

test('a colour transform makes even transparent pixels visible, and the darkest ones bright', () => {
  const bitmap = new BitmapData(2, 1, true, 0);
  bitmap.setPixel32(1, 0, 0xff804020);
  bitmap.colorTransform(bitmap.rect, new ColorTransform(0.5, 1, 1, 0.5, 0, 0, 300, 128));
  // The first pixel gets alpha 0 + 128 and a blue of 300, cut to 255. In the second, red 0x80 is
  // halved to 0x40 and alpha 127.5 + 128 is cut to 255.
  expect(all(bitmap)).toEqual([0x800000ff, 0xff4040ff]);
  bitmap.setPixel32(0, 0, 0xff000102);
  bitmap.colorTransform(new Rectangle(0, 0, 1, 1), new ColorTransform(255, 255, 100));
  // Red 0 stays 0, green 1 * 255 is 255 and blue 2 * 100 is 200, or 0xc8.
  expect(at(bitmap, 0, 0)).toBe(0xff00ffc8);
});

test('missing arguments are named', () => {
  const bitmap = new BitmapData(2, 2);
  const none = null as any;
  const rect = bitmap.rect;
  // With several missing, the first in order is named: `merge` without rectangle and point
  // complains about `sourceRect`.
  for (const [run, name] of [
    [() => bitmap.copyPixels(none, none, none), 'sourceBitmapData'],
    [() => bitmap.merge(bitmap, none, none, 1, 1, 1, 1), 'sourceRect'],
    [() => bitmap.threshold(bitmap, rect, none, '', 0), 'destPoint'],
    [() => bitmap.compare(none), 'otherBitmapData'],
    [() => bitmap.getPixels(none), 'rect'],
    [() => bitmap.generateFilterRect(rect, none), 'filter'],
  ] as const)
    expect(run).toThrow(expect.objectContaining({ errorID: 2007, message: `Parameter ${name} must be non-null.` }));
  // This message has no full stop at the end, unlike those above, so the pattern is anchored on
  // both sides.
  expect(() => bitmap.hitTest(none, 1, rect)).toThrow(/^Parameter firstPoint must be non-null$/);
  expect(() => bitmap.pixelDissolve(bitmap, rect, new Point(), 0, -1)).toThrow(
    expect.objectContaining({ errorID: 2027 }),
  );
});
