import type { BitmapData } from '../bitmap/BitmapData';

/** Images that were drawn one after the other in one batch. */
export class ImageRun {
  /** The picture for which they were drawn; -1 when they can't be drawn again. */
  drawnIn: int = -1;
  /** The number of quads before them. */
  start: int = 0;
  count: int = 0;
  target: BitmapData | null = null;
  animated: boolean = false;
  // What they and those before them asked of the batch.
  colors: int = 0;
  smoothing: boolean = false;
  smoothingMix: boolean = false;
}
