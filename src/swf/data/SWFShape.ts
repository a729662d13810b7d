/*
 * Reads an outline from bit-packed records, writes it back and draws it. Reading and writing walk
 * the records in order and carry along the bit widths of the style numbers, which a record with
 * new styles replaces. Drawing first has the shared `ShapePath` sort the records into edges by
 * style, keeps the result, and then feeds it to an exporter through a `Pen`. Records that change
 * after the first drawing show only once `clearPaths` has dropped the kept edges. The subclass
 * puts lists of styles in front of the same records.
 */
import { as3 } from '../../kernel/class';
import { GradientType } from '../../render2d/vector/GradientType';
import { DefaultShapeExporter } from '../exporters/DefaultShapeExporter';
import type { IShapeExporter } from '../exporters/IShapeExporter';
import type { SWFData } from '../SWFData';
import { GradientInterpolationMode, GradientSpreadMode, LineCapsStyle, LineJointStyle } from './constants';
import { CurvedEdge, StraightEdge } from './edges';
import { FillType, isBitmap, isGradient, isSolid } from './fillTypes';
import type { SWFLineStyle } from './lineStyles';
import { ShapePath } from './ShapePath';
import {
  NEW_STYLES,
  printStyles,
  styles,
  SWFShapeRecord,
  SWFShapeRecordCurvedEdge,
  SWFShapeRecordEnd,
  SWFShapeRecordStraightEdge,
  SWFShapeRecordStyleChange,
} from './shapeRecords';
import type { SWFFillStyle } from './SWFFillStyle';

/** The bits that the end of a list takes. */
const END_BITS = 6;

/** An outline without styles of its own: a glyph, or one side of a morph. */
export class SWFShape {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShape', {
      lazy: { sHelperRecordEnd: () => new SWFShapeRecordEnd(), sHelperShapePath: () => new ShapePath() },
    });
  }

  /** Every list that was read ends with this one. */
  declare static readonly sHelperRecordEnd: SWFShapeRecordEnd;
  /**
   * One builder serves all shapes: `createEdgePaths` empties it at the start and runs through
   * without a pause, so no two shapes are in it at once.
   */
  declare static readonly sHelperShapePath: ShapePath;

  records: SWFShapeRecord[] = [];
  fillStyles: SWFFillStyle[] = [];
  lineStyles: SWFLineStyle[] = [];
  /** The edges of each group of fills and of lines, until `clearPaths`. */
  _fillPaths: StraightEdge[][] | null = null;
  /**
   * Runs parallel to `_fillPaths`: each group adds one list to both, if need be an empty one, so
   * that one index fits both.
   */
  _linePaths: StraightEdge[][] | null = null;
  /** The styles that the edges refer to: the shape's own, and those that its records bring. */
  private _allFillStyles: SWFFillStyle[] = [];
  /**
   * Style number n is entry n - 1, and 0 is no style. If the shape has 3 line styles and a record
   * brings 2 more, number 1 after that record becomes 4, which is entry 3 here.
   */
  private _allLineStyles: SWFLineStyle[] = [];
  /**
   * How many stored units make one drawn unit: with 20, a stored 200 is drawn at 10.
   */
  _unitDivisor: number;

  constructor(data: SWFData | null = null, level: uint = 1, unitDivisor: number = 20) {
    this._unitDivisor = unitDivisor;
    if (data) this.parse(data, level);
  }

  parse(data: SWFData, level: uint = 1): void {
    data.bitsPending = 0;
    // The fill width stands before the line width, so it has to be read in a statement of its own
    // before the call below reads the other.
    const fillBits = data.readBits(4);
    this.readShapeRecords(data, fillBits, data.readBits(4), level);
  }

  publish(data: SWFData, level: uint = 1): void {
    // Both widths are needed before the first record is written, so the records are searched for
    // their highest numbers up front.
    const fillBits = data.calculateMaxBits(false, [this.getMaxFillStyleIndex()]);
    const lineBits = data.calculateMaxBits(false, [this.getMaxLineStyleIndex()]);
    data.bitsPending = 0;
    data.writeUB(4, fillBits);
    data.writeUB(4, lineBits);
    this.writeShapeRecords(data, fillBits, lineBits, level);
  }

  /** The highest number that the first width must hold: later ones come with widths of their own. */
  getMaxFillStyleIndex(): uint {
    return this.__maxIndex(({ fillStyle0, fillStyle1 }) => Math.max(fillStyle0, fillStyle1));
  }

  getMaxLineStyleIndex(): uint {
    return this.__maxIndex(({ lineStyle }) => lineStyle);
  }

  private __maxIndex(indexOf: (change: SWFShapeRecordStyleChange) => uint): uint {
    let max = 0;
    for (const record of this.records) {
      if (!(record instanceof SWFShapeRecordStyleChange)) continue;
      max = Math.max(max, indexOf(record));
      // Left only after the record has been counted, because its own numbers are still written in
      // the old widths. With fills 1 and 3, then new styles together with fill 2, then fill 9, the
      // result is 3, and the 9 is never looked at.
      if (record.states & NEW_STYLES) break;
    }
    return max;
  }

  /** @internal */
  readShapeRecords(data: SWFData, fillBits: uint, lineBits: uint, level: uint = 1): void {
    const { records } = this;
    // A list without an end ends with its tag.
    while (data.position < data.tagEnd || data.bitsPending >= END_BITS) {
      // A leading 1 is an edge. A leading 0 is a style change, or the end if the five bits after
      // it are 0 too.
      if (data.readBits(1) === 1) {
        const isStraight = data.readBits(1) === 1;
        // The width is stored less 2: a stored 3 means numbers of 5 bits.
        const width = data.readBits(4) + 2;
        records.push(
          isStraight ? new SWFShapeRecordStraightEdge(data, width) : new SWFShapeRecordCurvedEdge(data, width),
        );
        continue;
      }
      const states = data.readBits(5);
      if (states === 0) break;
      const change = new SWFShapeRecordStyleChange(data, states, fillBits, lineBits, level);
      records.push(change);
      // The new widths count from the next record on; this one was read with the old ones.
      if (states & NEW_STYLES) {
        fillBits = change.numFillBits;
        lineBits = change.numLineBits;
      }
    }
    // Added even if the data ran out first: `createEdgePaths` hands over its last group only when
    // it meets an end.
    records.push(SWFShape.sHelperRecordEnd);
  }

  /** @internal */
  writeShapeRecords(data: SWFData, fillBits: uint, lineBits: uint, level: uint = 1): void {
    const { records } = this;
    // The end goes into the shape's own list, so a second call finds it there and adds no other.
    // An empty list gets one as well.
    if (!(records[records.length - 1] instanceof SWFShapeRecordEnd)) records.push(new SWFShapeRecordEnd());
    for (const record of records) {
      if (record instanceof SWFShapeRecordStyleChange) {
        // Without a state it says nothing, and would read back as the list's end.
        if (record.states === 0) continue;
        data.writeUB(1, 0);
        data.writeUB(5, record.states);
        data.writeSTYLECHANGERECORD(record, fillBits, lineBits, level);
        // Follows the same rule as reading: the record itself goes out in the old widths, and what
        // comes after it in the new.
        if (record.states & NEW_STYLES) {
          fillBits = record.numFillBits;
          lineBits = record.numLineBits;
        }
      } else if (record.isEdgeRecord) {
        data.writeUB(1, 1);
        data.writeUB(1, record.type === SWFShapeRecord.TYPE_STRAIGHTEDGE ? 1 : 0);
        record.publish(data, level);
      } else data.writeUB(END_BITS, 0);
    }
  }

  toString(indent: uint = 0): string {
    const records = this.records.map(
      (record, index) => `\n${' '.repeat(indent + 2)}[${index}] ${record.toString(indent + 2)}`,
    );
    return `\n${' '.repeat(indent)}ShapeRecords:${records.join('')}`;
  }

  // Drawing

  /** Draws the shape: group by group, first all fills and then all lines, each style once. */
  exportShape(exporter: IShapeExporter | null = null): void {
    if (!this._fillPaths || !this._linePaths) this.__buildPaths();
    const target = exporter ?? new DefaultShapeExporter();
    target.beginShape();
    for (let group = 0; group < this._fillPaths!.length; group++) {
      this.exportFillPath(this._fillPaths![group]!, target);
      this.exportLinePath(this._linePaths![group]!, target);
    }
    target.endShape();
  }

  private __buildPaths(): void {
    // Building adds the styles that records bring, so it gets lists of its own.
    this._allFillStyles = this.fillStyles.slice();
    this._allLineStyles = this.lineStyles.slice();
    const fillPaths: StraightEdge[][] = [];
    const linePaths: StraightEdge[][] = [];
    SWFShape.sHelperShapePath.createEdgePaths(
      this.records,
      this._allFillStyles,
      fillPaths,
      this._allLineStyles,
      linePaths,
    );
    // Kept only once both lists are complete, so a build that throws leaves nothing behind and the
    // next drawing builds anew.
    this._fillPaths = fillPaths;
    this._linePaths = linePaths;
  }

  /**
   * Gives the edges back to their pool, so nobody may hold on to them afterwards. The next
   * `exportShape` builds them again.
   */
  clearPaths(): void {
    if (this._fillPaths) this.edges2PoolIterate(this._fillPaths);
    if (this._linePaths) this.edges2PoolIterate(this._linePaths);
    this._fillPaths = null;
    this._linePaths = null;
  }

  edges2Pool(edges: readonly StraightEdge[]): void {
    for (const edge of edges) edge.__release();
  }

  edges2PoolIterate(lists: Iterable<readonly StraightEdge[]>): void {
    for (const list of lists) this.edges2Pool(list);
  }

  /** @internal */
  exportFillPath(path: readonly StraightEdge[], exporter: IShapeExporter): void {
    // Expects the edges sorted by fill, as `ShapePath` leaves them; otherwise a fill would be
    // begun more than once. No edge here has fill 0, since runs without a fill are not collected.
    if (path.length === 0) return;
    exporter.beginFills();
    const pen = new Pen(exporter, this._unitDivisor);
    let current = 0;
    for (const edge of path) {
      if (edge.fillStyleIdx !== current) {
        // Before the first fill there is none to end.
        if (current !== 0) exporter.endFill();
        current = edge.fillStyleIdx;
        // Each fill needs a move of its own, even if it begins at the very point where the one
        // before ended.
        pen.lift();
        beginFill(exporter, this._allFillStyles[current - 1]);
      }
      pen.draw(edge);
    }
    // The loop ends a fill only when another follows, so the last one is still open here.
    exporter.endFill();
    exporter.endFills();
  }

  /** @internal */
  exportLinePath(path: readonly StraightEdge[], exporter: IShapeExporter): void {
    if (path.length === 0) return;
    exporter.beginLines();
    const pen = new Pen(exporter, this._unitDivisor);
    let current = 0;
    // Follows the last style that was found; a number without a style leaves it as it was.
    let mayClose = true;
    for (const edge of path) {
      if (edge.lineStyleIdx !== current) {
        current = edge.lineStyleIdx;
        pen.lift();
        const style = this._allLineStyles[current - 1];
        if (style) mayClose = !style.noClose;
        beginLine(exporter, style, this._unitDivisor);
      }
      pen.draw(edge);
    }
    // Compares the end of the last edge with the start of the first, across all styles of the
    // group. Edges from (0, 0) by (100, 0) and (100, 100) back to (0, 0) count as closed, unless
    // the last style has `noClose`.
    exporter.endLines(mayClose && pen.isAt(path[0]!.fromX, path[0]!.fromY));
  }
}

/** Follows edges, and moves where one does not begin at the end of the one before. */
class Pen {
  /**
   * NaN equals nothing, not even itself, so the first edge is sure to cause a move.
   */
  private x = NaN;
  private y = NaN;

  constructor(
    private readonly exporter: IShapeExporter,
    private readonly unit: number,
  ) {}

  lift(): void {
    // One coordinate is enough, because `isAt` needs both to match.
    this.x = NaN;
  }

  isAt(x: int, y: int): boolean {
    return this.x === x && this.y === y;
  }

  draw(edge: StraightEdge): void {
    const { exporter, unit } = this;
    const { fromX, fromY, toX, toY } = edge;
    // Compared in stored whole units, before the division, so that rounding cannot tear apart
    // edges that join.
    if (!this.isAt(fromX, fromY)) exporter.moveTo(fromX / unit, fromY / unit);
    if (edge instanceof CurvedEdge)
      exporter.curveTo(edge.controlX / unit, edge.controlY / unit, toX / unit, toY / unit);
    else exporter.lineTo(toX / unit, toY / unit);
    this.x = toX;
    this.y = toY;
  }
}

/**
 * The unsigned shift keeps the result positive when the top bit is set: 0x80ff0000 gives 128 /
 * 255, about 0.5.
 */
const opacity = (color: uint): number => (color >>> 24) / 255;

function beginFill(exporter: IShapeExporter, style: SWFFillStyle | undefined): void {
  // Glyphs have no styles: they are black.
  if (!style) exporter.beginFill(0, 1);
  else if (isSolid(style)) exporter.beginFill(style.rgb & 0xffffff, opacity(style.rgb));
  else if (isGradient(style)) exporter.beginGradientFill(...gradientOf(style));
  else if (isBitmap(style)) {
    // Two independent choices: the rough repeating type repeats but is not smoothed, the clipped
    // type is smoothed but does not repeat.
    const repeats = style.type === FillType.REPEATING_BITMAP || style.type === FillType.ROUGH_REPEATING_BITMAP;
    const isSmooth = style.type === FillType.REPEATING_BITMAP || style.type === FillType.CLIPPED_BITMAP;
    exporter.beginBitmapFill(style.bitmapId, style.bitmapMatrix, repeats, isSmooth);
  }
}

/** New lists at every call: the drawing keeps them. */
function gradientOf({ type, gradient, gradientMatrix }: SWFFillStyle): Parameters<IShapeExporter['beginGradientFill']> {
  // Colors, opacities and ratios become parallel lists, in which the same index means the same
  // stop. Any type but the linear one goes out as radial.
  const { records, spreadMode, interpolationMode, focalPoint } = gradient!;
  return [
    type === FillType.LINEAR ? GradientType.LINEAR : GradientType.RADIAL,
    records.map(({ color }) => color),
    records.map(({ color }) => opacity(color)),
    records.map(({ ratio }) => ratio),
    gradientMatrix,
    GradientSpreadMode.toString(spreadMode),
    GradientInterpolationMode.toString(interpolationMode),
    focalPoint,
  ];
}

function beginLine(exporter: IShapeExporter, style: SWFLineStyle | undefined, unit: number): void {
  if (!style) {
    // A width of NaN switches the line off, so these edges are passed on without being stroked.
    exporter.lineStyle(NaN);
    return;
  }
  const { width, color, noHScaleFlag, noVScaleFlag, hasFillFlag, fillType } = style;
  exporter.lineStyle(
    width / unit,
    color & 0xffffff,
    opacity(color),
    style.pixelHintingFlag,
    noHScaleFlag ? (noVScaleFlag ? 'none' : 'horizontal') : noVScaleFlag ? 'vertical' : 'normal',
    LineCapsStyle.toString(style.startCapsStyle),
    LineCapsStyle.toString(style.endCapsStyle),
    LineJointStyle.toString(style.jointStyle),
    style.miterLimitFactor,
  );
  // Must come after `lineStyle`, since it replaces the color of the line that was just set. A line
  // with any other kind of fill keeps its plain color.
  if (hasFillFlag && fillType && isGradient(fillType)) exporter.lineGradientStyle(...gradientOf(fillType));
}

/** An outline with the styles it begins with: the body of a shape. */
export class SWFShapeWithStyle extends SWFShape {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFShapeWithStyle');
  }

  /**
   * The base constructor calls this before fields of this class would get their start values, so a
   * field declared here with an initializer would lose what was read. The styles stand in front of
   * the index widths and must be read first.
   */
  parse(data: SWFData, level: uint = 1): void {
    styles.read(this, data, level, 0);
    super.parse(data, level);
  }

  /**
   * Has to keep the order of `parse`: styles, then widths and records.
   */
  publish(data: SWFData, level: uint = 1): void {
    styles.write(this, data, level, 0);
    super.publish(data, level);
  }

  toString(indent: uint = 0): string {
    return printStyles(this, indent) + super.toString(indent);
  }
}
