import { BitmapFormat } from '../data/constants';

interface Layout {
  /** From 2 on there is alpha. */
  level: uint;
  bitmapFormat: uint;
  bitmapWidth: uint;
  /** Entries of the colour table, less one. */
  bitmapColorTableSize: uint;
}

const toFour = (value: number): number => (value + 3) & ~3;
/** Five bits as eight: the highest three are repeated, so that 31 becomes 255. */
const widen = (value: number): number => (value << 3) | (value >> 2);

/**
 * Writes the pixels that a movie stores as RGBA. The bitmap may be smaller than the picture, and the data shorter: pixels that
 * are missing stay as they are.
 */
export function unpackPixels(
  { level, bitmapFormat, bitmapWidth, bitmapColorTableSize }: Layout,
  source: Uint8Array,
  target: Uint8Array,
  width: uint,
  height: uint,
): void {
  const isTransparent = level > 1;
  const isIndexed = bitmapFormat === BitmapFormat.BIT_8;
  const isShort = bitmapFormat === BitmapFormat.BIT_15 && !isTransparent;
  const entrySize = isTransparent ? 4 : 3;
  // The rows begin at a multiple of four.
  const start = isIndexed ? toFour((bitmapColorTableSize + 1) * entrySize) : 0;
  const pixelSize = isIndexed ? 1 : isShort ? 2 : 4;
  const rowSize = toFour(bitmapWidth * pixelSize);

  let to = 0;
  for (let y = 0; y < height; y++) {
    let from = start + y * rowSize;
    for (let x = 0; x < width; x++, from += pixelSize, to += 4) {
      if (from + pixelSize > source.length) return;
      if (isIndexed) {
        const entry = source[from]! * entrySize;
        target[to] = source[entry]!;
        target[to + 1] = source[entry + 1]!;
        target[to + 2] = source[entry + 2]!;
        target[to + 3] = isTransparent ? source[entry + 3]! : 255;
      } else if (isShort) {
        const color = (source[from]! << 8) | source[from + 1]!;
        target[to] = widen((color >> 10) & 31);
        target[to + 1] = widen((color >> 5) & 31);
        target[to + 2] = widen(color & 31);
        target[to + 3] = 255;
      } else {
        target[to] = source[from + 1]!;
        target[to + 1] = source[from + 2]!;
        target[to + 2] = source[from + 3]!;
        target[to + 3] = isTransparent ? source[from]! : 255;
      }
    }
  }
}
