import { afterEach, describe, test } from 'vitest';
import '../display/cache/bitmapCache';
import '../display/cache/contentCache';
import type { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import type { AppliedFilter } from '../display/internal/AppliedFilter';
import { Shape } from '../display/Shape';
import { drawTree } from '../display/testing/drawTree';
import { box, makeStage } from '../display/testing/tree';
import { current } from '../kernel/current';
import { openDrawing, type TestContext } from '../render2d/testing';
import { expectPicture } from '../testing/picture';
import { BlurFilter } from './BlurFilter';
import { ColorMatrixFilter } from './ColorMatrixFilter';
import { DropShadowFilter } from './DropShadowFilter';
import { GlowFilter } from './GlowFilter';

const CELL = 48;

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  let stage: DisplayObjectContainer;

  function open(width: int, height: int): void {
    stage = makeStage().stage;
    drawing = openDrawing(version, width, height);
  }
  afterEach(() => {
    drawing.close();
    current.stage = null;
  });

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

  const shadow = (values: Partial<DropShadowFilter>): DropShadowFilter => Object.assign(new DropShadowFilter(), values);
  const rows: AppliedFilter[][][] = [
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
    ],
  ];

  test('filters on display objects', async () => {
    open(6 * CELL, 4 * CELL);
    box(stage, ...rows.flatMap((row, y) => row.map((filters, x) => figure(x, y, filters))));
    drawTree(drawing, stage);
    await expectPicture(drawing.canvas, 'src/filters/pictures/displayObjects', { mayDiffer: 20 });
  });
});
