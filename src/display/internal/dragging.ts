import { Point } from '../../core/geom/Point';
import { Rectangle } from '../../core/geom/Rectangle';
import { current } from '../../kernel/current';
import type { Sprite } from '../Sprite';
import { DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM } from './bits';

/** The one sprite that follows the pointer. All coordinates are in its parent's space. */
const drag = {
  sprite: null as Sprite | null,
  /** The sprite's origin stays on the pointer. */
  isCentred: false,
  isBounded: false,
  /** Where the origin may go. */
  bounds: new Rectangle(),
  pointer: new Point(),
  /** How far the pointer has gone beyond the bounds. It has to come back as far before the sprite moves again. */
  excess: new Point(),
};

export function startDrag(sprite: Sprite, isCentred: boolean, bounds: Rectangle | null): void {
  drag.sprite?.stopDrag();
  if (!sprite.parent) return;
  drag.sprite = sprite;
  drag.isCentred = isCentred;
  drag.isBounded = bounds !== null;
  if (bounds) {
    const { x, y, width, height } = bounds;
    drag.bounds.__setTo(Math.min(x, x + width), Math.min(y, y + height), Math.abs(width), Math.abs(height));
  }
  drag.excess.__identity();
  sprite.parent.__globalToLocal__world(current.stage!.__canvasMouse, drag.pointer);
  updateDrag(1);
}

export function stopDrag(): void {
  drag.sprite = null;
}

/** Moves the dragged sprite after the pointer; with `force` also when the pointer has not moved. */
export function updateDrag(force: int): void {
  const { sprite, pointer, bounds } = drag;
  if (!sprite) return;
  if (!sprite.parent) {
    sprite.stopDrag();
    return;
  }
  const now = sprite.parent.__globalToLocal__world(current.stage!.__canvasMouse, Point.__pool.get());
  const dx = now.x - pointer.x;
  const dy = now.y - pointer.y;
  if (force || dx !== 0 || dy !== 0) {
    const matrix = sprite.__internal.transform._matrix;
    let x = drag.isCentred ? now.x : matrix.tx + dx;
    let y = drag.isCentred ? now.y : matrix.ty + dy;
    if (drag.isBounded) {
      x = keepWithin('x', x, dx, matrix.tx, bounds.x, bounds.x + bounds.width);
      y = keepWithin('y', y, dy, matrix.ty, bounds.y, bounds.y + bounds.height);
    }
    matrix.tx = x;
    matrix.ty = y;
    sprite.__place.replaced(DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM);
    pointer.__copyFrom(now);
  }
  Point.__pool.release(now);
}

/** The coordinate within its limits, after the pointer has moved by `delta` and the sprite stood at `before`. */
function keepWithin(axis: 'x' | 'y', target: number, delta: number, before: number, low: number, high: number): number {
  const { excess } = drag;
  let result = target;
  if (result < low || excess[axis] < 0) {
    excess[axis] += delta + before - low;
    result = low + Math.max(excess[axis], 0);
    excess[axis] = Math.min(excess[axis], 0);
  }
  if (result > high || excess[axis] > 0) {
    excess[axis] += delta + before - high;
    result = high + Math.min(excess[axis], 0);
    excess[axis] = Math.max(excess[axis], 0);
  }
  return result;
}
