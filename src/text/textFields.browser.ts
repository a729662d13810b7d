import { afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import merry from '../../art/fonts/merry.ttf?bytes';
import { Rectangle } from '../core/geom/Rectangle';
import '../display/cache/bitmapCache';
import '../display/cache/contentCache';
import type { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import { Shape } from '../display/Shape';
import { Sprite } from '../display/Sprite';
import { TreePicture } from '../display/stage/TreePicture';
import { drawTree } from '../display/testing/drawTree';
import { box, makeStage } from '../display/testing/tree';
import { frame } from '../render2d/frame';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import { openDrawing, type TestContext } from '../render2d/testing';
import { expectPicture, pixelsOf } from '../testing/picture';
import { addFont, forgetGlyphs, loadDeviceFonts } from './testing/fonts';
import { FontInstance } from './FontInstance';
import { TextField } from './TextField';
import { TextFieldInternal } from './TextFieldInternal';
import { TextFormat } from './TextFormat';

const [WIDTH, HEIGHT] = [320, 240];

beforeAll(async () => {
  await loadDeviceFonts();
  addFont('embedded|regular::a|1|Merry', merry());
});

type Options = Partial<TextField> & { format?: Partial<TextFormat> };

function field(x: number, y: number, width: number, height: number, { format = {}, ...options }: Options): TextField {
  const result = new TextField();
  result.defaultTextFormat = Object.assign(new TextFormat('Arial', 12, 0x203040), format);
  return Object.assign(result, { x, y, width, height, ...options });
}

/** A bit of everything. */
function page(): Sprite {
  const edited = field(8, 208, 90, 20, { text: 'select me', type: 'input', border: true, background: true });
  edited.setSelection(2, 6);
  const clipped = field(104, 208, 50, 20, { text: 'cut at the end', border: true });
  const scrolled = field(160, 208, 50, 20, { text: 'cut at both ends', border: true });
  scrolled.scrollH = 24;
  return box(
    new Sprite(),
    field(8, 2, 300, 36, {
      text: 'Thornwatch',
      embedFonts: true,
      format: { font: 'Merry', size: 26, color: 0xaa3311 },
    }),
    field(8, 40, 150, 90, {
      multiline: true,
      wordWrap: true,
      text: 'AVATAR Tower: words wrap where the field ends, after an indent, with a leading of four.',
      format: { indent: 12, leading: 4 },
    }),
    field(164, 40, 150, 90, {
      multiline: true,
      wordWrap: true,
      htmlText:
        '<p align="right">right <b>bold</b></p><p align="center">cen<i>tre</i> <font color="#cc3300" size="16">16</font></p>' +
        '<li>first</li><li>second</li><a href="event:x"><u>a link</u></a> a &lt; b &amp; c',
    }),
    field(8, 134, 300, 20, { text: 'one\ttwo\tthree', format: { letterSpacing: 2 } }),
    field(8, 156, 100, 20, { text: 'secret', displayAsPassword: true, border: true, format: { align: 'center' } }),
    field(116, 156, 190, 48, {
      multiline: true,
      background: true,
      backgroundColor: 0xffeecc,
      text: '1234567890\n12:34 +56% (7/8)\nÄÖÜ ßçéñ “œ” €',
      format: { bold: true, size: 11 },
    }),
    edited,
    clipped,
    scrolled,
  );
}

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  let stage: DisplayObjectContainer;

  function open(ratio: number, batchLevel = 3): void {
    stage = makeStage().stage;
    stage.scaleX = stage.scaleY = ratio;
    drawing = openDrawing(version, Math.ceil(WIDTH * ratio), Math.ceil(HEIGHT * ratio), { batchLevel });
  }
  afterEach(forgetGlyphs);

  test.each([1, 1.37, 2, 3])('a page of texts at %d pixels a unit', async ratio => {
    open(ratio);
    stage.addChild(page());
    drawTree(drawing, stage);
    // Letters go together. The one image is what rectangles are made of, on its way into the atlas.
    expect(drawing.ctx.__render2D.__drawSingleCount).toBe(1);
    await expectPicture(drawing.canvas, `src/text/pictures/page${ratio}`, { mayDiffer: 40 });
  });

  test('texts below parents that are scaled, turned, masked, scrolled and cached', async () => {
    // Here glyphs have no place among the other images.
    open(1, 1);
    const label = (text: string, options: Options = {}): TextField =>
      field(0, 0, 110, 44, { text, multiline: true, wordWrap: true, ...options });
    const place = (x: number, y: number, child: DisplayObject, options: Partial<Sprite> = {}): Sprite =>
      Object.assign(box(new Sprite(), child), { x, y, ...options });
    const disc = new Shape();
    disc.graphics.beginFill(0);
    disc.graphics.drawCircle(0, 0, 28);
    const masked = label('masked by a disc that moves');
    masked.mask = Object.assign(disc, { x: 40, y: 22 });
    const ground = new Shape();
    ground.graphics.beginFill(0x3366aa);
    ground.graphics.drawRect(0, 0, 110, 44);
    const letters = field(0, 0, 110, 44, { text: 'Mask', embedFonts: true, format: { font: 'Merry', size: 30 } });
    ground.mask = letters;
    box(
      stage,
      place(10, 10, label('twice as large'), { scaleX: 1.5, scaleY: 1.5 }),
      place(230, 10, label('turned by thirty degrees, underlined', { format: { underline: true } }), { rotation: 30 }),
      place(10, 90, box(new Sprite(), masked, disc)),
      place(130, 100, label('half there', { background: true, backgroundColor: 0xffcc00 }), { alpha: 0.5 }),
      place(10, 150, label('in the bitmap of its parent'), { cacheAsBitmap: true }),
      place(130, 160, label('scrolled in its parent'), { scrollRect: new Rectangle(10, 5, 60, 20) }),
      Object.assign(label('scrolled itself'), { x: 220, y: 160, scrollRect: new Rectangle(10, 5, 60, 20) }),
      place(10, 192, box(new Sprite(), ground, letters)),
      place(230, 200, label('mirrored'), { scaleX: -1 }),
    );
    drawTree(drawing, stage);
    await expectPicture(drawing.canvas, 'src/text/pictures/parents', { mayDiffer: 40 });
  });

  test('a label that has moved, grown and turned is as sharp as one that has always been there', () => {
    open(1);
    const panel = box(new Sprite(), field(0, 0, 200, 60, { text: 'Panel 12:34', format: { size: 20 } }));
    stage.addChild(panel);
    const show = (): Uint8ClampedArray => {
      drawing.ctx.frameNumber(frame.number + 1);
      drawing.ctx.batchStart();
      screen.update(drawing.ctx, stage.__internal, 0xffffffff);
      return pixelsOf(drawing.canvas).data;
    };
    const screen = new TreePicture();
    const at = (x: number, scale: number, rotation: number): void =>
      void Object.assign(panel, { x, y: 40.3, scaleX: scale, scaleY: scale, rotation });
    const passes = vi.spyOn(TextFieldInternal.prototype, '__predraw');
    for (let i = 0; i <= 12; i++) {
      at(10 + 2.5 * i, 1, 0);
      show();
    }
    // Once it is under way, its glyphs go along.
    expect(passes.mock.calls.length).toBeLessThan(5);
    for (let i = 0; i <= 12; i++) {
      at(40, 1 + i / 24, 2 * i);
      show();
    }
    for (let i = 0; i < 4; i++) show();
    screen.drawsOwed = 1;
    const moved = show();
    stage.removeChildren();
    show();
    const fresh = box(new Sprite(), field(0, 0, 200, 60, { text: 'Panel 12:34', format: { size: 20 } }));
    stage.addChild(Object.assign(fresh, { x: 40, y: 40.3, scaleX: 1.5, scaleY: 1.5, rotation: 24 }));
    for (let i = 0; i < 4; i++) show();
    screen.drawsOwed = 1;
    expect(moved.filter(value => value < 200).length).toBeGreaterThan(500);
    expect(moved).toEqual(show());
  });

  test('a label keeps its letters while others move and code draws hundreds of new ones', () => {
    open(1);
    const seen = new Shape();
    seen.graphics.beginFill(0x3366aa);
    seen.graphics.drawRect(0, 100, 20, 20);
    const label = (): TextField => field(0, 0, 200, 60, { text: 'Panel 12:34', format: { size: 12 } });
    box(stage, label(), seen);
    const screen = new TreePicture();
    const show = (): void => {
      seen.x = (seen.x + 4) % 200;
      drawing.ctx.frameNumber(frame.number + 1);
      drawing.ctx.batchStart();
      screen.update(drawing.ctx, stage.__internal, 0xffffffff);
    };
    for (let i = 0; i < 200; i++) show();
    const rasterised = vi.spyOn(FontInstance.prototype, 'renderGlyphToCppBuffer');
    for (let size = 5; size < 12; size++) {
      const text = String.fromCharCode(...Array.from({ length: 90 }, (_, i) => 33 + i));
      new BitmapData(400, 20).draw(field(0, 0, 900, 20, { text, format: { size } }));
    }
    const count = rasterised.mock.calls.length;
    expect(count).toBeGreaterThan(400);
    stage.addChild(label());
    show();
    expect(rasterised.mock.calls.length).toBe(count);
  });
});
