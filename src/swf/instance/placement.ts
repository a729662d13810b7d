import { Matrix } from '../../core/geom/Matrix';
import type { DisplayObject } from '../../display/DisplayObject';
import { TagDefineEditText } from '../tags/TagDefineText';

const textMatrix = new Matrix();

/** Puts an object where a timeline or a button has it. */
export function placeMatrix(object: DisplayObject, given: Matrix): void {
  let matrix = given;
  const { __tag: tag } = object;
  if (tag instanceof TagDefineEditText) {
    // The box of a text field need not begin at its origin.
    matrix = textMatrix.__copyFrom(given).__translateTransformed(tag.bounds!.x, tag.bounds!.y);
  }
  const { transform } = object.__internal;
  if (!transform._matrix.__equals(matrix)) object.__place.replaced(transform.__setMatrix(matrix, 1));
}
