import {
  MOVE,
  SWFShapeRecord,
  SWFShapeRecordCurvedEdge,
  SWFShapeRecordStraightEdge,
  SWFShapeRecordStyleChange,
} from '../data/shapeRecords';

/** A straight edge as a curve whose control point lies halfway. */
export function straightToCurve({ deltaX, deltaY }: SWFShapeRecordStraightEdge): SWFShapeRecordCurvedEdge {
  const curve = new SWFShapeRecordCurvedEdge();
  curve.controlDeltaX = Math.trunc(deltaX / 2);
  curve.controlDeltaY = Math.trunc(deltaY / 2);
  curve.anchorDeltaX = deltaX - curve.controlDeltaX;
  curve.anchorDeltaY = deltaY - curve.controlDeltaY;
  return curve;
}

const asCurve = (edge: SWFShapeRecord): SWFShapeRecordCurvedEdge =>
  edge instanceof SWFShapeRecordStraightEdge ? straightToCurve(edge) : (edge as SWFShapeRecordCurvedEdge);

/** A place in an outline, moved by its edges. */
class Pen {
  x = 0;
  y = 0;

  follow(edge: SWFShapeRecord): void {
    if (edge instanceof SWFShapeRecordStraightEdge) {
      this.x += edge.deltaX;
      this.y += edge.deltaY;
    } else if (edge instanceof SWFShapeRecordCurvedEdge) {
      this.x += edge.controlDeltaX + edge.anchorDeltaX;
      this.y += edge.controlDeltaY + edge.anchorDeltaY;
    }
  }
}

/**
 * The outline that a morph shows at a ratio. The edges of both outlines correspond one to one; style changes of either may
 * stand between them, and those of the start count.
 */
export function morphRecords(
  start: readonly SWFShapeRecord[],
  end: readonly SWFShapeRecord[],
  ratio: number,
): SWFShapeRecord[] {
  const between = (from: int, to: int): int => (from + (to - from) * ratio) | 0;
  const result: SWFShapeRecord[] = [];
  const startPen = new Pen();
  const endPen = new Pen();
  // Follows the edges alone, not the moves.
  const drawn = new Pen();

  for (let i = 0, j = 0; i < start.length && j < end.length;) {
    const from = start[i]!;
    const to = end[j]!;
    const fromChange = from instanceof SWFShapeRecordStyleChange ? from : null;
    const toChange = to instanceof SWFShapeRecordStyleChange ? to : null;
    if (fromChange || toChange) {
      if (fromChange) i++;
      if (toChange) j++;
      result.push(morphChange(fromChange, toChange));
      continue;
    }
    i++;
    j++;
    if (from.type === SWFShapeRecord.TYPE_END || to.type === SWFShapeRecord.TYPE_END) {
      result.push(from.type === SWFShapeRecord.TYPE_END ? from : to);
      break;
    }
    if (!from.isEdgeRecord || !to.isEdgeRecord) continue;
    const edge = morphEdge(from, to);
    result.push(edge);
    startPen.follow(from);
    endPen.follow(to);
    drawn.follow(edge);
  }
  return result;

  function morphEdge(from: SWFShapeRecord, to: SWFShapeRecord): SWFShapeRecord {
    if (from instanceof SWFShapeRecordStraightEdge && to instanceof SWFShapeRecordStraightEdge) {
      const edge = new SWFShapeRecordStraightEdge();
      edge.generalLineFlag = true;
      edge.deltaX = between(from.deltaX, to.deltaX);
      edge.deltaY = between(from.deltaY, to.deltaY);
      return edge;
    }
    const first = asCurve(from);
    const last = asCurve(to);
    const edge = new SWFShapeRecordCurvedEdge();
    edge.controlDeltaX = between(first.controlDeltaX, last.controlDeltaX);
    edge.controlDeltaY = between(first.controlDeltaY, last.controlDeltaY);
    edge.anchorDeltaX = between(first.anchorDeltaX, last.anchorDeltaX);
    edge.anchorDeltaY = between(first.anchorDeltaY, last.anchorDeltaY);
    return edge;
  }

  function morphChange(
    from: SWFShapeRecordStyleChange | null,
    to: SWFShapeRecordStyleChange | null,
  ): SWFShapeRecordStyleChange {
    const change = from?.clone() ?? new SWFShapeRecordStyleChange();
    let moves = false;
    for (const [pen, own] of [[startPen, from] as const, [endPen, to] as const]) {
      if (!own || !(own.states & MOVE)) continue;
      moves = true;
      pen.x = own.moveDeltaX;
      pen.y = own.moveDeltaY;
    }
    if (!moves) return change;
    change.moveDeltaX = between(startPen.x, endPen.x);
    change.moveDeltaY = between(startPen.y, endPen.y);
    if (change.moveDeltaX !== drawn.x || change.moveDeltaY !== drawn.y) change.states |= MOVE;
    return change;
  }
}
