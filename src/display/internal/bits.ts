/** Bits of `_dirty`: what has changed since the object was drawn last. */
export const DIRTY_REDRAW = 1;
/** The matrix, or the place in the tree: the derived matrices are out of date. */
export const DIRTY_TRANSFORM = 2;
/** The matrix was changed in a way that counts as animation. */
export const DIRTY_MATRIX_ANIM = 4;
/** Children, graphics, filters, mask, blend mode, scale or rotation. */
export const DIRTY_CONTENT = 8;
export const DIRTY_PARENT = 16;
/** The bitmap cache must be built again. The one bit that outlives a drawn frame. */
export const DIRTY_CACHE = 32;

/** Bits of `__drawable`. Above `DRAWABLE_PREDRAWN` there is something to draw. */
export const DRAWABLE_PREDRAWN = 1;
export const DRAWABLE_GRAPHICS = 2;
export const DRAWABLE_CONTENT = 4;
/** Something below reads what has been drawn before it. */
export const DRAWABLE_BACK_BUFFER = 8;

/** Bits of `__edited`: what code has set and the timeline must leave alone. */
export const EDITED_VISIBLE = 2;
export const EDITED_BLEND_MODE = 8;
export const EDITED_COLOR = 16;
export const EDITED_MATRIX = 32;

/** Values of `__disableDraw`. */
export const DRAWN = 0;
/** Hidden, and neither predrawn. */
export const HIDDEN = 1;
/** Hidden since the last frame: predrawn once more, so that the parent notices. */
export const HIDING = 2;

/** Scope flags of the first pass, beside the levels 0 to 2: the animation counters have been kept already. */
export const SCOPE_NO_COUNTERS = 4;
/** Flags below this prepare what is drawn directly. */
export const SCOPE_RESOURCES = 1;
/** Flags below this prepare bitmap caches. */
export const SCOPE_CACHES = 2;

/** For `__restsFrom`: above all levels. */
export const NEVER = 3;
