/*
 * Checks in a browser that bitmaps show the right content however they were filled, drawn,
 * written, sliced or cloned, with WebGL 2 and again with WebGL 1. A fresh drawing of 64 by 64 is
 * opened before each test. Spies on the context's read-back and on a texture's upload count the
 * transfers, so that some tests can tell not just that the colours are right but also that nothing
 * was moved needlessly.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { openDrawing, paint, type TestContext } from '../testing';
import { BitmapData } from './BitmapData';
import { SystemBitmapData } from './SystemBitmapData';

describe.each([2, 1] as const)('WebGL %i', version => {
  let drawing: TestContext;
  /** How often pixels went each way between main memory and the GPU. */
  let readBacks: () => number;
  let uploads: (bitmap: BitmapData) => () => number;
  beforeEach(() => {
    drawing = openDrawing(version, 64, 64);
    const read = vi.spyOn(drawing.ctx.context, 'drawToBitmapDataPostProcessing');
    readBacks = () => read.mock.calls.length;
    // Counts from this call on, and just for the texture that the bitmap has now.
    uploads = bitmap => {
      const upload = vi.spyOn(bitmap.__getTexture()!, 'fragmentUploadFromTypedArray');
      return () => upload.mock.calls.length;
    };
  });

  test('sizes', () => {
    expect(() => new BitmapData(0, 5)).toThrow(expect.objectContaining({ errorID: 2015 }));
    expect(() => new BitmapData(5, -1)).toThrow(expect.objectContaining({ errorID: 2015 }));
    // Fractions are cut off, and a width beyond the largest texture is reduced to it rather than
    // refused.
    const { width, height } = new BitmapData(10.9, 3);
    expect([width, height]).toEqual([10, 3]);
    const { maxTextureWidth } = drawing.ctx;
    expect(new BitmapData(maxTextureWidth + 100, 1, true, 0).width).toBe(maxTextureWidth);
  });

  test('a filled bitmap costs nothing until somebody looks', () => {
    const red = new BitmapData(8, 8, false, 0x00ff0000);
    const create = vi.spyOn(drawing.ctx, 'createTexture');
    // An opaque bitmap ignores the alpha given, here 0. The answer comes from the fill colour
    // alone, so there is no pixel array afterwards.
    expect(red.getPixel32(3, 3)).toBe(0xffff0000);
    expect(red._pixels).toBeNull();
    expect([...red.__getPixels().subarray(0, 4)]).toEqual([255, 0, 0, 255]);
    expect([create.mock.calls.length, readBacks()]).toEqual([0, 0]);
    // The texture shows the colour too.
    const copy = new BitmapData(8, 8, true, 0);
    copy.__drawWithQuality(red);
    expect([copy.getPixel32(0, 0), copy.getPixel32(7, 7)]).toEqual([0xffff0000, 0xffff0000]);
  });

  test('a fill reads like the same colour written pixel by pixel', () => {
    for (const color of [0x00ff0000, 0x01fe0000, 0xc8646464, 0x80ff80ff]) {
      const filled = new BitmapData(4, 4, true, color);
      // A colour with a low alpha loses bits when it is multiplied by it, so the expected value is
      // what the pixel path gives, not the colour itself.
      const written = paint(4, 4, () => color);
      const inPart = new BitmapData(4, 4, true, 0);
      // Half the bitmap, because a rectangle that covers all of it would take the same shortcut as
      // the constructor.
      inPart.fillRect(new Rectangle(0, 0, 4, 2), color);
      expect(filled.getPixel32(0, 0)).toBe(written.getPixel32(0, 0));
      expect(inPart.__getPixels().slice(0, 4)).toEqual(written.__getPixels().slice(0, 4));
      expect(filled.__getPixels()).toEqual(written.__getPixels());
    }
  });

  test('pixels are read back once after a drawing, and uploaded once after a write', () => {
    const bitmap = paint(4, 4, () => 0xff00ff00);
    const uploaded = uploads(bitmap);
    bitmap.__drawWithQuality(new BitmapData(2, 2, true, 0xff0000ff));
    expect([0, 1, 2, 3].map(x => bitmap.getPixel(x, 0))).toEqual([0x0000ff, 0x0000ff, 0x00ff00, 0x00ff00]);
    expect(readBacks()).toBe(1);
    const version = bitmap._version;
    bitmap.setPixel32(3, 3, 0x80ff0000);
    expect(bitmap.getPixel32(3, 3)).toBe(0x80ff0000);
    expect(bitmap._version).toBeGreaterThan(version);
    const copy = new BitmapData(4, 4, true, 0);
    copy.__drawWithQuality(bitmap);
    copy.__drawWithQuality(bitmap);
    // The write worked on pixels already in memory, and the second copy found the texture up to
    // date.
    expect([uploaded(), readBacks()]).toEqual([1, 1]);
    expect([copy.getPixel(0, 0), copy.getPixel(3, 0)]).toEqual([0x0000ff, 0x00ff00]);
  });

  test('writes that follow a failed read-back do nothing, and nothing drawn is lost', () => {
    const bitmap = new BitmapData(4, 4, true, 0);
    bitmap.__drawWithQuality(paint(4, 4, () => 0xff00ff00));
    // Fails once: setPixel32 gets no pixels and gives up. The later reads succeed and find green
    // even at 0, 0, where red was to go.
    vi.spyOn(drawing.ctx.context, 'drawToBitmapDataPostProcessing').mockImplementationOnce(() => {
      throw new TypeError('lost');
    });
    bitmap.setPixel32(0, 0, 0xffff0000);
    expect(console.error).toHaveBeenCalledOnce();
    vi.mocked(console.error).mockClear();
    expect([bitmap.getPixel32(0, 0), bitmap.getPixel32(3, 3)]).toEqual([0xff00ff00, 0xff00ff00]);
  });

  test('drawing into a part of a filled bitmap keeps the rest', () => {
    const bitmap = new BitmapData(8, 8, true, 0xff112233);
    // Clipped to a corner of 2 by 2, so the pixel at 2, 2 keeps the first colour.
    bitmap.fillRect(new Rectangle(-2, -2, 4, 4), 0xffffffff);
    expect([0, 1, 2].map(i => bitmap.getPixel(i, i))).toEqual([0xffffff, 0xffffff, 0x112233]);
    bitmap.fillRect(new Rectangle(9, 9, 4, 4), 0);
    bitmap.fillRect(new Rectangle(4, 4, 0, 4), 0);
    expect(bitmap.getPixel(7, 7)).toBe(0x112233);
  });

  test('a bitmap draws into itself, clipped', () => {
    const bitmap = paint(8, 1, x => (0xff000000 | (x + 1)) >>> 0);
    // The values move right by two, but the clip ends after column 5: 1 to 4 land in columns 2 to
    // 5, while 7 and 8 stay. The source is copied first, since WebGL cannot read a texture while
    // drawing into it.
    bitmap.__drawWithQuality(bitmap, new Matrix(1, 0, 0, 1, 2, 0), null, 1, new Rectangle(0, 0, 6, 1));
    expect(Array.from({ length: 8 }, (_, x) => bitmap.getPixel(x, 0))).toEqual([1, 2, 1, 2, 3, 4, 7, 8]);
    // Nothing lies in this clip, which is not the same as no clip.
    bitmap.__drawWithQuality(bitmap, null, null, 1, new Rectangle(20, 0, 6, 1));
    expect(bitmap.getPixel(0, 0)).toBe(1);
  });

  test('a slice shows the region with its surroundings', () => {
    const bitmap = paint(16, 16, (x, y) => (0xff000000 | (y * 16 + x)) >>> 0);
    for (const pooled of [true, false]) {
      // Grown by 1 and 2 on each side, the region measures 5 by 6 and starts at 3, 3; its last
      // pixel is 7, 8 of the source.
      const slice = bitmap.__slice(new Rectangle(4, 5, 3, 2), new Point(1, 2), pooled);
      expect([slice._systemWidth || slice.width, slice._systemHeight || slice.height]).toEqual([5, 6]);
      expect([slice.getPixel(0, 0), slice.getPixel(4, 5)]).toEqual([3 * 16 + 3, 8 * 16 + 7]);
      slice.dispose();
    }
  });

  test('clones of a library bitmap share it until they are written', () => {
    const library = new SystemBitmapData(SystemBitmapData.SWF, 4, 4, true, 0, false);
    library.__beginModifyPixels()!.fill(255);
    library.__endModifyPixels();
    const first = library.clone();
    // A clone of a clone refers to the library bitmap itself, hence the same texture.
    const second = first.clone();
    expect(second.__getTexture()).toBe(library.__getTexture());
    // The first write gives this clone pixels of its own; the library bitmap and the other clone
    // must not change with it.
    second.setPixel32(0, 0, 0xff000000);
    expect([library, first, second].map(bitmap => bitmap.getPixel(0, 0))).toEqual([0xffffff, 0xffffff, 0]);
    expect(second.getPixel(1, 1)).toBe(0xffffff);
    library.dispose();
    expect(library.getPixel(0, 0)).toBe(0xffffff);
  });

  test('a written clone of a library bitmap has clones of its own', () => {
    const library = new SystemBitmapData(SystemBitmapData.SWF, 4, 4, true, 0xffffffff);
    const written = library.clone();
    written.setPixel32(0, 0, 0xff000000);
    // The written bitmap has left the library one by now, so its clone must take over the black
    // pixel instead of sharing the white original.
    const copy = written.clone();
    written.setPixel32(0, 0, 0xffff0000);
    expect(copy.getPixel32(0, 0)).toBe(0xff000000);
  });

  test('elements: images and canvases become bitmaps, patterns and canvases again', () => {
    const canvas = document.createElement('canvas');
    canvas.width = canvas.height = 5;
    const context = canvas.getContext('2d')!;
    context.fillStyle = 'rgba(255, 0, 0, 0.5)';
    context.fillRect(0, 0, 2, 5);
    const bitmap = new BitmapData(5, 5, true, 0, false).__fromElement(canvas);
    expect([bitmap.getPixel32(0, 4) >>> 24, bitmap.getPixel32(2, 0)]).toEqual([128, 0]);
    bitmap.setPixel32(4, 4, 0xff0000ff);
    const copy = bitmap.clone();
    expect([copy.getPixel32(1, 1) >>> 24, copy.getPixel32(4, 4)]).toEqual([128, 0xff0000ff]);
    const page = document.createElement('canvas').getContext('2d')!;
    // The bitmap is 5 wide and high, so 9, 9 shows its pixel 4, 4, and 6, 6 shows 1, 1. A pattern
    // canvas of another size would shift the period.
    page.fillStyle = bitmap.__createPattern(page, true);
    page.fillRect(0, 0, 20, 20);
    // One period on, in both directions.
    expect([...page.getImageData(9, 9, 1, 1).data]).toEqual([0, 0, 255, 255]);
    expect([...page.getImageData(6, 6, 1, 1).data]).toEqual([255, 0, 0, 128]);
  });

  test('dispose', () => {
    const bitmap = paint(4, 4, () => 0xff0000ff);
    const version = bitmap._version;
    const target = new BitmapData(4, 4, true, 0);
    bitmap.dispose();
    bitmap.dispose();
    // From here on, drawing in either direction and both kinds of write must leave everything as
    // it is.
    target.__drawWithQuality(bitmap);
    bitmap.__drawWithQuality(target);
    bitmap.setPixel32(0, 0, 1);
    bitmap.fillRect(new Rectangle(0, 0, 4, 4), 1);
    expect([bitmap.width, bitmap._invalid, bitmap.__getTexture(), target.getPixel32(0, 0)]).toEqual([0, true, null, 0]);
    // Disposal counts as a change, so whoever compares versions notices it.
    expect(bitmap._version).toBeGreaterThan(version);
  });
});
