/**
 * The logic frame that the stage is in and its rate, as the stage last told the drawing context. The ages of textures,
 * atlas entries and pooled buffers count in it.
 */
export const frame = { number: 0, rate: 60 };

/**
 * While things only move, the last picture is repeated, and nobody says anew which caches and glyphs it needs. All on show have said so
 * in the frame `toldIn` or later.
 */
export const shown = { toldIn: 0, repeatedIn: -1 };

/** The last frame in which something was needed that has said so in `usedIn`. */
export const lastNeeded = (usedIn: int): int =>
  usedIn >= shown.toldIn && usedIn < shown.repeatedIn ? shown.repeatedIn : usedIn;

/** How often the pixels of any bitmap have changed: as long as this stands still, so does what bitmaps show. */
export const pixelChanges = { count: 0 };
