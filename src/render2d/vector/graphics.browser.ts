/*
 * Draws through `Graphics` in a real browser and compares what reaches the canvas with stored
 * pictures, single pixels and the state of the caches. The tests put shapes on a stage that is
 * made anew for each of them, `frame` draws that stage with WebGL 2 or 1, and the pixels of its
 * canvas are read back. Shapes come by two ways: drawn straight into a new shape, or as instances
 * that are cloned from one `Graphics` and may share its picture. The last test needs no stage and
 * paints with `CanvasRenderer` on a plain 2D context.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import '../../display/cache/bitmapCache';
import '../../display/cache/contentCache';
import type { CacheDisplayObject } from '../../display/cache/CacheDisplayObject';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { Shape } from '../../display/Shape';
import { Sprite } from '../../display/Sprite';
import { drawTree } from '../../display/testing/drawTree';
import { makeStage } from '../../display/testing/tree';
import { Outline } from '../../swf/author/Outline';
import { linear, radial } from '../../swf/author/styles';
import { SWFShape, SWFShapeWithStyle } from '../../swf/data/SWFShape';
import { expectPicture, pixelsOf } from '../../testing/picture';
import { BitmapData } from '../bitmap/BitmapData';
import { CanvasRenderer } from './CanvasRenderer';
import { Graphics } from './Graphics';
import { openDrawing, paint, type TestContext } from '../testing';

const SIZE = 48;
const COLUMNS = 8;

const smiley = (): BitmapData =>
  paint(16, 16, (x, y) => {
    // The outermost rows and columns come out transparent as well: at x 7, y 0 the distance is
    // 7.52, just over 7.5.
    if (Math.hypot(x - 7.5, y - 7.5) > 7.5) return 0;
    if ((y === 5 && (x === 5 || x === 10)) || (y === 10 && x > 4 && x < 11)) return 0xff000000;
    // Red falls from left to right and blue grows downwards, so a mirrored or turned picture
    // differs from an upright one. The shift by 0 makes the number unsigned again after the
    // bitwise operations.
    return (0xff000000 | ((255 - 8 * x) << 16) | (200 << 8) | (12 * y)) >>> 0;
  });

/**
 * The angle comes last here, but third in `createGradientBox`.
 */
const box = (width: number, height: number, x = 0, y = 0, angle = 0): Matrix => {
  const matrix = new Matrix();
  matrix.createGradientBox(width, height, angle, x, y);
  return matrix;
};

/** Each draws into a square of 48 pixels. */
const scenes: Record<string, (g: Graphics, shape: Shape) => void> = {
  rectangle(g) {
    g.beginFill(0xcc3300);
    g.drawRect(4, 4, 40, 30);
  },
  'overlapping rectangles of one fill': g => {
    g.beginFill(0x3366cc);
    g.drawRect(4, 4, 30, 30);
    // Shares the square from 14 to 34 with the first rectangle. Both belong to one fill, so this
    // is where the rule for crossing outlines shows.
    g.drawRect(14, 14, 30, 30);
  },
  circle(g) {
    g.beginFill(0x339933);
    g.drawCircle(24, 24, 20);
  },
  ellipse(g) {
    g.lineStyle(3, 0x222222);
    g.beginFill(0xffcc00, 0.5);
    g.drawEllipse(4, 12, 40, 24);
  },
  'round rectangles': g => {
    g.beginFill(0x663399);
    g.drawRoundRect(2, 2, 44, 20, 12);
    g.beginFill(0x996633);
    g.drawRoundRectComplex(2, 26, 44, 20, 0, 4, 8, 12);
  },
  'linear gradient': g => {
    g.beginGradientFill('linear', [0xff0000, 0xffff00, 0x0000ff], [1, 1, 0.2], [0, 128, 255], box(40, 40, 4, 4, 0.6));
    g.drawRect(4, 4, 40, 40);
  },
  'radial gradient': g => {
    g.beginGradientFill('radial', [0xffffff, 0x003366], [1, 1], [0, 255], box(40, 40, 4, 4), 'pad', 'rgb', 0.5);
    g.drawCircle(24, 24, 20);
  },
  'gradient without a matrix': g => {
    g.beginGradientFill('linear', [0xff0000, 0x0000ff], [1, 1], [0, 255]);
    g.drawCircle(24, 24, 20);
  },
  'lines as quads': g => {
    g.lineStyle(4, 0x006699);
    g.moveTo(6, 6);
    g.lineTo(40, 12);
    g.lineTo(10, 40);
  },
  'translucent lines': g => {
    g.lineStyle(8, 0x006699, 0.5);
    g.moveTo(8, 8);
    g.lineTo(40, 12);
    g.lineTo(10, 40);
  },
  'ends of lines': g => {
    // The three curves start at y 10, 24 and 38, one for each kind of caps.
    for (const [i, caps] of ['none', 'round', 'square'].entries()) {
      g.lineStyle(8, 0x660000, 1, false, 'normal', caps);
      g.moveTo(10, 10 + 14 * i);
      g.curveTo(24, 4 + 14 * i, 38, 10 + 14 * i);
    }
  },
  'a line above its fill, below the next': g => {
    g.lineStyle(6, 0x000000);
    g.beginFill(0xff9999);
    g.drawCircle(18, 18, 12);
    g.beginFill(0x99ff99);
    g.drawCircle(30, 30, 12);
  },
  'coloured lines': g => {
    // The line style has to come first, since the gradient only colours the style that is already
    // set. The same goes for the bitmap below.
    g.lineStyle(8);
    g.lineGradientStyle('linear', [0xff0000, 0x0000ff], [1, 1], [0, 255], box(40, 40, 4, 4));
    g.moveTo(6, 8);
    g.curveTo(24, 20, 42, 8);
    g.lineStyle(12);
    g.lineBitmapStyle(smiley());
    g.moveTo(8, 32);
    g.curveTo(24, 44, 40, 32);
  },
  'hairlines of a scaled shape': (g, shape) => {
    // At this scale the path from 1 to 11 covers 4 to 44, which still fits the square, while a
    // thickness of 0 has nothing to scale.
    shape.scaleX = shape.scaleY = 4;
    g.lineStyle(0, 0);
    g.moveTo(1, 1);
    g.cubicCurveTo(1, 11, 11, 1, 11, 11);
  },
  bitmap(g) {
    // Sixteen pixels at scale 2 reach from 8 to 40, exactly the rectangle that follows.
    g.beginBitmapFill(smiley(), new Matrix(2, 0, 0, 2, 8, 8), false);
    g.drawRect(8, 8, 32, 32);
  },
  'smoothed part of a bitmap': g => {
    g.beginBitmapFill(smiley(), new Matrix(2.5, 0, 0, 2.5, 4, 4), false, true);
    g.drawRect(4, 4, 22, 30);
  },
  'part of a mirrored bitmap': g => {
    // Column u of the bitmap lands at 40 - 2u, so the bitmap spans 8 to 40. The rectangle from 4
    // to 26 shows its right part and goes 4 pixels past its edge.
    g.beginBitmapFill(smiley(), new Matrix(-2, 0, 0, 2, 40, 4), false);
    g.drawRect(4, 4, 22, 30);
  },
  'repeated bitmap': g => {
    g.beginBitmapFill(smiley(), new Matrix(1, 0, 0, 1, 5, 5));
    // Starts 3 pixels before the bitmap's origin at 5, so the repetition must work to the left and
    // upwards too.
    g.drawRect(2, 2, 44, 44);
  },
  'turned, repeated bitmap': g => {
    // 0.8 and 0.6 turn without scaling, as their squares add up to 1.
    g.beginBitmapFill(smiley(), new Matrix(0.8, 0.6, -0.6, 0.8, 5, 5));
    g.drawRect(2, 2, 44, 44);
  },
  'turned bitmap, cut': g => {
    g.beginBitmapFill(smiley(), new Matrix(2, 1.5, -1.5, 2, 24, -4), false);
    g.drawRect(4, 4, 40, 24);
  },
  'bitmap in a circle': g => {
    g.beginBitmapFill(smiley(), new Matrix(1.2, 0, 0, 1.2, 5, 5), true, true);
    g.drawCircle(24, 24, 20);
  },
  'a fill that begins where the pen is': g => {
    // No `moveTo` follows the fill, so its outline has to start from this point. The third side of
    // the triangle is left for the fill to close.
    g.moveTo(4, 4);
    g.beginFill(0x336699);
    g.lineStyle(1, 0xffffff);
    g.lineTo(44, 4);
    g.lineTo(4, 44);
  },
  'seams between fills': g => {
    // The strips meet at 14.3, 24.6 and 34.9, within a pixel, where two softened edges could let
    // the background through.
    for (let i = 0; i < 4; i++) {
      g.beginFill(0x222222);
      g.moveTo(4 + 10.3 * i, 4);
      g.lineTo(4 + 10.3 * (i + 1), 4);
      // The control point lies on the straight line between the ends, so this side looks straight
      // although it is a curve.
      g.curveTo(4 + 10.3 * (i + 1), 24, 4 + 10.3 * (i + 1), 44);
      g.lineTo(4 + 10.3 * i, 44);
    }
  },
  'nine slices': (g, shape) => {
    // The corners have a radius of 8, and the inner ones end at 3 + 6 = 9. Both stay outside the
    // grid's middle, which begins at 10, so they should keep their form when the shape is
    // stretched.
    g.beginFill(0x884400);
    g.drawRoundRect(0, 0, 24, 24, 16);
    g.beginFill(0xffcc88);
    g.drawRoundRect(3, 3, 18, 18, 12);
    shape.scale9Grid = new Rectangle(10, 10, 4, 4);
    shape.scaleX = 1.9;
    shape.scaleY = 1.4;
  },
};

/** A shape as it comes out of a movie. */
function movieShape(draw: (pen: Outline) => unknown): Graphics {
  const outline = new Outline();
  draw(outline);
  const { fillStyles, lineStyles } = outline.close();
  const records = [...outline.records, SWFShape.sHelperRecordEnd];
  const shape = Object.assign(new SWFShapeWithStyle(), { records, fillStyles, lineStyles });
  return new Graphics().__fromTag(
    {
      // Runs whenever the drawing asks for its commands. The exporter is freed here, after the
      // shape has been read into it.
      exportShape(exporter) {
        shape.exportShape(exporter);
        exporter.free();
      },
      exportBounds: rectangle => rectangle.__copyFrom(outline.bounds(true)),
    },
    0,
  );
}

/** Scenes that are drawn as quads, and look the same when they are rasterised. */
const simple = ['rectangle', 'bitmap', 'smoothed part of a bitmap', 'part of a mirrored bitmap', 'repeated bitmap'];

describe.each([2, 1] as const)('WebGL %d', version => {
  let drawing: TestContext;
  let stage: DisplayObjectContainer;
  beforeEach(() => {
    ({ stage } = makeStage());
    // 24 scenes in 8 columns make 3 rows, thus 384 by 144 pixels. Other tests choose their points
    // to lie within that.
    drawing = openDrawing(version, SIZE * COLUMNS, SIZE * Math.ceil(Object.keys(scenes).length / COLUMNS));
  });

  // Each call draws into the same canvas of the running test.
  function frame(): HTMLCanvasElement {
    drawTree(drawing, stage);
    return drawing.canvas;
  }

  // The position goes to a parent sprite, so the scene may set the scale of the shape itself
  // without moving its square.
  function add(draw: (g: Graphics, shape: Shape) => void, x = 0, y = 0): Shape {
    const cell = Object.assign(new Sprite(), { x, y });
    const shape = new Shape();
    draw(shape.graphics, shape);
    cell.addChild(shape);
    stage.addChild(cell);
    return shape;
  }

  // Looks for the drawing's own cache first and falls back to the suitable one, so tests needn't
  // know which of them is in use.
  const cacheOf = (shape: Shape): CacheDisplayObject | null => {
    const graphics = shape.__internal._graphics!;
    return graphics._cache ?? graphics._suitableCache;
  };
  const bitmapOf = (shape: Shape): BitmapData | null | undefined => cacheOf(shape)?.getPartAt(0)?.getCache();

  /** An instance of a shape, as movies make them. */
  function instance(shape: Graphics, scale = 1): Shape {
    const object = Object.assign(new Shape(), { scaleX: scale, scaleY: scale });
    // The new `Graphics` is put in place and filled from the shape in one step. Nothing is painted
    // before the next frame.
    Graphics.__clone__lazy(shape, (object.__internal._graphics = new Graphics()));
    stage.addChild(object);
    return object;
  }

  test('drawings look as they should', async () => {
    for (const [i, draw] of Object.values(scenes).entries())
      add(draw, SIZE * (i % COLUMNS), SIZE * Math.floor(i / COLUMNS));
    await expectPicture(frame(), 'src/render2d/pictures/graphics', { mayDiffer: 30 });
  });

  test("a movie's shapes look as they were authored, and rectangles are quads", async () => {
    const cart = movieShape(pen => {
      pen.fill(linear([0x88ccff, 0xffffff], [0, 0], [0, 60])).rect(0, 0, 96, 60);
      pen.fill(0x668844).moveTo(0, 60).curveTo(48, 40, 96, 60).lineTo(96, 80).lineTo(0, 80);
      pen.fill(0x775533).line(2, 0x332211).polygon([20, 30], [76, 30], [70, 52], [26, 52]);
      for (const x of [34, 62]) pen.fill(radial([0xdddddd, 0x444444], [x, 56], 9)).circle(x, 56, 9);
      pen.fill([0xff0000, 0.5]).line(null).blob([30, 8], [60, 12], [50, 28], [34, 26]);
    });
    const shapes = [
      instance(cart),
      instance(cart, 2),
      instance(movieShape(pen => pen.fill(0x3366cc).rect(4, 84, 60, 20))),
    ];
    // Doubled, the cart is 192 wide and reaches from 100 to 292. The blue rectangle starts at y
    // 84, below the first cart, which ends at 80.
    shapes[1]!.x = 100;
    await expectPicture(frame(), 'src/render2d/pictures/movieShapes', { mayDiffer: 60 });
    // Only the plain rectangle becomes quads. The cart has curves and must be rasterised.
    expect(shapes.map(shape => cacheOf(shape)!._simplified)).toEqual([0, 0, 1]);
  });

  test.each(simple)('quads and a rasterised picture show the same %s', name => {
    const shape = add(scenes[name]!);
    const quads = pixelsOf(frame()).data;
    // Makes sure that the first picture really came from quads; otherwise the comparison would
    // prove nothing.
    expect(cacheOf(shape)!._simplified).toBe(1);
    shape.__internal._graphics!._renderingMode = 'quality';
    // A further command changes the drawing after the mode was set, so the next frame has to make
    // it anew. Without a line style, a lone segment paints nothing.
    shape.graphics.lineTo(0, 0);
    const picture = pixelsOf(frame()).data;
    expect(cacheOf(shape)!._simplified).toBe(0);
    // Counts channel values that are more than 24 of 255 apart, which leaves room for softer
    // edges.
    expect(quads.filter((value, i) => Math.abs(value - picture[i]!) > 24)).toHaveLength(0);
  });

  test('instances of a shape share its picture at similar scales, until one is drawn into', () => {
    const shape = new Graphics();
    shape.beginFill(0xff0000);
    shape.drawCircle(50, 50, 20);
    const first = instance(shape);
    // The picture must exist at scale 1 before the others come. Then 1.2 is near enough to use it
    // and 1.3 is not.
    frame();
    const similar = instance(shape, 1.2);
    const large = instance(shape, 1.3);
    frame();
    const picture = bitmapOf(first)!;
    const uidOf = (object: Shape): int => bitmapOf(object)!._uid;
    expect(uidOf(similar)).toBe(picture._uid);
    expect(uidOf(large)).not.toBe(picture._uid);

    // The picture passes to the one that goes on using it.
    first.graphics.drawCircle(50, 50, 10);
    frame();
    expect(uidOf(first)).not.toBe(picture._uid);
    expect(uidOf(similar)).toBe(picture._uid);
    expect(picture._invalid).toBe(false);
    // The last user lets go of the picture here, and only now may it become invalid.
    similar.graphics.clear();
    expect(picture._invalid).toBe(true);
  });

  test('a shape that comes back shows its last picture, unless that was painted over meanwhile', () => {
    const paintings = vi.spyOn(CanvasRenderer, 'renderGraphics');
    const disc = (color: uint): Graphics => movieShape(pen => pen.fill(color).circle(20, 20, 20));
    const red = disc(0xff0000);
    const visit = (shape: Graphics): string => {
      const { ctx } = drawing;
      // Moves the counter on, so that each visit falls in a frame of its own.
      ctx.frameNumber(ctx.context.getFrameNumber() + 1);
      const object = instance(shape);
      const { data, width } = pixelsOf(frame());
      // Gives up the cache before the object leaves the stage. A later visit can only save a
      // painting if the picture outlives this.
      object.__internal._graphics!.__disposeCache(0);
      stage.removeChild(object);
      return data
        .subarray(4 * (20 * width + 20))
        .slice(0, 3)
        .join();
    };
    // Array elements are evaluated in order, so the count is read after both visits: the second
    // red disc needed no painting.
    expect([visit(red), visit(red), paintings.mock.calls.length]).toEqual(['255,0,0', '255,0,0', 1]);
    // The blue disc is the second painting. It took the place of the red picture, so red has to be
    // painted a third time.
    expect([visit(disc(0x0000ff)), visit(red), paintings.mock.calls.length]).toEqual(['0,0,255', '255,0,0', 3]);
  });

  test('large drawings arrive whole', () => {
    // Grey grows along the diagonal, so the right value at a point is (x + y) / 1200, and a piece
    // in the wrong place gives a wrong one.
    const shape = movieShape(pen => pen.fill(linear([0, 0xffffff], [0, 0], [600, 600])).rect(0, 0, 600, 600));
    Object.assign(instance(shape), { x: -200, y: -200 });
    const { data, width } = pixelsOf(frame());
    // 255 and 256, like 511 and 512, lie on both sides of a seam between uploaded pieces. The
    // shape is moved by -200, so 580 is read at 380, still on the canvas.
    for (const x of [201, 255, 256, 400, 511, 512, 580])
      for (const y of [201, 255, 256, 330])
        expect(data[4 * ((y - 200) * width + x - 200)]! / 255, `${x}, ${y}`).toBeCloseTo((x + y) / 1200, 1.5);
  });

  test('a changed bitmap shows in all drawings that it fills', () => {
    // Half the tolerance of one and a half digits is about 0.016, or 4 steps of 255.
    const bitmap = new BitmapData(8, 8, true, 0xffff0000);
    const shape = new Graphics();
    shape.beginBitmapFill(bitmap);
    shape.drawCircle(20, 20, 10);
    const quad = new Graphics();
    quad.beginBitmapFill(bitmap);
    quad.drawRect(40, 0, 40, 40);
    // Makes two instances of each drawing: the first call's object moves to x 100, the second's to
    // y 100.
    for (const drawn of [shape, quad]) instance(drawn).x = instance(drawn).y = 100;
    const colors = (): string[] => {
      const { data, width } = pixelsOf(frame());
      // Reads one point in each instance: (20, 120) and (120, 20) in the circles, (60, 120) and
      // (160, 20) in the rectangles.
      return [20, 120, 60, 160].map((x, i) =>
        data
          .slice(4 * ((i % 2 ? 20 : 120) * width + x))
          .slice(0, 3)
          .join(),
      );
    };
    expect(colors()).toEqual(Array(4).fill('255,0,0'));
    bitmap.fillRect(bitmap.rect, 0xff0000ff);
    expect(colors()).toEqual(Array(4).fill('0,0,255'));
  });

  test('exact hits are those of the picture, and leave the GPU alone', () => {
    const ring = add(g => {
      g.beginFill(0xff0000);
      g.drawCircle(20, 20, 20);
      g.drawCircle(20, 20, 10);
    }, 10);
    const read = vi.spyOn(drawing.ctx, 'updatePixelsAtBitmapData');
    frame();
    // The ring spans 10 to 50 with a hole from 20 to 40. The points are a corner of its bounds,
    // the ring, the hole, the ring again, and a place outside.
    const hits = (shapeFlag: boolean): boolean[] =>
      [11, 15, 30, 45, 60].map(x => ring.hitTestPoint(x, x === 11 ? 1 : 20, shapeFlag));
    expect(hits(false)).toEqual([true, true, true, true, false]);
    expect(hits(true)).toEqual([false, true, false, true, false]);
    expect(read).not.toHaveBeenCalled();
  });

  test('a drawing that cannot be painted is reported once, and the rest of the frame is drawn', () => {
    add(g => {
      g.lineStyle(9);
      // The matrix of NaN makes the gradient impossible to create. This shape stands before the
      // good one, so its failure would stop the frame if it weren't caught.
      g.lineGradientStyle('linear', [0], [1], [0], new Matrix(NaN));
      g.curveTo(5, 5, 20, 20);
    });
    add(scenes.rectangle!, 40);
    frame();
    // This is the second frame with the broken drawing, and still there may be only one report.
    const { data, width } = pixelsOf(frame());
    expect([...data.subarray(4 * (10 * width + 60), 4 * (10 * width + 60) + 3)]).toEqual([0xcc, 0x33, 0]);
    expect(console.error).toHaveBeenCalledOnce();
    vi.mocked(console.error).mockClear();
  });

  test('a mask is the shape of all fills, however faint, without its lines', () => {
    const mask = add(g => {
      g.lineStyle(10, 0);
      g.beginFill(0, 0.001);
      g.drawCircle(20, 20, 10);
    });
    const ground = add(g => {
      g.beginFill(0x0000ff);
      g.drawRect(0, 0, 40, 40);
    });
    ground.mask = mask;
    const { data, width } = pixelsOf(frame());
    const at = (x: number): number => data[4 * (20 * width + x)]!;
    expect([at(7), at(12), at(20), at(28), at(33)]).toEqual([255, 0, 0, 0, 255]);
  });
});

test('a drawing that fails leaves the canvas as it was, and so does one that is odd', () => {
  const context = document.createElement('canvas').getContext('2d')!;
  const paint = (draw: (g: Graphics) => void): void => {
    const graphics = new Graphics();
    draw(graphics);
    CanvasRenderer.renderGraphics(context, graphics, new Matrix(2, 0, 0, 2), 0, true);
  };
  const state = (): unknown[] => [context.getTransform().a, context.fillStyle, context.lineWidth, context.lineCap];
  const before = state();
  expect(() =>
    paint(g => {
      g.lineStyle(5);
      g.beginBitmapFill(new BitmapData(1, 1));
      // The last four entries are the arguments of the bitmap fill, so this replaces the bitmap
      // with something that can't be painted. It must happen before `drawRect` adds more commands.
      g._commands[g._commands.length - 4] = { _version: 0 };
      g.drawRect(0, 0, 10, 10);
    }),
  ).toThrow();
  expect(state()).toEqual(before);
  // The colour without a ratio is left out.
  paint(g => {
    // Blue is the third colour but there are only two ratios. What is left runs from red to red,
    // so the pixel below must be pure red.
    g.beginGradientFill('linear', [0xff0000, 0xff0000, 0x0000ff], [1, 1, 1], [0, 255]);
    g.drawRect(0, 0, 10, 10);
  });
  expect([...context.getImageData(5, 5, 1, 1).data]).toEqual([255, 0, 0, 255]);
  expect(state()).toEqual(before);
});
