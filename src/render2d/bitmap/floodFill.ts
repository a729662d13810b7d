import type { BitmapData } from './BitmapData';
import { writePixel } from './pixels';

/** Paints the pixel and all that hang together with it and have exactly its colour. */
export function floodFill(bitmap: BitmapData, x: int, y: int, color: uint): void {
  const { _width: width, _height: height } = bitmap;
  if (x < 0 || y < 0 || x >= width || y >= height) return;
  const bytes = bitmap.__beginModifyPixels();
  if (!bytes) return;
  // Whole pixels as they are stored: colours that differ only where nothing of them is left are the same.
  const pixels = new Uint32Array(bytes.buffer, bytes.byteOffset, width * height);
  const old = pixels[y * width + x]!;
  writePixel(bytes, 4 * (y * width + x), bitmap.__opaque(color));
  const painted = pixels[y * width + x]!;
  if (painted === old) return;
  pixels[y * width + x] = old;
  // One pixel of each run that is still to be painted.
  const seeds = [y * width + x];
  for (let seed = seeds.pop(); seed !== undefined; seed = seeds.pop()) {
    if (pixels[seed] !== old) continue;
    const row = seed - (seed % width);
    let left = seed;
    let right = seed;
    while (left > row && pixels[left - 1] === old) left--;
    while (right < row + width - 1 && pixels[right + 1] === old) right++;
    pixels.fill(painted, left, right + 1);
    for (const step of [-width, width]) {
      if (row + step < 0 || row + step >= pixels.length) continue;
      for (let i = left + step; i <= right + step; i++)
        if (pixels[i] === old && (i === right + step || pixels[i + 1] !== old)) seeds.push(i);
    }
  }
  bitmap.__endModifyPixels();
}
