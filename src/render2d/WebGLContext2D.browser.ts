/*
 * Draws through the 2D context on WebGL 1 and 2, each with batches off and on, and checks what
 * arrives. Whole scenes are compared with stored pictures; the other tests read single pixels or
 * the context's own state. `open` makes a drawing and keeps it in `drawing`, where `at` finds its
 * canvas, so a test must call `open` before `at`.
 */
import { describe, expect, test } from 'vitest';
import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import { Rectangle } from '../core/geom/Rectangle';
import { expectPicture, pixelsOf } from '../testing/picture';
import { BitmapData } from './bitmap/BitmapData';
import { BlendMode } from './blendModes';
import { openDrawing, paint, type TestContext } from './testing';

const picture = (name: string): string => `src/render2d/pictures/${name}`;

/** An arrow on a chequered ground: shows turns, mirrors and smoothing. */
const arrow = (): BitmapData =>
  paint(16, 16, (x, y) => {
    // The head widens downward: row 3 holds only columns 7 and 8, row 8 holds 3 to 12. From row 9
    // on the shaft takes columns 6 to 9.
    if (x > 2 && x < 13 && y > 2 && Math.abs(x - 7.5) < y - 2 && (y < 9 || Math.abs(x - 7.5) < 2)) return 0xffcc2200;
    // Cells of 4 × 4 pixels. Every second one is half transparent, so blending with the ground
    // shows as well.
    return ((x >> 2) + (y >> 2)) & 1 ? 0xff3366cc : 0x803366cc;
  });

/** What each scene draws must look the same on both versions, and whether images are batched or drawn singly. */
const scenes: Record<string, { needBackBuffer?: boolean; scene: (ctx: TestContext['ctx']) => void }> = {
  images: {
    scene(ctx) {
      const image = arrow();
      const draw = (smoothing: boolean, region: Rectangle | null = null): void =>
        ctx.drawImage(image, false, smoothing, false, region);
      ctx.setTransform(1, 0, 0, 1, 4, 4);
      draw(false);
      ctx.setTransform(2, 0, 0, 2, 24, 4);
      draw(false);
      ctx.setTransform(2, 0, 0, 2, 60, 4);
      draw(true);
      // An eighth of a turn at about twice the size. The image reaches 22.4 pixels to the left of
      // its origin, hence the large x.
      ctx.setTransform(1.4, 1.4, -1.4, 1.4, 120, 2);
      draw(true);
      // Mirrored, the image extends to the left of x = 20 and covers 4 to 20.
      ctx.setTransform(-1, 0, 0, 1, 20, 44);
      draw(false);
      ctx.setTransform(2, 0, 0, 2, 24, 44);
      // The matrix places the region, not the whole image: its 8 × 8 pixels cover 24 to 40 across.
      draw(false, new Rectangle(4, 4, 8, 8));
      ctx.setTransform(1, 0, 0, 1, 60, 44);
      // Only alpha is scaled here, while the next transform has offsets too; single images take a
      // different program for each.
      ctx.colorTransform(new ColorTransform(1, 1, 1, 0.5));
      draw(false);
      ctx.colorTransform(new ColorTransform(0.2, 1, 1, 1, 60, 60, 0, 0));
      ctx.translate(20, 0);
      draw(false);
      // The image covers 100 to 124 across and 44 to 68 down, so this clip cuts it on the left, at
      // the top and at the bottom.
      ctx
        .setColorTransform(new ColorTransform())
        .clipRectSeparate(104, 48, 20, 8)
        .setTransform(1.5, 0, 0, 1.5, 100, 44);
      draw(true);
    },
  },
  patterns: {
    scene(ctx) {
      const image = arrow();
      // The first matrix places one copy of the image as a unit square, the second the area to
      // fill: 16 into 40 gives two and a half copies each way.
      ctx.drawRepeat(image, false, false, new Matrix(16, 0, 0, 16, 4, 4), new Matrix(40, 0, 0, 40, 4, 4));
      ctx.drawRepeat(image, false, true, new Matrix(12, 6, -6, 12, 50, 0), new Matrix(40, 0, 0, 40, 50, 4));
      // The image lies in the middle of its area, so its edge pixels must go on for 12 pixels on
      // each side.
      ctx.drawClamp(image, false, false, new Matrix(16, 0, 0, 16, 108, 16), new Matrix(40, 0, 0, 40, 96, 4));
      ctx.setTransform(1, 0.2, 0, 0.5, 0, 40);
      ctx.drawClamp(image, false, true, new Matrix(16, 0, 0, 16, 20, 8), new Matrix(60, 0, 0, 40, 4, 4));
    },
  },
  shapes: {
    scene(ctx) {
      ctx.drawRect(4, 4, 30, 20, 0xff0000);
      ctx.drawFrame(40, 4, 30, 20, 0x008800, 2, 4);
      ctx.drawCircle(90, 16, 14, 0x0000ff);
      ctx.drawCircle(120, 16, 6, 0x00ffff);
      ctx.drawLine(10, 40, 50, 70, 8, 0x880088, true, false);
      ctx.drawLine(70, 70, 70, 36, 4, 0x884400);
      ctx.drawLine(130, 40, 90, 40, 0.1, 0);
      ctx.colorTransform(new ColorTransform(1, 1, 1, 0.4));
      ctx.drawLine(90, 70, 130, 50, 10, 0xff0000, true, true);
    },
  },
  'blend modes': {
    needBackBuffer: true,
    scene(ctx) {
      const below = paint(12, 12, (x, y) => ((x * 21) << 16) | ((y * 21) << 8) | 0xff000040);
      // Alpha falls from 11 * 23 = 253 in the top row to 0 in the last, so each mode is seen at
      // many strengths.
      const above = paint(12, 12, (x, y) => (((11 - y) * 23) << 24) | 0x60c0a0);
      for (let mode = 0; mode <= 21; mode++) {
        // Eight modes to a row: mode 13 stands in column 5 of row 1, at x = 4 + 85 = 89 and y = 6
        // + 24 = 30.
        ctx.save().setTransform(1, 0, 0, 1, 4 + 17 * (mode % 8), 6 + 24 * (mode >> 3));
        ctx.drawImage(below, false, false);
        // Set only now, so that `below` is not drawn in the mode under test. The shift leaves part
        // of each image outside the other.
        ctx.blendMode(mode).translate(2, 3);
        // Odd modes also go through a colour transform with a multiplier and an offset.
        if (mode & 1) ctx.colorTransform(new ColorTransform(1, 0.8, 1, 1, 20));
        ctx.drawImage(above, false, false);
        ctx.restore();
      }
    },
  },
};

// Level 0 turns off the atlas and the batches; level 2 gives the atlas half the side of the
// largest texture.
describe.each([
  [2, 0],
  [2, 2],
  [1, 0],
  [1, 2],
] as const)('WebGL %i, batch level %i', (version, batchLevel) => {
  let drawing: TestContext;

  const open = (width: int, height: int): TestContext =>
    (drawing = openDrawing(version, width, height, { batchLevel }));
  // Red, green, blue and alpha of one canvas pixel. In a canvas 8 wide, (1, 1) is pixel 9, bytes
  // 36 to 39.
  const at = (x: int, y: int): number[] => {
    const { width, data } = pixelsOf(drawing.canvas);
    return [...data.subarray(4 * (y * width + x), 4 * (y * width + x) + 4)];
  };

  test('an unsmoothed image in its own size shows each column once, however it lies between the pixels', () => {
    const side = 17;
    const { canvas, ctx, draw } = open(1280, 200);
    const stripes = paint(512, 1, x => (x & 1 ? 0xffffffff : 0xff000000));
    // Sixty pieces a row, and each of the hundred rows lies another hundredth of a pixel further
    // right. Place 125 is the sixth of row 2: x = 100.02, y = 4, its part starting at 875 % 495 =
    // 380. The remainder by 495 keeps all 17 columns inside the 512 stripes.
    const places = Array.from({ length: 60 * 100 }, (_, i) => ({
      part: new Rectangle((7 * i) % 495, 0, side, 1),
      x: 20 * (i % 60) + Math.floor(i / 60) / 100,
      y: 2 * Math.floor(i / 60),
    }));
    draw(() => {
      for (const { part, x, y } of places)
        ctx.setTransform(1, 0, 0, 1, x, y).drawImage(stripes, false, false, false, part);
    });
    const { width, data } = pixelsOf(canvas);
    // Stripes alternate between black and white, so neighbours differ by exactly 255. A column
    // shown twice or left out makes two equal neighbours, and a mixed one gives a smaller step.
    const torn = places.filter(({ x, y }) => {
      const at = y * width + Math.round(x);
      // The outer ones may cover their pixels in part.
      for (let i = 2; i < side - 1; i++)
        if (Math.abs(data[4 * (at + i)]! - data[4 * (at + i - 1)]!) !== 255) return true;
      return false;
    });
    // Comparing the fractions, not a count, lets a failure tell at which offsets the image tears.
    expect(torn.map(({ x }) => x % 1)).toEqual([]);
  });

  test.each(Object.keys(scenes))('%s', async name => {
    const { canvas, ctx, draw } = open(144, 80);
    const { needBackBuffer, scene } = scenes[name]!;
    // Without a target bitmap `__needsDestination` is false and no program blends the image, which
    // is why the blend scene asks for a back buffer.
    draw(() => scene(ctx), { needBackBuffer });
    // The picture is named after the scene alone, so all four set-ups are held to the same one.
    await expectPicture(canvas, picture(name), { mayDiffer: 20 });
  });

  test('save and restore nest, and a drawing into a bitmap leaves no trace', () => {
    const { ctx } = open(16, 16);
    const target = new BitmapData(8, 8, true, 0);
    // Takes copies, because the context changes such objects in place, as `__settleClip` does with
    // the clip. Kept references would follow later changes and the comparisons would prove
    // nothing.
    const state = (): unknown => [
      ctx.__matrix.clone(),
      new ColorTransform().__copyFrom(ctx.__colorTransform),
      ctx.__clipRect.clone(),
      ctx.__blendMode,
      ctx.__renderToBitmapData,
    ];
    ctx.setTransform(1, 2, 3, 4, 5, 6).blendMode(8).clipRectSeparate(1, 2, 3, 4);
    const outer = state();
    ctx.save().scale(2, 2).colorTransform(new ColorTransform(0.5)).setRenderToBitmapData(target);
    const inner = state();
    ctx.saveAndReset();
    // The reset state: an empty rectangle means no clip, and a null target means the screen.
    expect(state()).toEqual([new Matrix(), new ColorTransform(), new Rectangle(), 1, null]);
    ctx.restore();
    expect(state()).toEqual(inner);
    ctx.restore();
    expect(state()).toEqual(outer);
  });

  test('a clip that the first image fills exactly still cuts those after it', () => {
    const { ctx, draw } = open(32, 32);
    const red = new BitmapData(8, 8, true, 0xffff0000);
    const green = new BitmapData(16, 16, true, 0xff00ff00);
    draw(() => {
      ctx.clipRectSeparate(4, 4, 8, 8).setTransform(1, 0, 0, 1, 4, 4);
      ctx.drawImage(red, false, false);
      // Red fills the clip exactly, so `__settleClip` has moved the clip to `__fittedClip` and
      // left this one empty.
      expect(ctx.__clipRect.isEmpty()).toBe(true);
      // Green would reach to 20, past the clip's edge at 12, which must bring the clip back. Pixel
      // 11 is then the last one painted.
      ctx.drawImage(green, false, false);
    });
    expect([at(11, 11), at(12, 12)]).toEqual([
      [0, 255, 0, 255],
      [255, 255, 255, 255],
    ]);
  });

  test('a clip holds again after the target has changed', () => {
    const { ctx, draw } = open(16, 16);
    const red = new BitmapData(16, 16, true, 0xffff0000);
    draw(() => {
      ctx.clipRectSeparate(0, 0, 8, 16);
      ctx.drawImage(red, false, false);
      // Draws into another target in between. That ends the scissor, so it must be set anew for
      // the second image although the clip itself is the same.
      new BitmapData(4, 4, true, 0).__drawWithQuality(red);
      ctx.drawImage(red, false, false);
    });
    expect([at(7, 0), at(8, 0)]).toEqual([
      [255, 0, 0, 255],
      [255, 255, 255, 255],
    ]);
  });

  test('a smoothed image keeps its colour up to its edges', () => {
    const { ctx, draw } = open(32, 32);
    // Its texture is larger than it is.
    const blue = paint(5, 5, () => 0xff0000ff);
    for (const needBackBuffer of [false, true]) {
      draw(
        () => {
          ctx.setTransform(4, 0, 0, 4, 2, 2).blendMode(needBackBuffer ? BlendMode.DARKEN : BlendMode.NORMAL_1);
          ctx.drawImage(blue, false, true);
        },
        { needBackBuffer },
      );
      // Five pixels at four times their size cover 2 to 22, so 21 is the last column painted.
      // Smoothing that read past the image would mix another colour into the edges.
      expect([at(2, 2), at(21, 21), at(22, 21)]).toEqual([
        [0, 0, 255, 255],
        [0, 0, 255, 255],
        [255, 255, 255, 255],
      ]);
    }
  });

  test('bitmaps for other samplers may get their textures in the middle of a draw', () => {
    const { ctx, draw } = open(8, 8);
    const red = new BitmapData(8, 8, true, 0xffff0000);
    const filled = new BitmapData(8, 8, true, 0xff00ff00);
    // A single draw asks for this second texture after target, program and clip are set. Making it
    // must not disturb them, or red would not arrive.
    draw(() => ctx.setSampler1BitmapData(filled).drawImage(red, false, false));
    expect(at(1, 1)).toEqual([255, 0, 0, 255]);
  });

  test('rectangles are filled and cleared without blending, and leave the clip alone', () => {
    const { ctx } = open(8, 8);
    const target = new BitmapData(8, 8, true, 0xff0000ff);
    ctx.saveAndReset().setRenderToBitmapData(target);
    ctx.fillRect(new Rectangle(0, 0, 4, 4), 0x80ff0000).clearRectSeparate(4, 4, 4, 4);
    // An empty rectangle is no rectangle, not all of them.
    ctx.clearRectSeparate(2, 2, 0, 4);
    expect(ctx.__clipRect.isEmpty()).toBe(true);
    ctx.restore();
    target.__drawingToTextureStart();
    target.__drawingToTextureStop();
    // One pixel filled, one cleared, one untouched. Blending would have mixed the red with the
    // blue, and an empty rectangle taken for the whole target would have wiped (7, 0).
    expect([target.getPixel32(0, 0), target.getPixel32(7, 7), target.getPixel32(7, 0)]).toEqual([
      0x80ff0000, 0, 0xff0000ff,
    ]);
  });

  test('an object with the shader blend mode is drawn', () => {
    const { ctx, draw } = open(8, 8);
    const red = new BitmapData(8, 8, true, 0xffff0000);
    draw(() => ctx.blendMode(BlendMode.SHADER).drawImage(red, false, false), { needBackBuffer: true });
    expect(at(1, 1)).toEqual([255, 0, 0, 255]);
  });

  test('opaque bitmaps keep their alpha under the modes that change it', () => {
    open(8, 8);
    const half = new BitmapData(8, 8, true, 0x80000000);
    for (const transparent of [true, false]) {
      const target = new BitmapData(8, 8, transparent, 0xffffffff);
      target.__drawWithQuality(half, null, null, BlendMode.ALPHA);
      // The source's alpha of 128 scales white down to 128. Alpha falls with it only in the
      // transparent target; for an opaque one `__gpuBlendMode` takes ALPHA_RGB instead, which
      // keeps 255.
      expect(target.__getPixels().slice(0, 4)).toEqual(new Uint8Array([128, 128, 128, transparent ? 128 : 255]));
    }
  });

  test('the screen is dirty after a change of size, until a frame is shown', () => {
    const { ctx, draw } = open(8, 8);
    const buffer = ctx.__backBufferBitmapData;
    // A frame in which nothing is drawn is enough to end the dirty state.
    draw(() => {});
    expect(ctx.dirty()).toBe(false);
    ctx.configureBackBuffer(8, 8);
    // Asking for the size it already has must neither make the screen dirty nor change its buffer.
    expect([ctx.dirty(), ctx.__backBufferBitmapData]).toEqual([false, buffer]);
    ctx.configureBackBuffer(16, 8);
    expect([ctx.dirty(), ctx.contextScope.width]).toEqual([true, 16]);
  });
});
