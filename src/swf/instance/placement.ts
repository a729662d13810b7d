import { Matrix } from '../../core/geom/Matrix';
import type { DisplayObject } from '../../display/DisplayObject';
import { DIRTY_CONTENT, DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM } from '../../display/internal/bits';
import { TagDefineEditText } from '../tags/TagDefineText';

const textMatrix = new Matrix();
const rowMatrix = new Matrix();

/** Puts an object where a timeline or a button has it. */
export function placeMatrix(object: DisplayObject, given: Matrix): void {
  let matrix = given;
  const { __tag: tag } = object;
  if (tag instanceof TagDefineEditText) {
    // The box of a text field need not begin at its origin.
    matrix = textMatrix.__copyFrom(given).__translateTransformed(tag.bounds!.x, tag.bounds!.y);
  }
  const { __place: place } = object;
  if (!place.local.__equals(matrix)) place.replaced(object.__internal.transform.__setMatrix(matrix, 1));
}

/** The same for a row of a `FrameStep`. The first object that gets there finds out scales and rotation for all others. */
export function placeRow(object: DisplayObject, rows: Float64Array, at: int): void {
  const matrix = rowMatrix.__setTo(
    rows[at]!,
    rows[at + 1]!,
    rows[at + 2]!,
    rows[at + 3]!,
    rows[at + 4]!,
    rows[at + 5]!,
  );
  const { __place: place } = object;
  const { local } = place;
  if (local.__equals(matrix)) return;
  const onlyMoved = local.__equals(matrix, false);
  local.__copyFrom(matrix);
  const internal = object.__internal;
  const scaleY = rows[at + 7]!;
  if (Number.isNaN(scaleY)) {
    internal.__applyTransform(1);
    rows[at + 6] = place.scaleX;
    rows[at + 7] = place.scaleY;
    rows[at + 8] = place.rotation;
  } else {
    place.setAxes(rows[at + 6]!, scaleY, rows[at + 8]!);
    internal.__invertScaleX = 0;
    internal.__invertScaleY = scaleY < 0 ? 1 : 0;
  }
  place.replaced(DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM | (onlyMoved ? 0 : DIRTY_CONTENT));
}
