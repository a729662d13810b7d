/** What the GPU layer uses of bitmaps. */

/** Pixels that a texture takes: RGBA bytes, rows from the top, packed at `_width`. */
export interface PixelSource {
  readonly _width: int;
  readonly _height: int;
  __getPixels(): Uint8Array;
}

/** A bitmap that takes the pixels of a render target. */
export interface PixelSink {
  readonly _width: int;
  readonly _height: int;
  /** The pixel array, made when missing: 4 bytes a pixel. */
  __allocPixels(): Uint8Array;
  /** `flip`: the last row comes first. */
  __fromPixels(pixels: Uint8Array, width: int, height: int, flip: boolean): void;
  __updatePixelsPostProcessing(pixels: Uint8Array, width: int, height: int, flip: boolean): void;
}
