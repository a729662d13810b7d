/*
 * Checks that `Graphics` turns drawing calls into the right flat list of commands, and what
 * follows from that list: bounds, graphics data, copies and the notice of changed bitmaps. `drawn`
 * runs calls on a new drawing, `commandsOf` splits its list into named commands, and `boundsOf`
 * gives its edges, so most tests compare plain arrays. The later tests share one shape or bitmap
 * among several drawings, and there the order of the calls matters, since each step changes what
 * the next one finds.
 */
import { expect, test } from 'vitest';
import { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import { VectorInt, VectorNumber } from '../../core/vector/vectors';
import type { IShapeExporter } from '../../swf/exporters/IShapeExporter';
import { BitmapData } from '../bitmap/BitmapData';
import { Graphics, type ShapeSource } from './Graphics';
import * as command from './graphicsCommands';
import { GraphicsPath, GraphicsStroke, type IGraphicsData } from './graphicsData';
import { GraphicsPathCommand } from './GraphicsPathCommand';

/** The commands by name, each with its arguments. */
function commandsOf({ _commands: list }: Graphics): unknown[][] {
  // A code serves as index into these names, so `commandCodes` must list them in the order of
  // their codes, from 0.
  const names = Object.keys(command.commandCodes);
  const result: unknown[][] = [];
  // A command takes one place for its code and `ARGUMENTS_LENGTH` places for its arguments, which
  // is the step to the next code.
  for (let i = 0; i < list.length; i += 1 + command.ARGUMENTS_LENGTH[list[i]]!)
    result.push([names[list[i]], ...list.slice(i + 1, i + 1 + command.ARGUMENTS_LENGTH[list[i]]!)]);
  return result;
}

const drawn = (draw: (g: Graphics) => void): Graphics => {
  const graphics = new Graphics();
  draw(graphics);
  return graphics;
};

const boundsOf = (graphics: Graphics, matrix?: Matrix): number[] => {
  const { x, y, width, height } = graphics.__getBounds(new Rectangle(), matrix);
  // Edges instead of sizes, rounded to thousandths, so that floating-point noise doesn't fail a
  // comparison.
  return [x, y, x + width, y + height].map(value => Math.round(value * 1000) / 1000);
};

// Expected are left, top, right and bottom. A line of thickness 4 reaches 2 beyond its points, and
// thickness 0 counts as 0.1. Where the style changes at a corner, only the second line is widened:
// (9, 0) to (9, 9) gives 7, -2, 11, 11, and the bare first line adds the left edge 0. The turning
// curve is highest halfway, at 0.5 × 20 = 10. The swinging cubic has x = -8 at t = 0.1 and 108 at
// t = 0.9. A coordinate that is NaN is passed over, while the other one of its point still counts.
test.each<[string, (g: Graphics) => void, number[]]>([
  ['a move alone', g => g.moveTo(10, 10), [0, 0, 0, 0]],
  ['a line', g => (g.moveTo(10, 10), g.lineTo(20, 30)), [10, 10, 20, 30]],
  ['a thick line', g => (g.lineStyle(4), g.lineTo(10, 0)), [-2, -2, 12, 2]],
  ['a line that gets thicker at a corner', g => (g.lineTo(9, 0), g.lineStyle(4), g.lineTo(9, 9)), [0, -2, 11, 11]],
  ['a line after the style ended', g => (g.lineStyle(4), g.lineStyle(), g.lineTo(10, 10)), [0, 0, 10, 10]],
  ['a flat hairline', g => (g.lineStyle(0), g.lineTo(10, 0)), [-0.05, -0.05, 10.05, 0.05]],
  ['a curve between its ends', g => g.curveTo(3, 4, 10, 10), [0, 0, 10, 10]],
  ['a curve that turns', g => g.curveTo(10, 20, 20, 0), [0, 0, 20, 10]],
  ['a cubic curve back to its start', g => g.cubicCurveTo(100, 0, 100, 0, 0, 10), [0, 0, 75, 10]],
  ['a cubic curve that swings over both ends', g => g.cubicCurveTo(-50, 0, 150, 0, 100, 10), [-8, 0, 108, 10]],
  ['what is no number', g => (g.lineTo(10, 10), g.curveTo(NaN, 5, NaN, 12)), [0, 0, 10, 12]],
  ['a circle', g => g.drawCircle(1, 2, 10.5), [-9.5, -8.5, 11.5, 12.5]],
  ['a round rectangle with a line', g => (g.lineStyle(2), g.drawRoundRect(0, 0, 30, 20, 8)), [-1, -1, 31, 21]],
])('bounds of %s', (_, draw, bounds) => expect(boundsOf(drawn(draw))).toEqual(bounds));

test('bounds join a rectangle under a matrix', () => {
  const graphics = drawn(g => g.drawRect(0, 0, 10, 20));
  // The matrix takes (x, y) to (100 - y, x), so 10 by 20 becomes 80 to 100 across and 0 to 10
  // down.
  expect(boundsOf(graphics, new Matrix(0, 1, -1, 0, 100, 0))).toEqual([80, 0, 100, 10]);
  // A rectangle passed in is extended, not replaced: 5 to 105 joined with 0 to 10 is 105 wide, and
  // 5 to 10 joined with 0 to 20 is 20 high.
  const sum = new Rectangle(5, 5, 100, 5);
  expect(graphics.__getBounds(sum)).toBe(sum);
  expect(sum.toString()).toBe('(x=0, y=0, w=105, h=20)');
});

// Corner sizes are halved and cut to whole numbers: an ellipse of 20 by 11 gives radii of 10 and
// 5. Round rectangles start at the lower end of the right side and run by way of the bottom. The
// four radii are given as top left, top right, bottom left, bottom right. An opacity of 1.5 is
// stored as 1.
test.each<[string, (g: Graphics) => void, unknown[][]]>([
  [
    'a rectangle',
    g => g.drawRect(1, 2, 10, 20),
    [
      ['MOVE_TO', 1, 2],
      ['LINE_TO', 11, 2],
      ['LINE_TO', 11, 22],
      ['LINE_TO', 1, 22],
      ['LINE_TO', 1, 2],
    ],
  ],
  [
    'round corners of half the ellipse',
    g => g.drawRoundRect(0, 0, 100, 50, 20, 11),
    [
      ['MOVE_TO', 100, 45],
      ['CURVE_TO', 100, 50, 90, 50],
      ['LINE_TO', 10, 50],
      ['CURVE_TO', 0, 50, 0, 45],
      ['LINE_TO', 0, 5],
      ['CURVE_TO', 0, 0, 10, 0],
      ['LINE_TO', 90, 0],
      ['CURVE_TO', 100, 0, 100, 5],
      ['LINE_TO', 100, 45],
    ],
  ],
  [
    'four different corners',
    g => g.drawRoundRectComplex(0, 0, 100, 50, 1, 2, 3, 4),
    [
      ['MOVE_TO', 100, 46],
      ['CURVE_TO', 100, 50, 96, 50],
      ['LINE_TO', 3, 50],
      ['CURVE_TO', 0, 50, 0, 47],
      ['LINE_TO', 0, 1],
      ['CURVE_TO', 0, 0, 1, 0],
      ['LINE_TO', 98, 0],
      ['CURVE_TO', 100, 0, 100, 2],
      ['LINE_TO', 100, 46],
    ],
  ],
  [
    'triangles by index, the missing ones 0',
    g => g.drawTriangles(VectorNumber.create(0, 0, 9, 0, 0, 9), VectorInt.create(2, 1)),
    [
      ['MOVE_TO', 0, 9],
      ['LINE_TO', 9, 0],
      ['LINE_TO', 0, 0],
      ['LINE_TO', 0, 9],
    ],
  ],
  [
    'a path with wide commands and too little data',
    g => {
      // The wide line takes four numbers and ignores the first two, `NO_OP` takes none, and the
      // curve finds only the 7, so its other three arguments become 0.
      const { MOVE_TO, WIDE_LINE_TO, NO_OP, CURVE_TO } = GraphicsPathCommand;
      g.drawPath(VectorInt.create(MOVE_TO, WIDE_LINE_TO, NO_OP, CURVE_TO), VectorNumber.create(1, 2, 0, 0, 5, 6, 7));
    },
    [
      ['MOVE_TO', 1, 2],
      ['LINE_TO', 5, 6],
      ['CURVE_TO', 7, 0, 0, 0],
    ],
  ],
  [
    'a line style out of range',
    g => g.lineStyle(2, 0xff0000, 1.5),
    [['LINE_STYLE', 2, 0xff0000, 1, false, 'normal', null, null, 3]],
  ],
])('%s', (_, draw, commands) => expect(commandsOf(drawn(draw))).toEqual(commands));

// Each pair must give identical commands, not just similar pictures. Radii of 0.5 are cut to 0,
// which leaves a rectangle; corners larger than the shape are limited to it, which leaves an
// ellipse; and half of 5.9 is cut to 2, for centre and radius alike.
test('shapes that are other shapes', () => {
  const same: [(g: Graphics) => void, (g: Graphics) => void][] = [
    [g => g.drawRoundRect(0, 0, 100, 50, 0), g => g.drawRect(0, 0, 100, 50)],
    [g => g.drawRoundRectComplex(0, 0, 9, 9, 0.5, 0.5, 0.5, 0.5), g => g.drawRect(0, 0, 9, 9)],
    [g => g.drawRoundRect(0, 0, 40, 40, 40), g => g.drawCircle(20, 20, 20)],
    [g => g.drawRoundRect(0, 0, 40, 20, 60, 60), g => g.drawEllipse(0, 0, 40, 20)],
    [g => g.drawEllipse(0, 0, 5.9, 5.9), g => g.drawCircle(2, 2, 2)],
  ];
  for (const [shape, other] of same) expect(commandsOf(drawn(shape))).toEqual(commandsOf(drawn(other)));
});

test('a gradient is cut to its range, in the list given too, and then kept as a copy', () => {
  const alphas = [2, -1];
  const ratios = [0, 300];
  const matrix = new Matrix();
  const graphics = drawn(g => g.beginGradientFill('linear', [1, 2], alphas, ratios, matrix));
  expect([alphas, ratios]).toEqual([
    [1, 0],
    [0, 255],
  ]);
  // Changes the caller's list and matrix after the call; the stored ones must not follow.
  alphas[0] = matrix.a = 0.5;
  // Places 3 to 5 hold alphas, ratios and matrix, after the code, the type and the colours.
  expect(graphics._commands.slice(3, 6)).toEqual([[1, 0], [0, 255], new Matrix()]);
});

test('wrong arguments leave the drawing as it was', () => {
  const graphics = new Graphics();
  const none = null as unknown as BitmapData;
  expect(() => graphics.beginBitmapFill(none)).toThrow('Parameter bitmap must be non-null.');
  expect(() => graphics.lineBitmapStyle(none)).toThrow(expect.objectContaining({ errorID: 2007 }));
  // Four numbers are only two points.
  expect(() => graphics.drawTriangles(VectorNumber.create(1, 2, 3, 4))).toThrow(
    'Not enough vertices to close a triangle.',
  );
  // The arguments must be checked before anything is written, or half a command would remain in
  // the list.
  expect(commandsOf(graphics)).toEqual([]);
});

test('a drawing becomes data and a drawing again', () => {
  const bitmap = new BitmapData(4, 4);
  const draw = (g: Graphics): void => {
    g.lineStyle(2, 0xff0000, 0.5, true, 'none', 'square', 'bevel', 2);
    g.lineGradientStyle('radial', [1], [1], [255], new Matrix(2), 'reflect', 'linearRGB', 0.25);
    g.beginFill(0x112233, 0.5);
    g.moveTo(1, 2);
    g.lineTo(3, 4);
    g.endFill();
    g.beginBitmapFill(bitmap, new Matrix(3), false, true);
    g.curveTo(1, 2, 3, 4);
    g.beginGradientFill('linear', [1, 2], [0, 1], [0, 255]);
    g.cubicCurveTo(1, 2, 3, 4, 5, 6);
    g.endFill();
  };
  const data = drawn(draw).readGraphicsData();
  expect([...data].join()).toMatch(
    /^\[object GraphicsStroke],\[object GraphicsSolidFill],\[object GraphicsPath],\[object GraphicsEndFill],/,
  );
  const expected = commandsOf(drawn(draw));
  // The stroke's own colour gives way to its gradient.
  expected[0]!.splice(2, 2, 0, 1);
  // The full round trip: the data is drawn into a new drawing, whose commands must match the
  // edited list.
  expect(commandsOf(drawn(g => g.drawGraphicsData(data)))).toEqual(expected);
});

test('strokes without a fill end the line, and lists of a path are made when needed', () => {
  const path = new GraphicsPath();
  path.commands = path.data = null;
  path.wideLineTo(5, 6);
  // The wide line puts two zeros before its point, as fillers that drawing skips.
  expect([[...path.commands!], [...path.data!]]).toEqual([[GraphicsPathCommand.WIDE_LINE_TO], [0, 0, 5, 6]]);
  // A stroke without a fill becomes a line style with thickness NaN, which means no line, and the
  // null entry is skipped.
  const graphics = drawn(g => g.drawGraphicsData([new GraphicsStroke(3), null, path] as unknown as VectorOfData));
  expect(commandsOf(graphics).map(([name, x]) => [name, x])).toEqual([
    ['LINE_STYLE', NaN],
    ['LINE_TO', 5],
  ]);
});
type VectorOfData = ReturnType<Graphics['readGraphicsData']> & IGraphicsData[];

/** A movie's shape that counts its exports. */
class Tag implements ShapeSource {
  exports: int = 0;
  exportShape(exporter: IShapeExporter): void {
    this.exports++;
    exporter.beginShape();
    exporter.beginFill(0xff, 1);
    exporter.moveTo(0, 0);
    exporter.lineTo(10, 0);
    exporter.lineTo(10, 10);
    exporter.endFill();
    exporter.endShape();
  }
  exportBounds(rectangle: Rectangle): Rectangle {
    // Leaves the counter alone, so the test can tell a question about bounds from a reading of the
    // shape.
    return rectangle.__setTo(0, 0, 10, 10);
  }
}

test("a movie's shape is read once, when it is first needed, for all instances", () => {
  const tag = new Tag();
  const shape = new Graphics().__fromTag(tag, 0);
  const [first, second] = [new Graphics(), new Graphics()];
  Graphics.__clone__lazy(shape, first);
  // The copy of a copy has the same source.
  Graphics.__clone__lazy(first, second);
  expect(first._commandsLength).toBeGreaterThan(0);
  expect(boundsOf(first)).toEqual([0, 0, 10, 10]);
  // Neither cloning nor asking for length and bounds has read the shape.
  expect(tag.exports).toBe(0);

  // Drawing on an instance needs the real commands, so the shape is read now. The instance then
  // goes its own way: it loses its source, and its new line doesn't reach the others.
  second.lineTo(20, 20);
  expect(tag.exports).toBe(1);
  expect(boundsOf(first)).toEqual([0, 0, 10, 10]);
  expect(boundsOf(second)).toEqual([0, 0, 20, 20]);
  expect([shape._sourceTag, second._sourceTag]).toEqual([tag, null]);
  // The fill, its path and the end of the fill.
  expect(first.readGraphicsData()).toHaveLength(3);
  expect(commandsOf(second)).toHaveLength(commandsOf(shape).length + 1);

  const copy = new Graphics();
  copy.copyFrom(first);
  // Clearing the drawing that was copied must leave the copy intact.
  first.clear();
  expect(first._commandsLength).toBe(0);
  expect(commandsOf(copy)).toEqual(commandsOf(shape));
  expect(tag.exports).toBe(1);
  // Copying from null empties the drawing.
  copy.copyFrom(null as unknown as Graphics);
  expect(copy._commandsLength).toBe(0);
});

test('a changed bitmap changes the drawing once', () => {
  const bitmap = new BitmapData(4, 4);
  const shape = drawn(g => g.beginBitmapFill(bitmap));
  const instances = [new Graphics(), new Graphics()];
  for (const instance of instances) Graphics.__clone__lazy(shape, instance);
  const changes = (): boolean[] => instances.map(instance => instance.__validateBitmaps());
  // The first answers aren't checked; the call only brings both instances up to date with the
  // bitmap.
  changes();
  expect(changes()).toEqual([false, false]);
  bitmap.setPixel(0, 0, 0);
  // Each instance has to notice the change by itself: the first one asked must not use up the news
  // for the second.
  expect(changes()).toEqual([true, true]);
  expect(changes()).toEqual([false, false]);
});
