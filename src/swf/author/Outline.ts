import { Error } from '../../kernel/errors';
import { LineCapsStyle, LineJointStyle } from '../data/constants';
import type { SWFLineStyle2 } from '../data/lineStyles';
import {
  FILL_0,
  FILL_1,
  LINE,
  MOVE,
  SWFShapeRecordCurvedEdge,
  SWFShapeRecordStraightEdge,
  SWFShapeRecordStyleChange,
  type SWFShapeRecord,
} from '../data/shapeRecords';
import type { SWFFillStyle } from '../data/SWFFillStyle';
import { SWFRectangle } from '../data/SWFRectangle';
import type { Character } from './Character';
import { bitmap, toFill, toLine, type LineOptions, type Paint, type Point } from './styles';

/** A quarter of a circle as two curves: how far their control points lie along the sides, and where they meet. */
export const EIGHTH = Math.tan(Math.PI / 8);
export const DIAGONAL = Math.SQRT1_2;

export const twips = (pixels: number): int => Math.round(pixels * 20);

/** The lowest and the highest value that a curve reaches on one axis. */
export function reachOf(from: number, control: number, to: number): readonly number[] {
  const t = (from - control) / (from - 2 * control + to);
  if (!(t > 0 && t < 1)) return [from, to];
  return [from, to, (1 - t) * (1 - t) * from + 2 * t * (1 - t) * control + t * t * to];
}

/** How far a line reaches beyond its path: corners and square ends more than its sides. */
function reachOfLine({ width, startCapsStyle, jointStyle, miterLimitFactor }: SWFLineStyle2): number {
  const corner = jointStyle === LineJointStyle.MITER ? miterLimitFactor : 1;
  const end = startCapsStyle === LineCapsStyle.SQUARE ? Math.SQRT2 : 1;
  return (width / 2) * Math.max(corner, end);
}

/**
 * Draws an outline, in pixels. What is drawn later lies above:
 *
 *     movie.shape(pen => pen.fill(0x336622).ellipse(0, 0, 40, 12).fill(null).line(2, 0x223311).moveTo(0, 6).lineTo(40, 6));
 */
export class Outline {
  readonly records: SWFShapeRecord[] = [];
  readonly fillStyles: SWFFillStyle[] = [];
  readonly lineStyles: SWFLineStyle2[] = [];

  /** The pen, and where it began the contour. */
  private x: int = 0;
  private y: int = 0;
  private startX: int = 0;
  private startY: int = 0;
  private fillIndex: uint = 0;
  private lineIndex: uint = 0;
  /** What the next edge must say first. */
  private pending: uint = 0;
  /** There are lines, above which the next fill must lie. */
  private hasLines = false;
  private readonly points: { x: number[]; y: number[]; reach: number[] } = { x: [], y: [], reach: [] };

  /** Fills what is drawn from now on; null ends it. Each contour is closed. */
  fill(paint: Paint | null): this {
    this.close();
    if (paint !== null && this.hasLines) this.beginLayer();
    this.fillIndex = paint === null ? 0 : this.fillStyles.push(toFill(paint));
    this.startX = this.x;
    this.startY = this.y;
    this.pending |= FILL_0;
    return this;
  }

  /** Draws lines from now on; null ends it. */
  line(width: number | null, paint: Paint = 0, options?: LineOptions): this {
    this.lineIndex = width === null ? 0 : this.lineStyles.push(toLine(width, paint, options));
    this.pending |= LINE;
    return this;
  }

  moveTo(x: number, y: number): this {
    this.close();
    this.x = this.startX = twips(x);
    this.y = this.startY = twips(y);
    this.pending |= MOVE;
    return this;
  }

  lineTo(x: number, y: number): this {
    const edge = new SWFShapeRecordStraightEdge();
    edge.deltaX = twips(x) - this.x;
    edge.deltaY = twips(y) - this.y;
    edge.vertLineFlag = edge.deltaX === 0;
    edge.generalLineFlag = edge.deltaX !== 0 && edge.deltaY !== 0;
    return this.draw(edge, twips(x), twips(y));
  }

  /** A quadratic curve. */
  curveTo(controlX: number, controlY: number, x: number, y: number): this {
    const edge = new SWFShapeRecordCurvedEdge();
    edge.controlDeltaX = twips(controlX) - this.x;
    edge.controlDeltaY = twips(controlY) - this.y;
    edge.anchorDeltaX = twips(x) - twips(controlX);
    edge.anchorDeltaY = twips(y) - twips(controlY);
    return this.draw(edge, twips(x), twips(y), twips(controlX), twips(controlY));
  }

  /** Goes back to where the contour began, if it is filled. */
  close(): this {
    if (this.fillIndex && !(this.pending & FILL_0) && (this.x !== this.startX || this.y !== this.startY))
      this.lineTo(this.startX / 20, this.startY / 20);
    return this;
  }

  rect(x: number, y: number, width: number, height: number): this {
    return this.polygon([x, y], [x + width, y], [x + width, y + height], [x, y + height]);
  }

  polygon(...points: readonly Point[]): this {
    const first = points[0]!;
    this.moveTo(...first);
    for (const point of points.slice(1)) this.lineTo(...point);
    return this.lineTo(...first);
  }

  /** The ellipse within a box. */
  ellipse(x: number, y: number, width: number, height: number): this {
    const [rx, ry] = [width / 2, height / 2];
    const at = (dx: number, dy: number): Point => [x + rx + rx * dx, y + ry + ry * dy];
    this.moveTo(...at(1, 0));
    for (let quarter = 0; quarter < 4; quarter++) {
      const turn = (dx: number, dy: number): Point => [at(dx, dy), at(-dy, dx), at(-dx, -dy), at(dy, -dx)][quarter]!;
      this.curveTo(...turn(1, EIGHTH), ...turn(DIAGONAL, DIAGONAL));
      this.curveTo(...turn(EIGHTH, 1), ...turn(0, 1));
    }
    return this;
  }

  circle(x: number, y: number, radius: number): this {
    return this.ellipse(x - radius, y - radius, 2 * radius, 2 * radius);
  }

  /** A closed soft form that the points pull outwards, without corners. */
  blob(...points: readonly Point[]): this {
    const halfway = ([ax, ay]: Point, [bx, by]: Point): Point => [(ax + bx) / 2, (ay + by) / 2];
    this.moveTo(...halfway(points[points.length - 1]!, points[0]!));
    points.forEach((point, i) => this.curveTo(...point, ...halfway(point, points[(i + 1) % points.length]!)));
    return this;
  }

  /** A picture in its own size. */
  picture(picture: Character, x: number = 0, y: number = 0): this {
    const { bounds } = picture;
    if (!bounds) throw new Error(`Character ${picture.id} is no picture.`);
    const fill = bitmap(picture, { repeats: false });
    fill.bitmapMatrix!.__translate(x, y);
    return this.fill(fill).rect(x, y, bounds.width, bounds.height).fill(null);
  }

  /** The box of all edges; with their lines, or without. */
  bounds(withLines: boolean): SWFRectangle {
    const { x, y, reach } = this.points;
    const side = (values: readonly number[], sign: number): int =>
      Math.ceil(
        values.reduce((most, value, i) => Math.max(most, sign * value + (withLines ? reach[i]! : 0)), -Infinity),
      );
    if (x.length === 0) return new SWFRectangle().__setTwips(0, 0, 0, 0);
    return new SWFRectangle().__setTwips(-side(x, -1), side(x, 1), -side(y, -1), side(y, 1));
  }

  private draw(edge: SWFShapeRecord, x: int, y: int, controlX = x, controlY = y): this {
    this.changeStyle();
    const xs = reachOf(this.x, controlX, x);
    const ys = reachOf(this.y, controlY, y);
    const line = this.lineStyles[this.lineIndex - 1];
    const reach = line ? reachOfLine(line) : 0;
    for (let i = 0; i < Math.max(xs.length, ys.length); i++) {
      this.points.x.push(xs[i] ?? x);
      this.points.y.push(ys[i] ?? y);
      this.points.reach.push(reach);
    }
    if (line) this.hasLines = true;
    this.records.push(edge);
    this.x = x;
    this.y = y;
    return this;
  }

  private changeStyle(): void {
    if (this.pending === 0) return;
    const change = new SWFShapeRecordStyleChange(null, this.pending);
    if (this.pending & MOVE) {
      change.moveDeltaX = this.x;
      change.moveDeltaY = this.y;
    }
    if (this.pending & FILL_0) change.fillStyle0 = this.fillIndex;
    if (this.pending & LINE) change.lineStyle = this.lineIndex;
    this.records.push(change);
    this.pending = 0;
  }

  /** Fills lie under all lines of their layer. */
  private beginLayer(): void {
    this.records.push(new SWFShapeRecordStyleChange(null, FILL_0 | FILL_1 | LINE));
    this.pending |= FILL_0 | LINE;
    this.hasLines = false;
  }
}
