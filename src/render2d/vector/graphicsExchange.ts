/** Between the commands of a drawing and the data that describes it to scripts. */
import { VectorIGraphicsData, type Vector } from '../../core/vector/vectors';
import { is } from '../../kernel/types';
import type { Graphics } from './Graphics';
import * as command from './graphicsCommands';
import {
  GraphicsBitmapFill,
  GraphicsEndFill,
  GraphicsGradientFill,
  GraphicsPath,
  GraphicsShaderFill,
  GraphicsSolidFill,
  GraphicsStroke,
  GraphicsTrianglePath,
  IGraphicsStroke,
  type IGraphicsData,
} from './graphicsData';

/** Copies, since the drawing keeps what it is given. */
const gradientOf = (fill: GraphicsGradientFill): Parameters<Graphics['__beginGradientFill']> => [
  fill.type,
  fill.colors?.slice() ?? [],
  fill.alphas?.slice() ?? [],
  fill.ratios?.slice() ?? [],
  fill.matrix && fill.matrix.clone(),
  fill.spreadMethod,
  fill.interpolationMethod,
  fill.focalPointRatio,
];

/** Records the data through the drawing's recorders. */
export function drawGraphicsData(graphics: Graphics, data: Iterable<IGraphicsData | null>): void {
  // The order counts: a fill or stroke holds for the paths after it, until another takes its
  // place.
  for (const item of data)
    if (item instanceof GraphicsPath) {
      if (item.commands && item.data) graphics.drawPath(item.commands, item.data, item.winding);
    } else if (item instanceof GraphicsTrianglePath) {
      if (item.vertices) graphics.drawTriangles(item.vertices, item.indices, item.uvtData, item.culling);
    } else if (item instanceof GraphicsEndFill) graphics.__endFill();
    else if (item instanceof GraphicsSolidFill) graphics.__beginFill(item.color, item.alpha);
    else if (item instanceof GraphicsGradientFill) graphics.__beginGradientFill(...gradientOf(item));
    else if (item instanceof GraphicsBitmapFill) {
      const { bitmapData, matrix, repeat, smooth } = item;
      // Without a bitmap nothing is recorded, and the fill before it goes on.
      if (bitmapData) graphics.__beginBitmapFill(bitmapData, matrix && matrix.clone(), repeat, smooth);
    } else if (item instanceof GraphicsShaderFill)
      graphics.__beginShaderFill(item.shader, item.matrix && item.matrix.clone());
    else if (is(item, IGraphicsStroke)) drawStroke(graphics, item instanceof GraphicsStroke ? item : null);
}

/**
 * No fill ends the line, and an end fill changes nothing. Any other fill sets the line style first
 * and then, where it isn't a plain colour, recolours it. Null stands for an object that implements
 * the interface without being a `GraphicsStroke`, and it ends the line too.
 */
function drawStroke(graphics: Graphics, stroke: GraphicsStroke | null): void {
  const fill = stroke?.fill;
  if (!fill) return graphics.__lineStyle(NaN);
  if (fill instanceof GraphicsEndFill) return;
  const { thickness, pixelHinting, scaleMode, caps, joints, miterLimit } = stroke;
  // Opaque black holds the place until a gradient, bitmap or shader replaces it. It stays if the
  // bitmap fill has no bitmap.
  const { color, alpha } = fill instanceof GraphicsSolidFill ? fill : { color: 0, alpha: 1 };
  graphics.__lineStyle(thickness, color, alpha, pixelHinting, scaleMode, caps, joints, miterLimit);
  // Must come after `__lineStyle`, since it colours the line style set last.
  if (fill instanceof GraphicsGradientFill) graphics.__lineGradientStyle(...gradientOf(fill));
  else if (fill instanceof GraphicsBitmapFill && fill.bitmapData)
    graphics.__lineBitmapStyle(fill.bitmapData, fill.matrix && fill.matrix.clone(), fill.repeat, fill.smooth);
  else if (fill instanceof GraphicsShaderFill)
    graphics.__lineShaderStyle(fill.shader, fill.matrix && fill.matrix.clone());
}

/** A path ends at the next fill. A line style inside it comes before it. */
export function readGraphicsData(commands: any[]): Vector<IGraphicsData> {
  const result: Vector<IGraphicsData> = new VectorIGraphicsData();
  let path: GraphicsPath | null = null;
  // The latest stroke, which is already in the result. Later commands that colour the line change
  // it there.
  let stroke: GraphicsStroke | null = null;
  const endPath = (): void => {
    if (path) result.push(path);
    path = null;
  };
  // Steps over the code and its arguments: a `MOVE_TO` at 0 has two, so the next command stands at
  // 3. A wrong length in that table would make arguments pass for codes.
  for (let i = 0; i < commands.length; i += 1 + command.ARGUMENTS_LENGTH[commands[i]]!) {
    const code: int = commands[i];
    // Commands with fewer than eight arguments leave the rest undefined. The copy is shallow, so
    // arrays, matrices and bitmaps in the result are the same objects as in the commands.
    const args = commands.slice(i + 1, i + 1 + command.ARGUMENTS_LENGTH[code]!) as [
      any,
      any,
      any,
      any,
      any,
      any,
      any,
      any,
    ];
    const [a, b, c, d, e, f] = args;
    switch (code) {
      case command.BEGIN_FILL:
        endPath();
        result.push(new GraphicsSolidFill(a, b));
        break;
      case command.BEGIN_GRADIENT_FILL:
        endPath();
        result.push(new GraphicsGradientFill(...args));
        break;
      case command.BEGIN_BITMAP_FILL:
        endPath();
        result.push(new GraphicsBitmapFill(a, b, c, d));
        break;
      case command.END_FILL:
        // Without a path there is nothing to end, so no end fill is given either.
        if (path) result.push(path, new GraphicsEndFill());
        path = null;
        break;
      case command.LINE_STYLE: {
        const [thickness, color, alpha, ...shape] = args;
        // The five values after the alpha have the same order as the constructor's parameters, and
        // the colour moves into a fill. The open path is pushed later, and so the stroke lands
        // before it.
        result.push((stroke = new GraphicsStroke(thickness, ...shape, new GraphicsSolidFill(color, alpha))));
        break;
      }
      case command.LINE_GRADIENT_STYLE:
        // Takes the place of the solid fill that the line style brought. Without a line style
        // before it, the command is dropped.
        if (stroke) stroke.fill = new GraphicsGradientFill(...args);
        break;
      case command.LINE_BITMAP_STYLE:
        if (stroke) stroke.fill = new GraphicsBitmapFill(a, b, c, d);
        break;
      case command.MOVE_TO:
        // The first drawing command after a fill opens a new path, and later ones add to it.
        (path ??= new GraphicsPath()).moveTo(a, b);
        break;
      case command.LINE_TO:
        (path ??= new GraphicsPath()).lineTo(a, b);
        break;
      case command.CURVE_TO:
        (path ??= new GraphicsPath()).curveTo(a, b, c, d);
        break;
      case command.CUBIC_CURVE_TO:
        (path ??= new GraphicsPath()).cubicCurveTo(a, b, c, d, e, f);
        break;
    }
  }
  // A path still open at the end is closed as if the fill had been ended: a fill, a move and a
  // line give a solid fill, a path and an end fill.
  if (path) result.push(path, new GraphicsEndFill());
  return result;
}
