import type { Rectangle } from '../../core/geom/Rectangle';

/** Something that a movie can place: its number there, and its box in pixels where it has one. */
export interface Character {
  readonly id: uint;
  readonly bounds?: Rectangle;
}
