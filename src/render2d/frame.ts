/**
 * The logic frame that the stage is in and its rate, as the stage last told the drawing context. The ages of textures,
 * atlas entries and pooled buffers count in it.
 */
export const frame = { number: 0, rate: 60 };

/** How often the pixels of any bitmap have changed: as long as this stands still, so does what bitmaps show. */
export const pixelChanges = { count: 0 };
