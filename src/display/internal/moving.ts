import { DIRTY_CONTENT, DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM } from './bits';
import type { Place } from './Place';

/** The places that the next first pass must visit: what has moved since the last one, and what moved in that. */
export const moving = { places: [] as (Place | null)[], count: 0 };

/** Before a first pass: it finds what is awake. */
export function wakeWhatMoved(): void {
  const { places, count } = moving;
  moving.count = 0;
  for (let i = 0; i < count; i++) {
    const place = places[i]!;
    places[i] = null;
    place.isListed = false;
    place.owner._dirty |= place.news & (DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM | DIRTY_CONTENT);
    place.news = 0;
    place.owner.__wake();
  }
}
