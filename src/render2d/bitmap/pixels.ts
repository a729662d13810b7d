/** Pixels in main memory are RGBA bytes, rows from the top, colours multiplied by alpha. Scripts speak ARGB, unmultiplied. */

/** The pixel at a byte offset, as scripts see it. */
export function readPixel(pixels: Uint8Array, i: int): uint {
  const alpha = pixels[i + 3]!;
  if (alpha === 0) return 0;
  if (alpha === 255) return (0xff000000 | (pixels[i]! << 16) | (pixels[i + 1]! << 8) | pixels[i + 2]!) >>> 0;
  const red = ((pixels[i]! * 255) / alpha) & 255;
  const green = ((pixels[i + 1]! * 255) / alpha) & 255;
  const blue = ((pixels[i + 2]! * 255) / alpha) & 255;
  return ((alpha << 24) | (red << 16) | (green << 8) | blue) >>> 0;
}

export function writePixel(pixels: Uint8Array, i: int, argb: uint): void {
  const alpha = argb >>> 24;
  pixels[i] = (((argb >> 16) & 255) * alpha) / 255;
  pixels[i + 1] = (((argb >> 8) & 255) * alpha) / 255;
  pixels[i + 2] = ((argb & 255) * alpha) / 255;
  pixels[i + 3] = alpha;
}

const single = new Uint8Array(4);

/** What a colour reads as after it was stored: less alpha leaves less of the others. */
export function storedColor(argb: uint): uint {
  writePixel(single, 0, argb);
  return readPixel(single, 0);
}

/** Makes every pixel the same. */
export function fillPixels(pixels: Uint8Array, argb: uint): void {
  if (pixels.length === 0) return;
  writePixel(pixels, 0, argb);
  // The filled part doubles with each copy.
  for (let filled = 4; filled < pixels.length; filled *= 2) pixels.copyWithin(filled, 0, filled);
}

/**
 * Copies rows between arrays of different sizes, as much as both hold; the rest of the target becomes 0. `flip` takes the
 * source's last row first. Source and target may be the same array.
 */
export function copyRows(
  target: Uint8Array,
  width: int,
  height: int,
  source: Uint8Array,
  sourceWidth: int,
  sourceHeight: int,
  flip: boolean = false,
): Uint8Array {
  if (source === target) return flip ? flipRows(target, 4 * width, height) : target;
  const rows = Math.min(height, sourceHeight);
  if (width === sourceWidth && !flip) {
    target.set(source.subarray(0, 4 * width * rows));
    return target.fill(0, 4 * width * rows);
  }
  target.fill(0);
  const bytes = 4 * Math.min(width, sourceWidth);
  for (let y = 0; y < rows; y++) {
    const from = 4 * sourceWidth * (flip ? sourceHeight - 1 - y : y);
    target.set(source.subarray(from, from + bytes), 4 * width * y);
  }
  return target;
}

let row = new Uint8Array(2048);

function flipRows(pixels: Uint8Array, stride: int, height: int): Uint8Array {
  if (row.length < stride) row = new Uint8Array(stride);
  for (let top = 0, bottom = (height - 1) * stride; top < bottom; top += stride, bottom -= stride) {
    row.set(pixels.subarray(top, top + stride));
    pixels.copyWithin(top, bottom, bottom + stride);
    pixels.set(stride === row.length ? row : row.subarray(0, stride), bottom);
  }
  return pixels;
}

/** The first `count` pixels with their colours divided by alpha, as 2D canvases want them. */
export function unmultiplied(
  pixels: ArrayLike<number>,
  result = new Uint8ClampedArray(pixels.length),
  count = pixels.length / 4,
): Uint8ClampedArray<ArrayBuffer> {
  for (let i = 0; i < 4 * count; i += 4) {
    const alpha = pixels[i + 3]!;
    const factor = alpha && 255 / alpha;
    // The array rounds and clamps.
    result[i] = pixels[i]! * factor;
    result[i + 1] = pixels[i + 1]! * factor;
    result[i + 2] = pixels[i + 2]! * factor;
    result[i + 3] = alpha;
  }
  return result;
}

/** The reverse, in place: what a canvas gives becomes what bitmaps hold. */
export function multiplied<T extends Uint8Array | Uint8ClampedArray>(pixels: T): T {
  for (let i = 0; i < pixels.length; i += 4) {
    const alpha = pixels[i + 3]!;
    if (alpha === 255) continue;
    pixels[i] = (pixels[i]! * alpha) / 255;
    pixels[i + 1] = (pixels[i + 1]! * alpha) / 255;
    pixels[i + 2] = (pixels[i + 2]! * alpha) / 255;
  }
  return pixels;
}
