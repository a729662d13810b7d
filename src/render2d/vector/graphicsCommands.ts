/**
 * A drawing is one flat list: the code of each command, followed by its arguments. Coordinates are pixels of the object that
 * shows the drawing.
 */

/** color, alpha */
export const BEGIN_FILL = 0;
/** type, colors, alphas, ratios, matrix or null, spread method, interpolation method, focal point ratio */
export const BEGIN_GRADIENT_FILL = 1;
/** bitmap, matrix or null, repeat, smooth */
export const BEGIN_BITMAP_FILL = 2;
/** thickness (NaN: no line), color, alpha, pixel hinting, scale mode, caps, joints, miter limit */
export const LINE_STYLE = 3;
/** As for the gradient fill. Like the next one, it only colours the lines of the line style before it. */
export const LINE_GRADIENT_STYLE = 4;
/** As for the bitmap fill. */
export const LINE_BITMAP_STYLE = 5;
/** x, y */
export const MOVE_TO = 6;
/** x, y */
export const LINE_TO = 7;
/** control x and y, x, y */
export const CURVE_TO = 8;
/** two controls' x and y, x, y */
export const CUBIC_CURVE_TO = 9;
export const END_FILL = 10;

/** By code. The next command stands one slot further than that. */
export const ARGUMENTS_LENGTH: readonly int[] = [2, 8, 4, 8, 8, 4, 2, 2, 4, 6, 0];

export const commandCodes = {
  BEGIN_FILL,
  BEGIN_GRADIENT_FILL,
  BEGIN_BITMAP_FILL,
  LINE_STYLE,
  LINE_GRADIENT_STYLE,
  LINE_BITMAP_STYLE,
  MOVE_TO,
  LINE_TO,
  CURVE_TO,
  CUBIC_CURVE_TO,
  END_FILL,
};
