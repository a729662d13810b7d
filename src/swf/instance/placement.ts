/** What timelines and buttons do alike to the objects that they place. Each function answers the DIRTY_ bits that follow. */
import type { ColorTransform } from '../../core/geom/ColorTransform';
import { Matrix } from '../../core/geom/Matrix';
import { DIRTY_CONTENT, DIRTY_MATRIX_ANIM, DIRTY_REDRAW, DIRTY_TRANSFORM } from '../../display/internal/bits';
import type { DisplayObject } from '../../display/DisplayObject';
import type { ITag } from '../tags/ITag';
import type { TagDefineEditText } from '../tags/TagDefineText';

const EDIT_TEXT = 37;
/** An object whose alpha is not above this is not drawn. */
const VISIBLE_ALPHA = 0.01;
const textMatrix = new Matrix();

/** The code of the tag that defines what the object shows; 0 for clips and for what code has made. */
export const kindOf = (object: DisplayObject): uint => (object.__tag as ITag | null)?.type ?? 0;

export function placeMatrix(object: DisplayObject, given: Matrix): int {
  let matrix = given;
  if (kindOf(object) === EDIT_TEXT) {
    // The box of a text field need not begin at its origin.
    const { x, y } = (object.__tag as TagDefineEditText).bounds!;
    matrix = textMatrix.__copyFrom(given).__translateTransformed(x, y);
  }
  const internal = object.__internal;
  const own = internal.transform._matrix;
  if (own.__equals(matrix)) return 0;
  const isMoved = own.__equals(matrix, false);
  own.__copyFrom(matrix);
  internal.__applyTransform(1);
  return DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM | (isMoved ? 0 : DIRTY_CONTENT);
}

export function placeColors(object: DisplayObject, colors: ColorTransform): int {
  const internal = object.__internal;
  const own = internal.transform._colorTransform;
  if (own.__equals(colors)) return 0;
  const wasVisible = own.alphaMultiplier > VISIBLE_ALPHA;
  own.__copyFrom(colors);
  if (wasVisible !== own.alphaMultiplier > VISIBLE_ALPHA) internal.__setDisableDraw();
  return DIRTY_REDRAW;
}
