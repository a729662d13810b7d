/**
 * Finds out which drawings are nothing but rectangles and lines. Those are drawn as quads: nothing is rasterised, no texture is
 * used up, and many of them go into one batch. Panels, bars and placed bitmaps are of this kind.
 */
import type { Matrix } from '../../core/geom/Matrix';
import { Rectangle } from '../../core/geom/Rectangle';
import type { BitmapData } from '../bitmap/BitmapData';
import {
  ARGUMENTS_LENGTH,
  BEGIN_BITMAP_FILL,
  BEGIN_FILL,
  CUBIC_CURVE_TO,
  CURVE_TO,
  END_FILL,
  LINE_STYLE,
  LINE_TO,
  MOVE_TO,
} from './graphicsCommands';

/** Longer lists are not looked at. */
const LONGEST = 2048;

/** Fields of a piece: the place of its style's command, then a rectangle's edges or a line's ends. */
export const PIECE = 5;

const pieces: number[] = [];
/** The lines of the open fill. They lie above all of it. */
const lines: number[] = [];

/** The pieces in drawing order, `PIECE` numbers each, until the next call; none when the drawing is not simple. */
export function simplifyGraphics(commands: any[], isMask: boolean): readonly number[] {
  pieces.length = lines.length = 0;
  if (commands.length > LONGEST || !read(commands, isMask)) pieces.length = 0;
  return pieces;
}

function read(commands: any[], isMask: boolean): boolean {
  const NONE = -1;
  let fill = NONE;
  let line = NONE;
  let firstOfFill = 0;
  let x = 0;
  let y = 0;
  for (let i = 0; i < commands.length; i += 1 + ARGUMENTS_LENGTH[commands[i]]!) {
    switch (commands[i]) {
      case BEGIN_FILL:
      case BEGIN_BITMAP_FILL:
      case END_FILL:
        pieces.push(...lines);
        lines.length = 0;
        fill = commands[i] === END_FILL ? NONE : i;
        firstOfFill = pieces.length;
        continue;
      case LINE_STYLE:
        line = isMask || Number.isNaN(commands[i + 1]) || commands[i + 3] === 0 ? NONE : i;
        continue;
      case MOVE_TO:
        break;
      case LINE_TO:
        if (line !== NONE && !isQuadLine(commands, line)) return false;
        if (fill !== NONE) {
          if (!isRectangle(commands, i, x, y) || !addRectangle(commands, fill, firstOfFill, i, isMask)) return false;
          for (let side = 0; side < 4; side++) {
            if (line !== NONE) lines.push(line, x, y, commands[i + 1], commands[i + 2]);
            x = commands[i + 1];
            y = commands[i + 2];
            if (side < 3) i += 3;
          }
          continue;
        }
        if (line !== NONE) lines.push(line, x, y, commands[i + 1], commands[i + 2]);
        break;
      case CURVE_TO:
      case CUBIC_CURVE_TO:
        if (fill !== NONE || line !== NONE) return false;
        break;
      default:
        return false;
    }
    const end = i + ARGUMENTS_LENGTH[commands[i]]!;
    x = commands[end - 1];
    y = commands[end];
  }
  pieces.push(...lines);
  return true;
}

/** Quads of a translucent line would show where they overlap, and none has square ends. */
const isQuadLine = (commands: any[], at: int): boolean => commands[at + 3] === 1 && commands[at + 6] !== 'square';

/** Whether four lines from the pen on go round an upright rectangle. */
function isRectangle(commands: any[], at: int, x: number, y: number): boolean {
  for (let i = 0; i < 12; i += 3) if (commands[at + i] !== LINE_TO) return false;
  const [, x1, y1, , x2, y2, , x3, y3, , x4, y4] = commands.slice(at, at + 12);
  if (x4 !== x || y4 !== y) return false;
  return (y1 === y && x2 === x1 && y3 === y2 && x3 === x) || (x1 === x && y2 === y1 && x3 === x2 && y3 === y);
}

const rect = new Rectangle();

/** Adds the rectangle whose second and fourth corners are the first and third line's ends; false when quads can't show it. */
function addRectangle(commands: any[], fill: int, firstOfFill: int, at: int, isMask: boolean): boolean {
  // The second line ends opposite the pen, to which the fourth returns.
  const left = Math.min(commands[at + 4], commands[at + 10]);
  const top = Math.min(commands[at + 5], commands[at + 11]);
  const right = Math.max(commands[at + 4], commands[at + 10]);
  const bottom = Math.max(commands[at + 5], commands[at + 11]);
  if (!(left < right && top < bottom)) return true;
  // Where rectangles of one fill overlap there is a hole.
  for (let i = firstOfFill; i < pieces.length; i += PIECE)
    if (left < pieces[i + 3]! && pieces[i + 1]! < right && top < pieces[i + 4]! && pieces[i + 2]! < bottom)
      return false;
  pieces.push(fill, left, top, right, bottom);
  if (isMask || commands[fill] === BEGIN_FILL) return true;
  const [bitmap, matrix, repeat] = commands.slice(fill + 1, fill + 4) as [BitmapData, Matrix | null, boolean];
  return placeBitmap(bitmap, matrix, repeat, rect.__setTo(left, top, right - left, bottom - top)) !== undefined;
}

/** Differences below this don't show. */
const EXACT = 0.05;

const image = new Rectangle();
const region = new Rectangle();

/**
 * How a bitmap fills a rectangle: as a whole (null), with a region of it, or as a pattern. Undefined when a quad can't do it: a
 * turned bitmap that the rectangle cuts. A region is valid until the next call.
 */
export function placeBitmap(
  bitmap: BitmapData,
  matrix: Matrix | null,
  repeat: boolean,
  area: Rectangle,
): Rectangle | 'repeat' | null | undefined {
  const { a, b, c, d, tx, ty } = matrix ?? UNTOUCHED;
  image.__setTo(0, 0, bitmap._width, bitmap._height);
  if (matrix) image.__transform(image, matrix);
  const isUpright = b === 0 && c === 0;
  const fillsItsBox = isUpright || (a === 0 && d === 0);
  if (image.__equalsWithRange(area, EXACT) && (fillsItsBox || !repeat)) return null;
  if (repeat && !(isUpright && holds(image, area))) return 'repeat';
  if (!isUpright) return holds(area, image) ? null : undefined;
  image.__intersectInPlace(area);
  // A mirrored bitmap begins at the other end.
  const x = ((a < 0 ? image.x + image.width : image.x) - tx) / a;
  const y = ((d < 0 ? image.y + image.height : image.y) - ty) / d;
  return region.__setTo(x, y, image.width / Math.abs(a), image.height / Math.abs(d));
}

const UNTOUCHED = { a: 1, b: 0, c: 0, d: 1, tx: 0, ty: 0 };

const holds = (outer: Rectangle, inner: Rectangle): boolean =>
  inner.x >= outer.x - EXACT &&
  inner.y >= outer.y - EXACT &&
  inner.x + inner.width <= outer.x + outer.width + EXACT &&
  inner.y + inner.height <= outer.y + outer.height + EXACT;
