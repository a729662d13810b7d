/*
 * Lays out paragraphs of text and pictures, draws them through WebGL and compares the pixels, with
 * stored pictures or with a second drawing. The helpers build content, which `paragraph` breaks
 * into lines and stacks in a sprite; the tests put their objects on a stage, draw the tree into a
 * context opened for the version under test and read its canvas. Device fonts have to be loaded
 * before a line is made, which is why `beforeAll` waits for them.
 */
import { afterEach, beforeAll, describe, expect, test } from 'vitest';
import { VectorContentElement } from '../../core/vector/vectors';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { Shape } from '../../display/Shape';
import { Sprite } from '../../display/Sprite';
import { TreePicture } from '../../display/stage/TreePicture';
import { drawTree } from '../../display/testing/drawTree';
import { box, makeStage } from '../../display/testing/tree';
import { frame } from '../../render2d/frame';
import { openDrawing, type TestContext } from '../../render2d/testing';
import { expectPicture, pixelsOf } from '../../testing/picture';
import { forgetGlyphs, loadDeviceFonts } from '../testing/fonts';
import type { ContentElement } from './ContentElement';
import { ElementFormat } from './ElementFormat';
import { FontDescription } from './FontDescription';
import { GraphicElement } from './GraphicElement';
import { GroupElement } from './GroupElement';
import { SpaceJustifier } from './justifiers';
import { TextBlock } from './TextBlock';
import { TextElement } from './TextElement';

beforeAll(loadDeviceFonts);

const text = (value: string, size = 13, color = 0x203040, weight = 'normal'): TextElement =>
  new TextElement(value, new ElementFormat(new FontDescription('Arial', weight), size, color));
const group = (...elements: ContentElement[]): GroupElement => new GroupElement(VectorContentElement.from(elements));

/**
 * The circle is `side` across while the element claims two units more, so a gap of 2 stays between
 * the picture and the text behind it.
 */
function gem(color: number, side: number): GraphicElement {
  const shape = new Shape();
  shape.graphics.beginFill(color);
  shape.graphics.drawCircle(side / 2, side / 2, side / 2);
  return new GraphicElement(shape, side + 2, side, text('').elementFormat);
}

/** A paragraph in a box of the given width; its lines stand below each other, or side by side when they are turned. */
function paragraph(x: number, y: number, width: number, block: TextBlock): Sprite {
  const result = new Sprite();
  result.graphics.beginFill(0xe8e0d0);
  // Turned lines run downwards, so the width they are broken to becomes the height of the box: 76
  // gives a box of 60 × 76.
  const [w, h] = block.lineRotation === 'rotate90' ? [60, width] : [width, 76];
  result.graphics.drawRect(0, 0, w, h);
  let edge = 0;
  for (let line = block.createTextLine(null, width); line; line = block.createTextLine(line, width)) {
    // A quarter turn puts the ascent of a line to the right of its baseline, so turned lines are
    // stacked from the right edge, 60, to the left. The others go down from 0, each baseline one
    // ascent below the edge reached so far.
    if (block.lineRotation === 'rotate90') line.x = 60 - edge - line.totalAscent;
    else line.y = edge + line.totalAscent;
    edge += line.totalHeight;
    result.addChild(line);
  }
  return Object.assign(result, { x, y });
}

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  let stage: DisplayObjectContainer;
  afterEach(forgetGlyphs);

  test.each([1, 2])('paragraphs at %d pixels a unit', async ratio => {
    stage = makeStage().stage;
    // Stage and canvas grow together, so both runs show the same layout, at 300 × 180 and at 600 ×
    // 360 pixels.
    stage.scaleX = stage.scaleY = ratio;
    drawing = openDrawing(version, 300 * ratio, 180 * ratio);
    const story = 'The watch on the thorn wall sleeps while the last lanterns burn down.';
    // A function, not a value: the straight and the tilted paragraph each get elements and shapes
    // of their own.
    const mixed = (): ContentElement =>
      group(
        text('Pay '),
        gem(0xcc3300, 18),
        text('3 '),
        group(text('and ', 20, 0x118844, 'bold'), gem(0x3366cc, 10)),
        text(' 7 for a meal at the gate'),
      );
    const turned = new TextBlock(group(text('Turned '), gem(0xcc3300, 12), text(' lines')));
    // This has to be set before `paragraph` is called, which reads it for the shape of the box and
    // for the direction of stacking.
    turned.lineRotation = 'rotate90';
    box(
      stage,
      paragraph(8, 8, 110, new TextBlock(text(story))),
      paragraph(126, 8, 110, new TextBlock(text(story), null, new SpaceJustifier('en', 'allButLast'))),
      paragraph(8, 94, 110, new TextBlock(mixed())),
      Object.assign(paragraph(140, 92, 110, new TextBlock(mixed())), {
        rotation: 12,
        alpha: 0.6,
        scaleX: 0.9,
        scaleY: 0.9,
      }),
      paragraph(240, 8, 76, turned),
    );
    drawTree(drawing, stage);
    // The name holds the ratio but not the version, so WebGL 2 and WebGL 1 are held to the same
    // picture.
    await expectPicture(drawing.canvas, `src/text/engine/pictures/paragraphs${ratio}`, { mayDiffer: 40 });
  });

  test('the letters and pictures of a line mask what they are given', async () => {
    stage = makeStage().stage;
    drawing = openDrawing(version, 120, 40);
    const ground = new Shape();
    ground.graphics.beginFill(0xcc3300);
    ground.graphics.drawRect(0, 0, 120, 40);
    const line = new TextBlock(group(text('Mask ', 30, 0, 'bold'), gem(0, 20))).createTextLine()!;
    ground.mask = Object.assign(line, { x: 6, y: 27, rotation: 4 });
    box(stage, ground, line);
    drawTree(drawing, stage);
    await expectPicture(drawing.canvas, 'src/text/engine/pictures/mask', { mayDiffer: 40 });
  });

  test('a line that has moved, grown and got another text looks like a new one', () => {
    stage = makeStage().stage;
    drawing = openDrawing(version, 200, 60);
    // One picture serves the whole test, so whatever it keeps from earlier frames is still there
    // when the line changes. Made anew in `show`, it would have nothing old to get wrong.
    const screen = new TreePicture();
    const show = (): Uint8ClampedArray => {
      for (let i = 0; i < 4; i++) {
        drawing.ctx.frameNumber(frame.number + 1);
        drawing.ctx.batchStart();
        screen.update(drawing.ctx, stage.__internal, 0xffffffff);
      }
      return pixelsOf(drawing.canvas).data;
    };
    const content = text('Gate 12', 16);
    const block = new TextBlock(content);
    const line = Object.assign(block.createTextLine()!, { x: 10, y: 20 });
    stage.addChild(line);
    const first = show();
    // Four steps of 5 take x from 10 to 30, where the fresh line is placed further down.
    for (let i = 0; i < 4; i++) {
      line.x += 5;
      show();
    }
    line.scaleX = line.scaleY = 1.5;
    show();
    content.text = 'Wall 7';
    // The same line object is laid out again, so it stays on the stage with its place and scale.
    block.recreateTextLine(line);
    const last = show();
    stage.removeChild(line);
    // Frames without the line come in between, so the fresh line can't look right merely because
    // the old one is still on the canvas.
    show();
    const fresh = new TextBlock(text('Wall 7', 16)).createTextLine()!;
    stage.addChild(Object.assign(fresh, { x: 30, y: 20, scaleX: 1.5, scaleY: 1.5 }));
    expect(last).toEqual(show());
    expect(last).not.toEqual(first);
    // Two empty pictures would be equal too. A pixel fully covered with 0x203040 gives three
    // values below 200 (32, 48 and 64), so 67 such pixels are enough.
    expect(last.filter(value => value < 200).length).toBeGreaterThan(200);
  });
});
