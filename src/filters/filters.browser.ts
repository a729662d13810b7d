/*
 * Checks filters on a real GPU, once for each WebGL version. Some tests compare screens with
 * stored pictures, where display objects and bitmaps share one picture, so that both ways of
 * filtering have to agree. Others go through `compare`, which filters random pixels and holds them
 * against a plain calculation of the same effect in TypeScript. The rest check single properties,
 * such as symmetry, opacity, seeds, or that a kernel ends. `open` replaces the shared `drawing`
 * and `stage`, and comes first in each test, before bitmaps or filters are made.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import '../display/cache/bitmapCache';
import '../display/cache/contentCache';
import { Bitmap } from '../display/Bitmap';
import type { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import type { AppliedFilter } from '../display/internal/AppliedFilter';
import { DIRTY_TRANSFORM } from '../display/internal/bits';
import { Shape } from '../display/Shape';
import { drawTree } from '../display/testing/drawTree';
import { box, makeStage } from '../display/testing/tree';
import { Point } from '../core/geom/Point';
import { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import { Random } from '../core/utils/Random';
import { build } from '../kernel/log';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import { BitmapDataChannel } from '../render2d/bitmap/BitmapDataChannel';
import { openDrawing, paint, type TestContext } from '../render2d/testing';
import { expectPicture } from '../testing/picture';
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
import { kernelText, shaderOf } from './shaders/testing';

/**
 * The figure fills 11 to 36 in both directions, which leaves 11 or 12 pixels around it in its
 * cell. Filters that reach further run into the neighbouring cells, in both picture tests alike.
 */
const CELL = 48;

/** Of gradients. */
const rainbow = [
  [0xff0000, 0xff0000, 0xffff00, 0x00ff00, 0x0000ff],
  [0, 1, 1, 1, 1],
  [0, 63, 126, 180, 255],
] as [uint[], number[], number[]];
const metal = [
  [0x000066, 0x8888ff, 0xffffff],
  [1, 0, 1],
  [0, 128, 255],
] as [uint[], number[], number[]];

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  let stage: DisplayObjectContainer;

  function open(width: int, height: int): void {
    stage = makeStage().stage;
    drawing = openDrawing(version, width, height);
  }
  // So that programs which don't compile say so.
  beforeEach(() => void (build.debug = true));
  // The switch is shared by the whole program, so it is put back even after a test that has
  // changed it.
  afterEach(() => void (build.debug = false));

  /** A disc, a bar that fills its box, and a line, all under the filters. */
  function figure(x: int, y: int, filters: AppliedFilter[]): Shape {
    const shape = Object.assign(new Shape(), { x: CELL * x, y: CELL * y, filters });
    const { graphics } = shape;
    graphics.beginFill(0xcc5522);
    graphics.drawCircle(18, 18, 7);
    graphics.beginFill(0x2266cc);
    graphics.drawRect(24, 11, 12, 25);
    graphics.beginFill(0x113311, 0.7);
    graphics.drawRect(11, 30, 10, 2);
    return shape;
  }

  // The values are set after construction, which works as long as the filter hasn't been used: the
  // settings for drawing are taken at the first use.
  const shadow = (values: Partial<DropShadowFilter>): DropShadowFilter => Object.assign(new DropShadowFilter(), values);
  const waves = (): BitmapData =>
    paint(48, 48, (x, y) => {
      // Red waves along x and green along y, between 0 and 255 with a period of about 19 pixels,
      // so that a map made of them pushes both ways.
      const [red, green] = [x, y].map(at => Math.round(127.5 + 127.5 * Math.sin(at / 3)));
      // Or-ing in the alpha makes a negative number of 32 bits; the shift by 0 makes it an
      // unsigned colour again.
      return (0xff000000 | (red! << 16) | (green! << 8)) >>> 0;
    });
  const recolor = (): BitmapFilter =>
    new ShaderFilter(
      shaderOf(kernelText({ body: 'void evaluatePixel() { dst = sampleNearest(src, outCoord()).brga; }' })),
    );
  // Seven rows of six lists, which is the size of the canvas in cells. It is a function so that
  // both picture tests start with filters that nobody has used. The first list is empty and shows
  // the bare figure.
  const rows = (): AppliedFilter[][][] => [
    [
      [],
      [new BlurFilter()],
      [new BlurFilter(8, 1)],
      [new BlurFilter(1, 8, 3)],
      [new BlurFilter(12, 12, 2)],
      [new BlurFilter(30, 30, 1)],
    ],
    [
      [new GlowFilter()],
      [new GlowFilter(0xffee00, 1, 8, 8, 3, 3)],
      [new GlowFilter(0xffee00, 1, 8, 8, 2, 2, true)],
      [new GlowFilter(0x0000ff, 0.8, 8, 8, 2, 2, false, true)],
      [new GlowFilter(0x0000ff, 1, 8, 8, 2, 2, true, true)],
      [new GlowFilter(0x0000ff, 1, 4, 4, 8, 1, false, false, true)],
    ],
    [
      [new DropShadowFilter()],
      [shadow({ blurX: 8, blurY: 8, alpha: 0.6, quality: 3, angle: 90 })],
      [shadow({ inner: true })],
      [shadow({ inner: true, distance: 0, quality: 3, blurX: 8, blurY: 8 })],
      [shadow({ knockout: true })],
      [shadow({ blurX: 0, blurY: 0, color: 0xff0000, hideObject: true, inner: true })],
    ],
    [
      [new ColorMatrixFilter([0.3, 0.6, 0.1, 0, 0, 0.3, 0.6, 0.1, 0, 0, 0.3, 0.6, 0.1, 0, 0, 0, 0, 0, 1, 0])],
      [new ColorMatrixFilter([-1, 0, 0, 0, 255, 0, -1, 0, 0, 255, 0, 0, -1, 0, 255, 0, 0, 0, 0.5, 0])],
      [new ColorMatrixFilter(), new GlowFilter(0xffffff, 1, 4, 4, 4), new DropShadowFilter()],
      [new ConvolutionFilter(3, 3, [0, -1, 0, -1, 5, -1, 0, -1, 0])],
      [new ConvolutionFilter(3, 3, [-2, -1, 0, -1, 1, 1, 0, 1, 2], 1, 0, false, false)],
      [new DisplacementMapFilter(waves(), null, BitmapDataChannel.RED, BitmapDataChannel.GREEN, 8, 8, 'color')],
    ],
    [
      [new BevelFilter()],
      [new BevelFilter(4, 45, 0xffffff, 1, 0, 1, 8, 8, 1, 3, 'outer')],
      [new BevelFilter(3, 45, 0xffff00, 1, 0x0000ff, 1, 4, 4, 2, 2, 'full')],
      [new BevelFilter(3, 45, 0xffff00, 1, 0x0000ff, 1, 4, 4, 2, 2, 'full', true)],
      [new GradientGlowFilter(0, 45, ...rainbow, 14, 14, 2, 2, 'outer')],
      [new GradientGlowFilter(4, 45, ...rainbow, 8, 8, 1, 2, 'inner', true)],
    ],
    [
      [new GradientBevelFilter(4, 45, ...metal, 4, 4, 2, 2, 'inner')],
      [new GradientBevelFilter(4, 225, ...metal, 6, 6, 2, 2, 'outer')],
      [new GradientBevelFilter(4, 45, ...metal, 4, 4, 2, 2, 'full', true)],
      [new NoiseFilter(3, 100, 255, 7, false)],
      [new PerlinNoiseFilter(16, 16, 3, 5, false, true, 7, false, null)],
      [new GradientGlowFilter(0, 45, [0xff0000, 0xff], [1], [0, 255], 8, 8, 2, 2, 'outer')],
    ],
    [
      [recolor()],
      [recolor(), new DropShadowFilter()],
      [shadow({ angle: -135, distance: 6, hideObject: true })],
      [shadow({ angle: 200, distance: 6, color: 0xff0000, strength: 4, alpha: 0.5 })],
      [new BevelFilter(3, 90, 0xffffff, 1, 0, 1, 3, 8, 2, 1, 'inner', true)],
      [new DisplacementMapFilter(waves(), new Point(5, 5), BitmapDataChannel.GREEN, 0, 20, 0, 'ignore')],
    ],
  ];

  test('filters on display objects', async () => {
    open(6 * CELL, 7 * CELL);
    box(stage, ...rows().flatMap((row, y) => row.map((filters, x) => figure(x, y, filters))));
    drawTree(drawing, stage);
    await expectPicture(drawing.canvas, 'src/filters/pictures/displayObjects', { mayDiffer: 20 });
  });

  test('the same filters on bitmaps', async () => {
    open(6 * CELL, 7 * CELL);
    const filtered = rows().flatMap((row, y) =>
      row.map((filters, x) => {
        // Twice a cell wide, with the figure moved by half a cell, so that filters have 24 pixels
        // more on each side before the bitmap cuts them off.
        let bitmap = new BitmapData(2 * CELL, 2 * CELL, true, 0);
        bitmap.draw(figure(0, 0, []), new Matrix(1, 0, 0, 1, CELL / 2, CELL / 2));
        // The bounds of the figure, which starts at 11 in its own coordinates: 24 + 11 = 35, and
        // 25 pixels in each direction.
        let area = new Rectangle(CELL / 2 + 11, CELL / 2 + 11, 25, 25);
        for (const filter of filters as BitmapFilter[]) {
          const source = bitmap;
          bitmap = new BitmapData(2 * CELL, 2 * CELL, true, 0);
          // The area's own corner is the destination, so what is filtered stays where it was. The
          // result is the source of the next filter in the list.
          bitmap.applyFilter(source, area, area.topLeft, filter);
          // The next filter has to take in what this one has added around the figure. It is asked
          // with the old area, before that is replaced.
          area = source.generateFilterRect(area, filter);
        }
        // Half a cell back, which undoes the shift inside the bitmap: the figure of column 1
        // starts at 48 - 24 + 24 = 48, as it does for display objects.
        return Object.assign(new Bitmap(bitmap), { x: CELL * (x - 0.5), y: CELL * (y - 0.5) });
      }),
    );
    box(stage, ...filtered);
    drawTree(drawing, stage);
    // The picture is the one that the display objects are compared with, so a difference between
    // the two ways of filtering shows up here.
    await expectPicture(drawing.canvas, 'src/filters/pictures/displayObjects', { mayDiffer: 20 });
  });

  test.each([
    ['left', -7, 3, 20, 12],
    ['top', 3, -7, 12, 20],
    ['right', 15, 3, 20, 12],
    ['bottom', 3, 15, 12, 20],
    ['all sides', -3, -5, 40, 50],
  ])('an area that reaches out of its bitmap keeps its place: %s', (_, x, y, width, height) => {
    open(1, 1);
    const source = new BitmapData(25, 25, true, 0);
    // Moved by -11, the figure touches all four edges of the 25 pixels, so that an area which
    // reaches out has content right up to the border.
    source.draw(figure(0, 0, []), new Matrix(1, 0, 0, 1, -11, -11));
    // The same picture with so much around it that nothing reaches out.
    const wide = new BitmapData(125, 125, true, 0);
    // 50 pixels of nothing on each side: 50 + 25 + 50 = 125. The areas below are moved by the same
    // 50.
    wide.copyPixels(source, source.rect, new Point(50, 50));
    const filtered = (from: BitmapData, area: Rectangle, filter: BitmapFilter): Uint8Array => {
      const target = new BitmapData(90, 90, true, 0);
      target.applyFilter(from, area, new Point(20, 22), filter);
      return target.__getPixels();
    };
    for (const filter of [new ColorMatrixFilter(), new BlurFilter(), shadow({ distance: 9 }), new BevelFilter()]) {
      const pixels = filtered(source, new Rectangle(x, y, width, height), filter);
      // Without this, two empty results would count as equal.
      expect(pixels.some(value => value > 0)).toBe(true);
      expect(pixels).toEqual(filtered(wide, new Rectangle(x + 50, y + 50, width, height), filter));
    }
  });

  test('a list of other filters with equal settings is another one', () => {
    open(CELL, CELL);
    const object = figure(0, 0, [new GradientGlowFilter(4, 45, ...metal)]);
    const [before] = object.__internal.__filters!;
    object.filters = [new GradientGlowFilter(4, 45, ...metal)];
    // Equal settings in the same class keep the filter that is there, and with it what has been
    // prepared for drawing.
    expect(object.__internal.__filters![0]).toBe(before);
    // The values are the same as before, so just the class tells the new list from the old one.
    object.filters = [new GradientBevelFilter(4, 45, ...metal)];
    expect(object.filters[0]).toBeInstanceOf(GradientBevelFilter);
  });

  test.each([2, 3])('filters look alike on a screen with a pixel ratio of %i', async ratio => {
    const filters = [
      [new GlowFilter(0xffee00, 1, 8, 8, 2, 2)],
      [shadow({ blurX: 6, blurY: 6, angle: 90, alpha: 0.6 })],
      [shadow({ inner: true, distance: 3, blurX: 6, blurY: 6, quality: 3 })],
      [new BevelFilter(3, 45, 0xffffff, 1, 0, 1, 6, 6, 1, 2)],
    ];
    const draw = (scale: int): Uint8ClampedArray => {
      open(filters.length * CELL * scale, CELL * scale);
      // The matrix is changed in place, so the stage has to be marked as well for the new scale to
      // be taken up.
      stage.__internal.transform._matrix.__setTo(scale, 0, 0, scale, 0, 0);
      stage.__setDirty(DIRTY_TRANSFORM);
      box(stage, ...filters.map((list, x) => figure(x, 0, list)));
      return drawTree(drawing, stage);
    };
    const usual = draw(1);
    // `usual` holds its pixels already, and the second call of `draw` opens a drawing of another
    // size. From there on `drawing` is the fine one, whose canvas is compared.
    drawing.close();
    const fine = draw(ratio);
    await expectPicture(drawing.canvas, `src/filters/pictures/pixelRatio${ratio}`, { mayDiffer: 20 });
    const width = filters.length * CELL;
    let difference = 0;
    for (let i = 0; i < usual.length; i++) {
      // From the index of a byte to its pixel and channel. With a width of 192, byte 773 is
      // channel 1 of pixel 193, which lies at (1, 1). With a ratio of 2 its block in the fine
      // picture starts at (2, 2), which is byte 3081 for that channel.
      const [x, y, channel] = [(i >> 2) % width, Math.floor((i >> 2) / width), i & 3];
      let sum = 0;
      for (let dy = 0; dy < ratio; dy++)
        for (let dx = 0; dx < ratio; dx++)
          sum += fine[4 * ((y * ratio + dy) * width * ratio + x * ratio + dx) + channel]!;
      // The mean of the block is what a coarser screen would show of it, so it can be held against
      // the usual pixel.
      difference += Math.abs(sum / ratio ** 2 - usual[i]!);
    }
    // This is a mean over all channels of all pixels, empty ones included. Single pixels at an
    // edge may differ by more.
    expect(difference / usual.length).toBeLessThan(1.5);
  });

  /** Red, green, blue and alpha, from 0 to 255. */
  type Color = readonly number[];
  // Coordinates may lie outside the picture. What is found there is up to the function, and
  // references rely on it.
  type Picture = (x: int, y: int) => Color;
  const SIZE = 16;
  const NOTHING: Color = [0, 0, 0, 0];

  // Colours come as unsigned ARGB numbers. Alpha needs the unsigned shift: from 128 on, the signed
  // one would give a negative number.
  const colorsOf = (bitmap: BitmapData): Color[] =>
    [...bitmap.getVector(bitmap.rect)].map(argb => [(argb >> 16) & 255, (argb >> 8) & 255, argb & 255, argb >>> 24]);
  // [255, 51, 0, 150] becomes [150, 30, 0, 150]. Alpha 0 makes everything 0, so the colour hidden
  // in a transparent pixel can't count as a difference.
  const multiplied = ([red, green, blue, alpha]: Color): Color =>
    [red!, green!, blue!].map(value => (value * alpha!) / 255).concat(alpha!);
  const clamped = (color: Color): Color => color.map(value => Math.min(Math.max(value, 0), 255));
  // Adds channel by channel, starting from 0, so an empty list gives `NOTHING`.
  const sum = (colors: readonly Color[]): Color =>
    NOTHING.map((_, c) => colors.reduce((all, color) => all + color[c]!, 0));
  const scaled = (color: Color, factor: number): Color => color.map(value => value * factor);

  /** What a filter makes of random colours, beside what a reference makes of them. Compared is what can be seen. */
  function compare(makeFilter: () => BitmapFilter, reference: (from: Picture) => Picture, tolerance = 3): void {
    open(SIZE, SIZE);
    // A fixed seed gives the same picture in each run, so that a failure can be repeated.
    Random.seed(5);
    const channel = (): int => Random.range(0, 255);
    // 255 stands here twice, so about half the pixels are opaque, a quarter partly and a quarter
    // fully transparent.
    const alphas = [255, 255, 150, 0];
    const source = paint(SIZE, SIZE, () => {
      const alpha = alphas[Random.range(0, 3)]!;
      return ((alpha << 24) | (channel() << 16) | (channel() << 8) | channel()) >>> 0;
    });
    // Read back from the bitmap and not kept from painting, so that the reference starts from the
    // same stored values as the filter.
    const colors = colorsOf(source);
    const isOutside = (x: int, y: int): boolean => x < 0 || y < 0 || x >= SIZE || y >= SIZE;
    const expected = reference((x, y) => (isOutside(x, y) ? NOTHING : colors[y * SIZE + x]!));
    const target = new BitmapData(SIZE, SIZE, true, 0);
    // The filter is made here, after `open`, since making one may paint bitmaps of its own.
    target.applyFilter(source, source.rect, new Point(), makeFilter());
    // Pixels within the tolerance vanish from the list and the others become a line of text, so
    // that a failure names places and colours.
    const wrong = colorsOf(target).flatMap((color, i) => {
      const [x, y] = [i % SIZE, Math.floor(i / SIZE)];
      const [actual, right] = [multiplied(color), expected(x, y)];
      if (actual.every((value, c) => Math.abs(value - right[c]!) <= tolerance)) return [];
      return [`(${x}, ${y}): ${actual.map(Math.round).join()} in place of ${right.map(Math.round).join()}`];
    });
    expect(wrong.slice(0, 5)).toEqual([]);
  }

  test('a blur is the weighted average of what lies around', () => {
    // Of low quality: a tent that ends at three quarters of the radius.
    const weightsOf = (radius: number): (readonly [distance: int, weight: number])[] => {
      // For radius 3 the tent ends at 2.25, which gives the weights 1, 0.56 and 0.11 for the
      // distances 0, 1 and 2. For radius 4 it ends at 3, where the weight is 0 already, so two
      // pixels to each side are enough for both.
      const tent = [-2, -1, 0, 1, 2].map(d => [d, Math.max(1 - Math.abs(d) / (0.75 * radius), 0)] as const);
      const all = tent.reduce((total, [, weight]) => total + weight, 0);
      return tent.map(([d, weight]) => [d, weight / all]);
    };
    compare(
      () => new BlurFilter(3, 4),
      from => (x, y) => {
        // The weights of both directions are multiplied, which equals a pass along x followed by
        // one along y. Colours are multiplied by alpha first, else transparent pixels would tint
        // the average.
        const around = weightsOf(3).flatMap(([dx, a]) =>
          weightsOf(4).map(([dy, b]) => scaled(multiplied(from(x + dx, y + dy)), a * b)),
        );
        return sum(around);
      },
    );
  });

  test('a large blur is smooth, and its shadow falls where it should', () => {
    open(SIZE, SIZE);
    const size = 301;
    const source = new BitmapData(size, size, true, 0);
    // The square covers 120 to 180 in both directions, so its centre is pixel 150, which is also
    // the middle of the 301.
    source.fillRect(new Rectangle(120, 120, 61, 61), 0xff000000);
    const alphas = (filter: BitmapFilter): number[] => {
      const target = new BitmapData(size, size, true, 0);
      target.applyFilter(source, source.rect, new Point(), filter);
      return Array.from({ length: size }, (_, x) => target.getPixel32(x, 150) >>> 24);
    };
    const centerOf = (row: readonly number[]): number =>
      row.reduce((all, alpha, x) => all + alpha * x, 0) / row.reduce((all, alpha) => all + alpha, 0);
    // Both radii are beyond `MOST_RADIUS`, which is 64. In `blurSmaller` 140 becomes 70 and then
    // 35, while 70 becomes 35 at once, so this covers a picture that is made smaller twice in one
    // direction.
    const blurred = alphas(new BlurFilter(140, 70));
    expect(Math.abs(centerOf(blurred) - 150)).toBeLessThan(0.5);
    // How much alpha falls from one pixel to the next, to the right of the centre. A negative step
    // would be a bump and a large one a visible edge, as careless enlarging would leave them.
    const steps = blurred.slice(151).map((alpha, i) => blurred[150 + i]! - alpha);
    expect([Math.min(...steps) >= 0, Math.max(...steps) <= 3, blurred[150]! > 60]).toEqual([true, true, true]);
    // The odd distance tests the rounding: half of 31 is 15.5, which `blurSmaller` rounds to 16,
    // and its last pass makes up for the -0.5. The centre has to land on 150 + 31 = 181.
    const shadow = new DropShadowFilter(31, 0, 0, 1, 140, 70, 1, 1, false, false, true);
    expect(Math.abs(centerOf(alphas(shadow)) - 181)).toBeLessThan(0.5);
  });

  test('a colour matrix', () => {
    // Four rows of four factors and an offset. The 1.5 and the -20 drive green beyond both ends of
    // its range, and the last row lets alpha depend on green and gives transparent pixels an alpha
    // of 5.
    const matrix = [0.5, 0.2, 0, 0, 10, 0, 1.5, 0, 0, -20, 0.3, 0, 0.3, 0.4, 0, 0, 0.2, 0, 0.8, 5];
    compare(
      () => new ColorMatrixFilter(matrix),
      from => (x, y) => {
        const color = from(x, y);
        // `sum` gets lists of one number here, so just its first channel means anything. Red 100
        // and green 50 give 0.5 * 100 + 0.2 * 50 + 10 = 70 for row 0.
        const row = (i: int): number =>
          sum([0, 1, 2, 3].map(c => [matrix[5 * i + c]! * color[c]!]))[0]! + matrix[5 * i + 4]!;
        return multiplied(clamped([row(0), row(1), row(2), row(3)]));
      },
    );
  });

  test.each([
    [3, 3, true, true],
    [3, 3, false, true],
    [4, 1, false, false],
    [1, 5, true, false],
  ])('a convolution of %i × %i cells, preserving alpha: %s, repeating edges: %s', (columns, rows, keeps, repeats) => {
    // The weights repeat -0.5, 0.5 and 1.5. They are lopsided, so a matrix that was mirrored or
    // turned would be noticed.
    const matrix = Array.from({ length: columns * rows }, (_, i) => (i % 3) - 0.5);
    const filter = (): BitmapFilter =>
      new ConvolutionFilter(columns, rows, matrix, 2, 20, keeps, repeats, 0x4080c0, 0.5);
    // The colour 0x4080c0 at half alpha. Where alpha is preserved the sums use plain colours,
    // otherwise colours multiplied by alpha, hence half of 64, 128 and 192.
    const fill = keeps ? [64, 128, 192, 127.5] : [32, 64, 96, 127.5];
    const edge = (at: int): int => Math.min(Math.max(at, 0), SIZE - 1);
    compare(
      filter,
      from => (x, y) => {
        const pixel = (px: int, py: int): Color => {
          // A coordinate that clamping changes lies outside. Then the fill colour counts, unless
          // edges are repeated.
          if (!repeats && (px !== edge(px) || py !== edge(py))) return fill;
          const color = from(edge(px), edge(py));
          return keeps ? color : multiplied(color);
        };
        const cells = matrix.map((weight, i) => {
          const [column, row] = [i % columns, Math.floor(i / columns)];
          // The cell that lies on the pixel is the middle one, or the left one of two: 4 columns
          // cover x - 1 to x + 2, and 5 rows cover y - 2 to y + 2.
          return scaled(pixel(x + column - ((columns - 1) >> 1), y + row - ((rows - 1) >> 1)), weight);
        });
        const result = clamped(sum(cells).map(value => value / 2 + 20));
        if (keeps) return multiplied([...result.slice(0, 3), from(x, y)[3]!]);
        // A colour multiplied by alpha can't exceed that alpha, but the weights and the added 20
        // may push it there, so it is cut.
        return result.map(value => Math.min(value, result[3]!));
      },
      5,
    );
  });

  test('a convolution with more cells than a GPU takes leaves the picture as it is, and says so once', () => {
    open(SIZE, SIZE);
    const log = vi.spyOn(console, 'warn').mockImplementation(() => {});
    const filter = new ConvolutionFilter(255, 255, Array<number>(255 * 255).fill(1));
    const bitmap = new BitmapData(SIZE, SIZE, true, 0xff123456);
    // Applied twice, so that the single warning expected below shows that it isn't repeated.
    for (let i = 0; i < 2; i++) bitmap.applyFilter(bitmap, bitmap.rect, new Point(), filter);
    expect([bitmap.getPixel32(5, 5), log.mock.calls.length]).toEqual([0xff123456, 1]);
    // So does one without cells.
    bitmap.applyFilter(bitmap, bitmap.rect, new Point(), new ConvolutionFilter(3, 0));
    expect(bitmap.getPixel32(5, 5)).toBe(0xff123456);
    // The largest one that fits.
    const gl = drawing.ctx.context.__gl;
    // With 1024 vectors this gives a side of 31, as the root of 1008 is 31.7, and so 961 cells.
    const side = Math.floor(Math.sqrt(Math.min(gl.getParameter(gl.MAX_FRAGMENT_UNIFORM_VECTORS) as int, 1024) - 16));
    // The weights add up to 1 and edges are repeated, so a bitmap of one colour has to keep it,
    // apart from rounding.
    const sum = new ConvolutionFilter(side, side, Array<number>(side ** 2).fill(1 / side ** 2), 1, 0, true, true);
    bitmap.applyFilter(bitmap, bitmap.rect, new Point(), sum);
    expect(Math.abs(bitmap.getPixel(5, 5) - 0x123456)).toBeLessThanOrEqual(0x010101);
  });

  test.each<[mode: string, beyond: (from: Picture, x: int, y: int, atX: int, atY: int) => Color]>([
    ['clamp', (from, x, y, atX, atY) => from(Math.max(atX, 0), Math.max(atY, 0))],
    ['color', () => [0, 0, 255, 255]],
    ['ignore', (from, x, y) => from(x, y)],
    ['wrap', (from, x, y, atX, atY) => from((atX + SIZE) % SIZE, (atY + SIZE) % SIZE)],
    ['unheard of', (from, x, y, atX, atY) => from((atX + SIZE) % SIZE, (atY + SIZE) % SIZE)],
  ])('a displacement, "%s" beyond the picture', (mode, beyond) => {
    // Red and blue move every second pixel of the upper left part by 4 pixels.
    const filter = (): BitmapFilter => {
      // A channel value of 128 moves nothing, and 0 moves by -128 / 256 * 8 = -4. Red is 0 in odd
      // columns and blue in odd rows, so points are moved towards the left and the top, and leave
      // the picture just there.
      const map = paint(8, 8, (x, y) => (0xff000000 | (x & 1 ? 0 : 0x800000) | (y & 1 ? 0 : 0x80)) >>> 0);
      const { RED, BLUE } = BitmapDataChannel;
      return new DisplacementMapFilter(map, new Point(1, 2), RED, BLUE, 8, 8, mode, 0xff, 1);
    };
    const reference =
      (from: Picture): Picture =>
      (x, y) => {
        const isOnMap = x >= 1 && y >= 2 && x < 9 && y < 10;
        // The map starts at x = 1, so its odd columns are the even ones of the picture. At x = 2
        // the point read is -2, which is outside: "clamp" reads 0 there and "wrap" 14.
        const atX = isOnMap && (x - 1) & 1 ? x - 4 : x;
        const atY = isOnMap && (y - 2) & 1 ? y - 4 : y;
        return multiplied(atX < 0 || atY < 0 ? beyond(from, x, y, atX, atY) : from(atX, atY));
      };
    compare(filter, reference, 8);
  });

  test('an inner glow falls from all four sides of a picture that fills its box', () => {
    open(SIZE, SIZE);
    const source = new BitmapData(SIZE, SIZE, true, 0xffffffff);
    const glow = new GlowFilter(0, 1, 6, 6, 1, 2, true);
    const filtered = new BitmapData(SIZE, SIZE, true, 0);
    filtered.applyFilter(source, source.rect, new Point(), glow);
    // The same glow on the screen, where the picture takes another way than through `applyFilter`.
    box(stage, Object.assign(new Bitmap(source), { filters: [glow] }));
    const screen = drawTree(drawing, stage);
    const [middle, edge] = [SIZE / 2, SIZE - 1];
    for (const lightAt of [
      (x: int, y: int) => filtered.getPixel(x, y) & 255,
      (x: int, y: int) => screen[4 * (y * SIZE + x)]!,
    ]) {
      // Top, right, bottom and left, each in the middle of its side and on the outermost pixel.
      const sides = [lightAt(middle, 0), lightAt(edge, middle), lightAt(middle, edge), lightAt(0, middle)];
      expect(Math.max(...sides) - Math.min(...sides)).toBeLessThan(2);
      // The glow is black on white, so an edge is about half dark. A kernel of quality 2 ends at
      // 1.2 radii, here 7.2 pixels, while the nearest pixel outside is 8 away from the middle,
      // which therefore stays white.
      expect([sides[0]! > 100, sides[0]! < 180, lightAt(middle, middle)]).toEqual([true, true, 255]);
    }
  });

  test('an opaque bitmap stays opaque', () => {
    open(SIZE, SIZE);
    const bitmap = new BitmapData(SIZE, SIZE, false, 0xffffff);
    for (const filter of [new BlurFilter(), new DropShadowFilter(), new BevelFilter()]) {
      // Source and target are the same bitmap, and each filter works on what the one before has
      // left.
      bitmap.applyFilter(bitmap, bitmap.rect, new Point(), filter);
      expect(colorsOf(bitmap).filter(([, , , alpha]) => alpha !== 255)).toEqual([]);
    }
  });

  test('noise fills the channels that it is told to, evenly, and the same for the same seed', () => {
    open(64, 64);
    const fill = (...settings: Parameters<BitmapData['noise']>): Color[] => {
      // The bitmap starts with a colour of its own, so that a channel which the noise should have
      // cleared or filled would show it.
      const bitmap = new BitmapData(64, 64, true, 0xff123456);
      bitmap.noise(...settings);
      return colorsOf(bitmap);
    };
    const colors = fill(3, 100, 199);
    expect(fill(3, 100, 199)).toEqual(colors);
    expect(fill(4, 100, 199)).not.toEqual(colors);
    // Even noise from 100 to 199 has a mean of 149.5 and a variance of about 833. The product of
    // two neighbours' distances from the mean averages near 0 if they are independent; 50 is the
    // limit, for the pixel to the right (step 1) and the one below (step 64).
    for (const channel of [0, 1, 2]) {
      const values = colors.map(color => color[channel]!);
      expect([Math.min(...values), Math.max(...values)]).toEqual([100, 199]);
      const mean = (list: readonly number[]): number => list.reduce((all, value) => all + value, 0) / list.length;
      expect(Math.abs(mean(values) - 149.5)).toBeLessThan(2);
      // Neighbours know nothing of each other.
      for (const step of [1, 64])
        expect(
          Math.abs(mean(values.slice(step).map((value, i) => (value - 149.5) * (values[i]! - 149.5)))),
        ).toBeLessThan(50);
    }
    // Channels are bits: 2 is green alone, 7 is red, green and blue, and 8 is alpha. Colours that
    // aren't asked for become 0, and alpha 255.
    expect(fill(3, 0, 255, 2).every(([red, , blue, alpha]) => red === 0 && blue === 0 && alpha === 255)).toBe(true);
    expect(fill(3, 0, 255, 7, true).every(([red, green, blue]) => red === green && green === blue)).toBe(true);
    // From 50 to 200 there are 151 possible alphas, of which more than 100 have to occur.
    expect(new Set(fill(3, 50, 200, 8).map(([, , , alpha]) => alpha)).size).toBeGreaterThan(100);
  });

  test('clouds fill the channels that they are told to', () => {
    open(64, 64);
    const fill = (...settings: Parameters<BitmapData['perlinNoise']>): Color[] => {
      const bitmap = new BitmapData(64, 64, true, 0);
      bitmap.perlinNoise(...settings);
      return colorsOf(bitmap);
    };
    const colors = fill(16, 16, 3, 5, false, true);
    // The two flags, for stitching and fractal noise, are swapped here, and the clouds have to
    // stay the same.
    expect(fill(16, 16, 3, 5, true, false)).toEqual(colors);
    // They are soft: no pixel differs much from the next one.
    const steps = colors.slice(1).flatMap((color, i) => ((i + 1) % 64 ? [Math.abs(color[0]! - colors[i]![0]!)] : []));
    // Pairs that would join the end of one row to the start of the next were left out above, as
    // those pixels aren't neighbours.
    expect(Math.max(...steps)).toBeLessThan(64);
    expect(new Set(colors.map(([red]) => red)).size).toBeGreaterThan(80);
    // Moved by one cell of the first octave, which is two of the second.
    const moved = fill(16, 16, 2, 5, false, true, 7, false, [new Point(16, 0), new Point(16, 0)]);
    const plain = fill(16, 16, 2, 5, false, true);
    // The first row, moved by 16: its pixels 0 to 47 are those that stood at 16 to 63.
    expect(moved.slice(0, 48)).toEqual(plain.slice(16, 64));
    // No octaves at all give opaque black, not an empty bitmap.
    const black = fill(16, 16, 0, 5, false, true);
    expect(black.every(color => color.join() === '0,0,0,255')).toBe(true);
    expect(
      fill(16, 16, 2, 5, false, true, 2).every(([red, green, blue]) => red === 0 && green! > 0 && blue === 0),
    ).toBe(true);
  });

  test('a kernel reads its pictures and parameters', () => {
    const declarations =
      'parameter float amount; parameter float2 step; parameter int times; input image4 src; input image4 other; output pixel4 dst;';
    const body = `const float half_ = 0.5;
    void evaluatePixel() {
      pixel4 result = sampleLinear(src, outCoord() + step);
      for (int i = 0; i < 4; i++) if (i < times) result *= half_;
      dst = mix(result, sampleNearest(other, outCoord()), amount);
    }`;
    const filter = (): BitmapFilter => {
      const shader = shaderOf(kernelText({ declarations, body }));
      const { _params: parameters, _inputs: inputs } = shader.data!;
      // Values go to the parameters in the order of their declaration: amount, step, times. The
      // first input stays unset, as the filter's source takes its place; the second one is set
      // below.
      [[0.25], [1.5, -2], [1]].forEach((value, i) => (parameters[i]!.value = value));
      inputs[1]!.input = new BitmapData(40, 40, false, 0xff00ff00);
      return new ShaderFilter(shader);
    };
    compare(filter, from => (x, y) => {
      // Beyond the picture its edge goes on.
      const read = (dx: int): Color => multiplied(from(Math.min(x + dx, SIZE - 1), Math.max(y - 2, 0)));
      // A step of 1.5 lies halfway between the pixels at x + 1 and x + 2, so each counts half. One
      // round of the loop halves the result, and `mix` keeps three quarters: 0.5 * 0.5 * 0.75 =
      // 0.1875. The remaining quarter is the green of the other picture.
      return sum([scaled(read(1), 0.1875), scaled(read(2), 0.1875), scaled([0, 255, 0, 255], 0.25)]);
    });
  });

  test.each([
    ['for (int i = 0; i < 1; i--) dst += 0.1;', 0xffffffff],
    ['for (int i = 0; i < 9999; i++) for (int j = 0; j < 9999; j++) dst += 0.1;', 0xffffffff],
    [
      'if (dst.a > 0.0) for (int i = 0; i < 4; i++) dst.r = 1.0; else for (int i = 0; i < 2; i++) dst += 0.5;',
      0xffffffff,
    ],
    ['\n#undef for\n for (int i = 0; i < 1; i--) dst += 0.1;', 0],
    ['while (true) dst += 0.1;', 0],
    ['dst = vec4(f40(1.0));', 0],
    ['dst = vec4(f5(1.0));', 0xffffffff],
    ['dst = ', 0],
  ])('a kernel with "%s" ends', (statement, color) => {
    open(SIZE, SIZE);
    // Some of these kernels are meant to fail, so the reports that `beforeEach` has turned on are
    // turned off again.
    build.debug = false;
    // Opaque green is neither of the expected colours, so a kernel that left the bitmap untouched
    // would be noticed.
    const source = new BitmapData(SIZE, SIZE, true, 0xff00ff00);
    // Each function calls the one before it twice, so the work doubles with each: `f5(1.0)` is 32
    // and shows as white, while `f40` would come to 2 to the power of 40 calls.
    const doubled = (i: int): string => `float f${i}(float x) { return ${i ? `f${i - 1}(x) + f${i - 1}(x)` : 'x'}; }`;
    // The long chain is declared just for the statement that calls `f40`; the others get `f0` to
    // `f5`.
    const functions = Array.from({ length: statement.includes('f40') ? 41 : 6 }, (_, i) => doubled(i));
    const body = `${functions.join('\n')} void evaluatePixel() { dst = vec4(0.0); ${statement} }`;
    source.applyFilter(source, source.rect, new Point(), new ShaderFilter(shaderOf(kernelText({ body }))));
    expect(source.getPixel32(5, 5)).toBe(color);
  });

  test('a kernel can blend', () => {
    open(SIZE, SIZE);
    const body = 'void evaluatePixel() { dst_ = sampleNearest(src, outCoord()) + sampleNearest(dst, outCoord()); }';
    const shader = shaderOf(kernelText({ declarations: 'input image4 a; input image4 b; output pixel4 dst_;', body }));
    const program = shader.__blendProgram(drawing.ctx)!;
    const gl = drawing.ctx.context.__gl;
    program.apply();
    // Applying the program raises no error, and asking again gives the same program instead of
    // building another.
    expect([gl.getError(), shader.__blendProgram(drawing.ctx) === program]).toEqual([gl.NO_ERROR, true]);
  });
});
