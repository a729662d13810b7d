import { as3 } from '../../kernel/class';
import { CurvedEdge, StraightEdge } from './edges';
import type { SWFLineStyle } from './lineStyles';
import {
  FILL_0,
  FILL_1,
  LINE,
  MOVE,
  NEW_STYLES,
  SWFShapeRecord,
  type SWFShapeRecordCurvedEdge,
  type SWFShapeRecordStraightEdge,
  type SWFShapeRecordStyleChange,
} from './shapeRecords';
import { ShapeSubPath } from './ShapeSubPath';
import type { SWFFillStyle } from './SWFFillStyle';

/** The runs of each style, by the style's number. */
type EdgeMap = Map<int, ShapeSubPath[]>;

const keyOf = (x: int, y: int): number => x * 0x100000000 + y;

/**
 * Turns the steps of an outline into closed outlines for each style.
 *
 * A movie stores edges in the order in which they were drawn, with one fill on either side. So the outline of a fill lies
 * scattered over many runs, and those that have it on their second side go the other way round. Here they are turned round
 * and chained, end to start.
 */
export class ShapePath {
  static {
    as3(this, 'flash.__native.format.swf.data.etc::ShapePath');
  }

  /** The edges of the group at hand, in the order of the records. */
  path: StraightEdge[] = [];
  /** Where the run at hand begins. */
  subPathBegin: uint = 0;
  fillStyles: SWFFillStyle[] = [];
  lineStyles: SWFLineStyle[] = [];
  fillPaths: StraightEdge[][] = [];
  linePaths: StraightEdge[][] = [];

  clean(): void {
    for (const edge of this.path) edge.__release();
    this.path.length = 0;
    this.subPathBegin = 0;
  }

  /** Adds the edges of each group to `fillPaths` and `linePaths`, and the styles that records bring to the style lists. */
  createEdgePaths(
    records: readonly SWFShapeRecord[],
    fillStyles: SWFFillStyle[],
    fillPaths: StraightEdge[][],
    lineStyles: SWFLineStyle[],
    linePaths: StraightEdge[][],
  ): void {
    this.clean();
    this.fillStyles = fillStyles;
    this.lineStyles = lineStyles;
    this.fillPaths = fillPaths;
    this.linePaths = linePaths;

    const { path } = this;
    let fillMap: EdgeMap = new Map();
    let lineMap: EdgeMap = new Map();
    let x = 0;
    let y = 0;
    let fillOffset = 0;
    let lineOffset = 0;
    let fill0 = 0;
    let fill1 = 0;
    let line = 0;

    for (const record of records)
      switch (record.type) {
        case SWFShapeRecord.TYPE_STYLECHANGE: {
          const change = record as SWFShapeRecordStyleChange;
          const { states, fillStyle0, fillStyle1, lineStyle } = change;
          if (states & (MOVE | FILL_0 | FILL_1 | LINE)) this.processSubPath(line, fill0, fill1, fillMap, lineMap);
          if (states & NEW_STYLES) {
            fillOffset = fillStyles.length;
            lineOffset = lineStyles.length;
            fillStyles.push(...change.fillStyles);
            lineStyles.push(...change.lineStyles);
          }
          const choosesAll = (states & (FILL_0 | FILL_1 | LINE)) === (FILL_0 | FILL_1 | LINE);
          if (choosesAll && fillStyle0 === 0 && fillStyle1 === 0 && lineStyle === 0) {
            // No style at all begins a new group, which lies above the one before.
            this.createEdgeMap(fillMap, lineMap);
            fillMap = new Map();
            lineMap = new Map();
            fill0 = fill1 = line = 0;
          } else {
            if (states & LINE) line = lineStyle && lineStyle + lineOffset;
            if (states & FILL_0) fill0 = fillStyle0 && fillStyle0 + fillOffset;
            if (states & FILL_1) fill1 = fillStyle1 && fillStyle1 + fillOffset;
          }
          if (states & MOVE) {
            x = change.moveDeltaX;
            y = change.moveDeltaY;
          }
          break;
        }
        case SWFShapeRecord.TYPE_STRAIGHTEDGE: {
          // The delta of the axis that an edge does not move along is 0.
          const { deltaX, deltaY } = record as SWFShapeRecordStraightEdge;
          path.push(StraightEdge.__pool.get().__setTo(x, y, (x += deltaX), (y += deltaY), line, fill0));
          break;
        }
        case SWFShapeRecord.TYPE_CURVEDEDGE: {
          const { controlDeltaX, controlDeltaY, anchorDeltaX, anchorDeltaY } = record as SWFShapeRecordCurvedEdge;
          const controlX = x + controlDeltaX;
          const controlY = y + controlDeltaY;
          const edge = CurvedEdge.__pool.get() as CurvedEdge;
          const toX = controlX + anchorDeltaX;
          const toY = controlY + anchorDeltaY;
          path.push(edge.__setTo(x, y, controlX, controlY, toX, toY, line, fill0));
          x = toX;
          y = toY;
          break;
        }
        case SWFShapeRecord.TYPE_END:
          this.processSubPath(line, fill0, fill1, fillMap, lineMap);
          this.createEdgeMap(fillMap, lineMap);
          break;
      }
  }

  /** Ends the run at hand: it belongs to the fills on both sides, and to its line. */
  private processSubPath(line: int, fill0: int, fill1: int, fillMap: EdgeMap, lineMap: EdgeMap): void {
    const { subPathBegin: begin } = this;
    const end = this.path.length - 1;
    if (begin > end) return;
    if (fill0 !== 0) this.pushSubPath(fillMap, begin, end, fill0, false);
    if (fill1 !== 0) this.pushSubPath(fillMap, begin, end, fill1, true);
    if (line !== 0) this.pushSubPath(lineMap, begin, end, line, false);
    this.subPathBegin = end + 1;
  }

  private pushSubPath(map: EdgeMap, begin: uint, end: uint, style: int, isReversed: boolean): void {
    const first = this.path[begin]!;
    const last = this.path[end]!;
    const from = keyOf(first.fromX, first.fromY);
    const to = keyOf(last.toX, last.toY);
    const run = ShapeSubPath.__pool.get();
    run.__setTo(begin, end, isReversed ? to : from, isReversed ? from : to, isReversed);
    const runs = map.get(style);
    if (runs) runs.push(run);
    else map.set(style, [run]);
  }

  /** Ends a group. */
  private createEdgeMap(fillMap: EdgeMap, lineMap: EdgeMap): void {
    this.fillPaths.push(this.pushEdgeMap(fillMap));
    this.linePaths.push(this.pushEdgeMap(lineMap));
    this.clean();
  }

  /** The edges of all styles, the lowest number first. */
  private pushEdgeMap(map: EdgeMap): StraightEdge[] {
    const edges: StraightEdge[] = [];
    for (const style of [...map.keys()].sort((a, b) => a - b)) {
      const runs = map.get(style)!;
      this.appendSubPaths(edges, sortSubPaths(runs), style);
      for (const run of runs) ShapeSubPath.__pool.release(run);
    }
    return edges;
  }

  private appendSubPaths(target: StraightEdge[], runs: readonly ShapeSubPath[], style: int): void {
    const { path } = this;
    for (const { pathBegin, pathEnd, needRevert } of runs)
      if (needRevert) for (let i = pathEnd; i >= pathBegin; i--) target.push(path[i]!.reverseWithNewFillStyle(style));
      else for (let i = pathBegin; i <= pathEnd; i++) target.push(path[i]!.__clone());
  }
}

/**
 * Chains runs: each is followed by the first one that begins where it ends, else by the last one that is left. A run that
 * ends where it begins is complete, so it continues nothing.
 */
function sortSubPaths(runs: readonly ShapeSubPath[]): ShapeSubPath[] {
  if (runs.length < 2) return runs.slice();
  const byStart = new Map<number, ShapeSubPath[]>();
  // Backwards, so that the first of the runs that begin at a point is the last in its list.
  for (let i = runs.length - 1; i >= 0; i--) {
    const run = runs[i]!;
    if (run.fromLong === run.toLong) continue;
    const others = byStart.get(run.fromLong);
    if (others) others.push(run);
    else byStart.set(run.fromLong, [run]);
  }
  const chained: ShapeSubPath[] = [];
  let last = runs.length - 1;
  let current: ShapeSubPath | undefined = runs[0];
  while (current) {
    current.sorted = true;
    chained.push(current);
    const followers = byStart.get(current.toLong);
    let next = followers?.pop();
    while (next?.sorted) next = followers!.pop();
    if (!next) {
      while (last >= 0 && runs[last]!.sorted) last--;
      next = runs[last];
    }
    current = next;
  }
  return chained;
}
