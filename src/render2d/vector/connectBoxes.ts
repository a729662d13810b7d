import type { FillBox } from './PathAnalyzer';

/** Edges that lie less than twice this apart touch. In pixels of the canvas. */
const DISTANCE = 0.095;
/** A fill smaller than this does not grow: it would be seen. */
const SMALLEST = 8;
/** Each box is compared with all before it. */
const MOST = 512;

/** Whether two ranges overlap or nearly do. */
const meet = (min1: number, max1: number, min2: number, max2: number, distance: number): boolean =>
  Math.max(min1, min2) - Math.min(max1, max2) < 2 * distance;

/** Tells each box how far its sides are from the earlier boxes that they touch. The scales are those of the canvas. */
export function connectBoxes(boxes: readonly FillBox[], scaleX: number, scaleY: number): void {
  for (const box of boxes) box.free();
  if (boxes.length > MOST) return;
  const dx = DISTANCE / scaleX;
  const dy = DISTANCE / scaleY;
  const isThin = (box: FillBox): boolean => box.width <= dx || box.height <= dy;
  for (let i = 1; i < boxes.length; i++) {
    const box = boxes[i]!;
    if (isThin(box)) continue;
    const growsX = box.width >= SMALLEST / scaleX;
    const growsY = box.height >= SMALLEST / scaleY;
    for (let j = 0; j < i; j++) {
      const other = boxes[j]!;
      if (isThin(other)) continue;
      // The first box that a side touches counts.
      if (growsX && meet(box.yMin, box.yMax, other.yMin, other.yMax, dy)) {
        if (Number.isNaN(box.left) && Math.abs(box.xMin - other.xMax) < 2 * dx) box.left = box.xMin - other.xMax;
        if (Number.isNaN(box.right) && Math.abs(box.xMax - other.xMin) < 2 * dx) box.right = other.xMin - box.xMax;
      }
      if (growsY && meet(box.xMin, box.xMax, other.xMin, other.xMax, dx)) {
        if (Number.isNaN(box.top) && Math.abs(box.yMin - other.yMax) < 2 * dy) box.top = box.yMin - other.yMax;
        if (Number.isNaN(box.bottom) && Math.abs(box.yMax - other.yMin) < 2 * dy) box.bottom = other.yMin - box.yMax;
      }
    }
  }
}
