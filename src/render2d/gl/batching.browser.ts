/*
 * Draws small scenes with both WebGL versions and checks what reaches the canvas and how many
 * batches and single draws it took. Each test first calls `open`, which sets the shared `drawing`
 * that `cost` and `pixel` read. Images enter the atlas as they are drawn or by `addImageToAtlas`,
 * so the tests also follow its entries through change, disposal and reuse. The debugging flags
 * outlive a test and are reset after each one.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { ColorTransform } from '../../core/geom/ColorTransform';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { Random } from '../../core/utils/Random';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { Keyboard } from '../../events/ui/Keyboard';
import { pixelsOf } from '../../testing/picture';
import { BitmapData } from '../bitmap/BitmapData';
import { SystemBitmapData } from '../bitmap/SystemBitmapData';
import { BlendMode } from '../blendModes';
import { debugFlags, renderAtlas, renderBatch, renderDraw } from '../debugFlags';
import { openDrawing, paint, type TestContext } from '../testing';
import { WGLRender2D } from './WGLRender2D';

describe.each([2, 1] as const)('WebGL %i', version => {
  let drawing: TestContext;
  const open = (width = 64, height = 64, batchLevel = 2): TestContext =>
    (drawing = openDrawing(version, width, height, { batchLevel }));
  afterEach(() => {
    debugFlags.renderAtlasScale = 0;
    // The flags belong to the module, not to a drawing. One left on by a failed test would hide
    // images in the tests after it.
    debugFlags.renderDebug = debugFlags.renderAtlas = debugFlags.renderDraw = debugFlags.renderBatch = false;
  });

  const image = (color: uint = 0xff336699): BitmapData => new BitmapData(8, 8, true, color);
  /** [batches, images drawn by themselves] of a frame, once everything it draws has been in a frame before. */
  const cost = (scene: () => void, needBackBuffer = false): [int, int] => {
    drawing.draw(scene, { needBackBuffer });
    drawing.draw(scene, { needBackBuffer });
    // The counters stand for the last frame alone: a scene of one batch gives 1 here, although it
    // was drawn twice.
    const { __drawBatchCount, __drawSingleCount } = drawing.ctx.__render2D;
    // The frame itself comes from the back buffer.
    return [__drawBatchCount, __drawSingleCount];
  };
  // Reads the whole canvas again on each call unless the caller hands over pixels it has already
  // read, as the loops below do. Alpha is dropped, so the result compares with 0xRRGGBB.
  const pixel = (x: int, y: int, { width, data } = pixelsOf(drawing.canvas)): uint => {
    const [red, green, blue] = data.subarray(4 * (y * width + x));
    return (red! << 16) | (green! << 8) | blue!;
  };

  test('images that take the places of others in the batch look like themselves', () => {
    const { ctx } = open(64, 8);
    // Two halves in different colours.
    const colors = [
      [0x336699, 0xffcc00],
      [0xcc0066, 0x00ff99],
    ];
    // Columns 0 to 7 get the first colour and 8 to 15 the second. The `|` gives a negative number
    // once the top bit is set, and `>>> 0` makes it a uint again.
    const sources = colors.map(halves => paint(16, 8, x => (0xff000000 | halves[x >> 3]!) >>> 0));
    const withoutRed = new ColorTransform(0);
    const rightHalf = new Rectangle(8, 0, 8, 8);
    Random.seed(5);
    // The random number of covered images drawn first moves the eight visible ones to other places
    // in the batch from frame to frame. State left in a place by an earlier image would then show
    // as a wrong colour. The fixed seed makes a failure repeatable.
    for (let frames = 0; frames < 100; frames++) {
      const expected: uint[] = [];
      drawing.draw(() => {
        // What follows covers them.
        for (let i = Random.value(70); i > 0; i--) ctx.drawImage(sources[0]!, false, false);
        for (let i = 0; i < 8; i++) {
          const [source, look] = [Random.value(2), Random.value(6)];
          const isRight = look === 1;
          // The whole source is 16 pixels wide and is halved to fit its tile of 8. The right half
          // alone is 8 wide already and keeps its size.
          ctx.save().setTransform(isRight ? 1 : 0.5, 0, 0, 1, 8 * i, 0);
          if (look === 2) ctx.colorTransform(withoutRed);
          // Cuts nothing, but begins another batch.
          if (look === 3) ctx.clipRectSeparate(0, 0, 64, 8);
          ctx.drawImage(sources[source]!, false, look === 4, false, isRight ? rightHalf : null);
          ctx.restore();
          expected.push(colors[source]![+isRight]! & (look === 2 ? 0xffff : 0xffffff));
        }
      });
      const seen = pixelsOf(drawing.canvas);
      // The second column of each tile tells the halves apart: at half scale its centre, 1.5,
      // falls on 3 in the source, which is in the left half. With `rightHalf` the same column
      // shows the second colour.
      expect(expected.map((_, i) => pixel(8 * i + 1, 4, seen))).toEqual(expected);
    }
  });

  test('what ends a batch, and what does not', () => {
    const { ctx } = open();
    const [one, two] = [image(), image(0xffff0000)];
    const draw = (bitmap: BitmapData, smoothing = false): void => ctx.drawImage(bitmap, false, smoothing);
    // The change applies to the second image alone, and `restore` takes it back, so that neither
    // the second frame nor the next case starts with it.
    const both = (change: () => void): (() => void) => {
      return () => {
        ctx.save();
        draw(one);
        change();
        draw(two);
        ctx.restore();
      };
    };
    const scratch = new BitmapData(16, 16, true, 0);
    // The cases differ in nothing but what happens between two images of 8 by 8, so a second batch
    // is owed to that change. MULTIPLY is tried twice, since its cost depends on whether the frame
    // has a back buffer: without one it costs the same as any other change of blend mode here.
    const costs = {
      'another place': cost(both(() => ctx.translate(9, 9))),
      'another colour': cost(both(() => ctx.colorTransform(new ColorTransform(1, 0, 1, 0.5, 9)))),
      'another region': cost(both(() => ctx.drawImage(two, false, false, false, new Rectangle(2, 2, -1, 4)))),
      'its own clip': cost(both(() => ctx.clipRectSeparate(0, 0, 8, 8))),
      'another clip': cost(both(() => ctx.clipRectSeparate(0, 0, 4, 8))),
      'another blend mode': cost(both(() => ctx.blendMode(BlendMode.ADD))),
      'another target': cost(both(() => ctx.setRenderToBitmapData(scratch))),
      'smoothing as well': cost(() => [false, true].forEach(smoothing => draw(one, smoothing))),
      'a shader, on the screen': cost(both(() => ctx.blendMode(BlendMode.MULTIPLY))),
      'a shader': cost(
        both(() => ctx.blendMode(BlendMode.MULTIPLY)),
        true,
      ),
    };
    // The clip of 8 by 8 matches the image's bounds and leaves the batch whole. The one 4 wide
    // cuts the image and ends the batch.
    expect(costs).toEqual({
      'another place': [1, 0],
      'another colour': [1, 0],
      'another region': [1, 0],
      'its own clip': [1, 0],
      'another clip': [2, 0],
      'another blend mode': [2, 0],
      'another target': [2, 0],
      // One batch can sample both ways where samplers do the filtering.
      'smoothing as well': [version === 2 ? 1 : 2, 0],
      'a shader, on the screen': [2, 0],
      // The image, the copy of what lies below it, and the frame on its way to the screen.
      'a shader': [1, 3],
    });
  });

  test('a rasterised drawing at rest goes with those that move, and is as sharp as by itself', () => {
    const { ctx } = open(64, 8);
    Random.seed(3);
    // The outermost pixels stay transparent, as at the edge of a rasterised shape, and just the
    // inner 6 by 6 are compared. In the last tile these end at column 55, right before the company
    // drawn at 56.
    const isInside = (i: int): boolean => i > 0 && i < 7;
    // Neighbouring pixels have unrelated colours, so a shift by one pixel or any blending between
    // texels fails the exact comparison.
    const pixels = paint(8, 8, (x, y) => (isInside(x) && isInside(y) ? (0xff000000 | Random.value(1 << 24)) >>> 0 : 0));
    const bitmap = new SystemBitmapData(SystemBitmapData.VECTOR, 8, 8, true, 0);
    bitmap.copyPixels(pixels, pixels.rect, new Point());
    const steps = [0, 0.2, 0.45, 0.5, 0.505, 0.7, 0.996];
    const scene = (hasCompany: boolean): void =>
      steps.forEach((step, i) => {
        ctx.setTransform(1, 0, 0, 1, 8 * i + step, 0);
        ctx.drawImage(bitmap, false, false);
        if (hasCompany) ctx.setTransform(1, 0, 0, 1, 56, 0).drawImage(bitmap, false, true);
      });
    // One batch is expected of WebGL 1 too, although there the plain images of the test above need
    // two when one is smoothed and the other is not.
    expect(cost(() => scene(true))).toEqual([1, 0]);
    const seen = pixelsOf(drawing.canvas);
    steps.forEach((step, i) => {
      // Up to a step of 0.505 the drawing stays on the pixel it began on, and beyond that it goes
      // to the next: 0.505 gives ceil(0) = 0, and 0.7 gives ceil(0.195) = 1.
      const left = 8 * i + Math.ceil(step - 0.505);
      for (let x = 1; x < 7; x++)
        for (let y = 1; y < 7; y++) expect(pixel(left + x, y, seen), `${step}: ${x}, ${y}`).toBe(pixels.getPixel(x, y));
    });
  });

  test('what the atlas does not take is drawn by itself', () => {
    const { ctx } = open(64, 64, 1);
    // An entry has three pixels of border on each side, so an image takes 6 more than its own
    // width. With a limit of 384, a width of 378 just fits and 379 does not.
    const limit = ctx.maxTextureWidth > 4096 ? 384 : 192;
    const buffer = SystemBitmapData.__popBuffer(8, 8, true);
    const changing = image();
    // `before` runs inside the scene and so in both frames, which means that an image it changes
    // is never at rest when the draws are counted.
    const alone = (bitmap: BitmapData, before = (): void => {}): int =>
      cost(() => {
        before();
        ctx.drawImage(bitmap, false, false);
      })[1];
    // The last case counts two single draws: the buffer into `changing`, then `changing` itself.
    expect([
      alone(image()),
      alone(new BitmapData(limit - 6, 4, true, 0)),
      alone(new BitmapData(limit - 5, 4, true, 0)),
      alone(buffer),
      alone(changing, () => changing.__drawWithQuality(buffer)),
    ]).toEqual([0, 0, 1, 1, 2]);
  });

  test('the atlas holds a changed image anew, and gives up its place with it', () => {
    const { ctx, draw } = open();
    const bitmap = image(0xff0000ff);
    const show = (): void => draw(() => ctx.drawImage(bitmap, false, false));
    show();
    bitmap.fillRect(bitmap.rect, 0xffff0000);
    show();
    expect(pixel(0, 0)).toBe(0xff0000);
    bitmap.setPixel(0, 0, 0x00ff00);
    show();
    expect([pixel(0, 0), pixel(1, 1)]).toEqual([0x00ff00, 0xff0000]);
    // Fetched before `dispose`, so that the check below looks at the entry itself and not at what
    // the bitmap still refers to.
    const entry = bitmap._atlasEntry!;
    bitmap.dispose();
    expect(entry._userData).toBeNull();
  });

  test('an image whose entry in the atlas was that of another shows itself, also where quads were left out meanwhile', () => {
    const { ctx, draw } = open();
    const [first, former] = [image(), image(0xffff0000)];
    for (const bitmap of [first, former]) ctx.addImageToAtlas(bitmap, false);
    draw(() => {
      ctx.drawImage(first, false, false);
      ctx.drawImage(former, false, false);
    });
    const entry = former._atlasEntry;
    former.dispose();
    const latter = paint(16, 16, () => 0xff00ff00);
    ctx.addImageToAtlas(latter, false);
    // The test rests on this: the new image, of another size, must get the very entry the disposed
    // one had. With an entry of its own, the last frame would prove nothing about stale quads.
    expect(latter._atlasEntry).toBe(entry);
    // The second batch begins further on.
    draw(() => {
      ctx.drawImage(first, false, false);
      ctx.save().blendMode(BlendMode.ADD).drawImage(latter, false, false);
      ctx.restore();
    });
    draw(() => {
      ctx.drawImage(first, false, false);
      ctx.drawImage(latter, false, false);
    });
    expect(pixel(4, 4)).toBe(0x00ff00);
  });

  test('a bitmap that is filled anew has no use for what was drawn before', () => {
    const { ctx, draw } = open();
    const [target, green, blue] = [image(0), image(0xff00ff00), image(0xff0000ff)];
    const show = (): void =>
      draw(() => {
        target.draw(green);
        target.fillRect(target.rect, 0xffff0000);
        ctx.drawImage(blue, false, false);
      });
    show();
    show();
    // This comes after the frame has ended and covers the blue image. Red shows that the fill won
    // over the green image drawn into the target before it.
    ctx.drawImage(target, false, false);
    expect(pixel(0, 0)).toBe(0xff0000);
  });

  test('a copy into the atlas is exact, and its border repeats the edges', () => {
    const { ctx } = open();
    // The low alphas are deliberate: with an alpha of 1 or 64, dividing by alpha and multiplying
    // again on the way could change the stored bytes.
    const colors = [0x80ff0000, 0x01ffffff, 0xff00ff00, 0x400000ff];
    const bitmap = paint(2, 2, (x, y) => colors[2 * y + x]!);
    expect(ctx.addImageToAtlas(bitmap, false)).toBe(true);
    const atlas = ctx.__render2D.__atlases[0]!._sysBitmapData!;
    const { _posX: left, _posY: top } = bitmap._atlasEntry!;
    const copy = atlas.__slice(new Rectangle(left, top, 8, 8)).__getPixels();
    const stored = bitmap.__getPixels();
    for (let y = 0; y < 8; y++)
      for (let x = 0; x < 8; x++) {
        // The entry of 8 by 8 holds three pixels of border, the two of the image and three of
        // border again, so columns 0 to 3 repeat the left pixel and 4 to 7 the right one. For x =
        // 5 and y = 2, byte 84 of the copy must equal byte 4 of the image.
        const from = 4 * (2 * (y < 4 ? 0 : 1) + (x < 4 ? 0 : 1));
        const to = 4 * (8 * y + x);
        expect(copy.slice(to, to + 4), `${x}, ${y}`).toEqual(stored.slice(from, from + 4));
      }
  });

  test('batches end at what 16-bit indices reach', () => {
    const { ctx } = open();
    const dot = paint(1, 1, () => 0xff000000);
    const scene = (): void => {
      // Four corners for each of 16384 quads need indices up to 65535, a value WebGL 2 keeps for
      // restarting a primitive. The last 1024 squares, 32 by 32 of two pixels each, cover the
      // canvas exactly, so a quad lost where the batches meet would leave a gap.
      for (let i = 0; i < 16384; i++) {
        // The last ones are in sight.
        ctx.setTransform(2, 0, 0, 2, 2 * (i % 32), 2 * (511 - (i >> 5)));
        ctx.drawImage(dot, false, false);
      }
    };
    expect(cost(scene)).toEqual([2, 0]);
    expect(pixelsOf(drawing.canvas).data.filter((value, i) => i % 4 < 3 && value !== 0)).toHaveLength(0);
  });

  test('draws in the middle of a draw leave batching as it was', () => {
    const { ctx, canvas } = open();
    ctx.addImageToAtlas(image(), false);
    // Outside a frame every image is drawn at once.
    ctx.saveAndReset().fill(0xffffffff);
    ctx.drawImage(image(0xffff0000), false, false);
    ctx.restore();
    expect([...pixelsOf(canvas).data.subarray(0, 4)]).toEqual([255, 0, 0, 255]);
  });

  test('the debugging views show a frame step by step', () => {
    const { ctx, draw } = open();
    const images = [0xffff0000, 0xff00ff00, 0xff0000ff, 0xffffff00].map(image);
    // The result tells whether a view made use of the key: the arrows left and right step through
    // the frame, and up does nothing.
    const press = (keyCode: uint): boolean =>
      WGLRender2D.__onDebugKeyEvent(new KeyboardEvent(KeyboardEvent.KEY_DOWN, true, false, 0, keyCode));
    /** Which images are to be seen. The last two make a batch of their own. */
    const shown = (): string => {
      const scene = (): void =>
        images.forEach((bitmap, i) => {
          ctx.setTransform(1, 0, 0, 1, 8 * i, 0).blendMode(i < 2 ? BlendMode.NORMAL_1 : BlendMode.ADD);
          ctx.drawImage(bitmap, false, false);
        });
      draw(scene, { background: 0xff000000 });
      return images.map((_, i) => (pixel(8 * i + 4, 4) ? 'x' : '-')).join('');
    };
    expect(shown()).toBe('xxxx');
    // The order within these arrays matters: elements are evaluated from left to right, so each
    // `shown` draws a frame with the toggles and keys before it in effect. The view starts with
    // nothing drawn, and one step to the right adds the first image.
    expect([renderDraw(), shown(), press(Keyboard.RIGHT), shown(), press(Keyboard.UP)]).toEqual([
      true,
      '----',
      true,
      'x---',
      false,
    ]);
    expect([renderDraw(), shown()]).toEqual([false, 'xxxx']);
    // The image that ends a batch is still drawn.
    expect([renderBatch(), shown(), press(Keyboard.LEFT), shown()]).toEqual([true, 'xxx-', true, '----']);
    expect([renderBatch(), renderAtlas()]).toEqual([false, true]);
    // The atlas fits the height, so its images are too small to be seen.
    expect([shown(), debugFlags.renderAtlasScale]).toEqual(['----', 64 / ctx.__render2D.__atlasWH]);
    debugFlags.renderAtlasScale = 1;
    // The two keys cancel each other out, so the view is back where it began, now at a scale where
    // the images can be seen.
    expect([press(Keyboard.RIGHT), press(Keyboard.LEFT), shown()]).toEqual([true, true, 'xxxx']);
    expect([renderAtlas(), debugFlags.renderDebug]).toEqual([false, false]);
  });

  test('at level 0 there is no atlas', () => {
    open(64, 64, 0);
    expect(drawing.ctx.addImageToAtlas(image(), false)).toBe(false);
    expect(cost(() => drawing.ctx.drawImage(image(), false, false))).toEqual([0, 1]);
  });

  test('an atlas drawn into itself is reported', () => {
    const { ctx } = open();
    const bitmap = image();
    cost(() => ctx.drawImage(bitmap, false, false));
    ctx.batchStart();
    // The frames above have put the image into this atlas, so drawing it now would read from the
    // texture that is being drawn to.
    ctx.saveAndReset().setRenderToBitmapData(ctx.__render2D.__atlases[0]!._sysBitmapData);
    ctx.drawImage(bitmap, false, false);
    ctx.restore().batchStop();
    expect(console.error).toHaveBeenCalledWith('__batchDestBitmapData == __batchSrcBitmapData0');
    // Forgets the expected call, so that a later check of `console.error` does not count it.
    vi.mocked(console.error).mockClear();
  });
});
