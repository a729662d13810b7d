import { Rectangle } from '../../core/geom/Rectangle';
import type { BitmapData } from '../bitmap/BitmapData';

/** Quads that are drawn together. */
export class QuadBatch {
  /** The number of the first one, which is the unit square. The images follow it. */
  start: int = 0;
  /** How many images there are. */
  quads: int = 0;
  /** Holds all images: the renderer's atlas, or one of glyphs. */
  source: BitmapData | null = null;
  /** Null for the screen. */
  target: BitmapData | null = null;
  blendMode: int = -1;
  readonly clip = new Rectangle();
  smoothing: boolean = false;
  /** There are smoothed and unsmoothed images. */
  isMixed: boolean = false;
  /** What their colour transforms need. */
  colors: int = 0;

  /** @internal Begins empty, for images like those of another batch. */
  __takeOver({ source, target, blendMode, clip, smoothing }: QuadBatch): this {
    this.quads = this.colors = 0;
    this.isMixed = false;
    this.source = source;
    this.target = target;
    this.blendMode = blendMode;
    this.clip.__copyFrom(clip);
    this.smoothing = smoothing;
    return this;
  }
}
