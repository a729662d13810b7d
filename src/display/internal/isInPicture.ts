import type { DisplayObjectInternal } from './DisplayObjectInternal';

/** Whether a point of the canvas lies in a picture of that size. The left and top edges are outside, the others inside. */
export function isInPicture(
  object: DisplayObjectInternal,
  x: number,
  y: number,
  width: number,
  height: number,
): boolean {
  const render = object.__getRenderTransform();
  const localX = render.__transformInverseX(x, y);
  const localY = render.__transformInverseY(x, y);
  return localX > 0 && localY > 0 && localX <= width && localY <= height;
}
