import type { BitmapData } from '../bitmap/BitmapData';

/** Images that were drawn one after the other: those of a display object and all below it, or of some neighbours. */
export class ImageRun {
  /** The picture for which they were drawn; -1 when they can't be drawn again as they are. */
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

  /** The screen's picture in which they can be moved; -1 for none. */
  placedIn: int = -1;
  /** Some of them look different when their object begins to move, comes to rest or is scaled. */
  changesInMotion: boolean = false;

  /** The last pass before which they were moved. */
  movedFor: int = -1;

  // The renderer's counters when the run began.
  breaks: int = 0;
  strays: int = 0;
  motionImages: int = 0;
}
