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

/** The bitmap's pixels for a texture of another size: cut, or padded with transparent ones, at the right and bottom. */
export function pixelsFor(bitmap: PixelSource, width: int, height: int): Uint8Array {
  const pixels = bitmap.__getPixels();
  if (bitmap._width === width && bitmap._height === height) return pixels;
  const fitted = new Uint8Array(4 * width * height);
  const rowLength = 4 * Math.min(width, bitmap._width);
  for (let row = Math.min(height, bitmap._height) - 1; row >= 0; row--) {
    const start = 4 * row * bitmap._width;
    fitted.set(pixels.subarray(start, start + rowLength), 4 * row * width);
  }
  return fitted;
}
