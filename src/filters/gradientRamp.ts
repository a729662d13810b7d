import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { writePixel } from '../render2d/bitmap/pixels';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';

interface Gradient {
  colors: readonly uint[];
  alphas: readonly number[];
  /** Where each colour is pure, from 0 to 255. */
  ratios: readonly number[];
}

interface Stop {
  color: uint;
  alpha: number;
  ratio: number;
}

/** Stand in for a gradient whose lists have different lengths. */
const WHITE: Gradient = { colors: [0xffffff, 0xffffff], alphas: [0, 1], ratios: [0, 255] };
const WHITE_BEVEL: Gradient = { colors: [0xffffff, 0xffffff, 0xffffff], alphas: [1, 0, 1], ratios: [0, 127, 255] };

/** The middle of 0 to 255 is 127 and 128: what is written there shows where no light and no shade falls. */
const fromMiddle = (ratio: number): number => (ratio === 128 ? 0 : ratio - 127);

/** One colour for each alpha of the picture; `place` tells the alpha, from 0 to 1, that belongs to a ratio. Below the first stop there is none. */
function writeRow(pixels: Uint8Array, start: int, stops: readonly Stop[], place: (ratio: number) => number): void {
  let next = 0;
  for (let i = 0; i < 256; i++) {
    const value = i / 255;
    while (next < stops.length && place(stops[next]!.ratio) <= value) next++;
    if (next === 0) continue;
    const from = stops[next - 1]!;
    const to = stops[next] ?? from;
    const share = to === from ? 0 : (value - place(from.ratio)) / (place(to.ratio) - place(from.ratio));
    const mix = (a: number, b: number): int => Math.round(Math.min(Math.max(a + (b - a) * share, 0), 255));
    const channel = (shift: int): uint => mix((from.color >> shift) & 255, (to.color >> shift) & 255) << shift;
    const alpha = mix(255 * from.alpha, 255 * to.alpha);
    writePixel(pixels, start + 4 * i, ((alpha << 24) | channel(16) | channel(8) | channel(0)) >>> 0);
  }
}

/**
 * The colours of a gradient, as a scratch bitmap with a column for each alpha. A glow uses the upper row. Of a bevel, that row is the lit side,
 * from the middle of the ratios to their end, and the lower one the other side, from the middle to their beginning.
 */
export function gradientRamp(gradient: Gradient, isBevel: boolean): BitmapData {
  const ramp = SystemBitmapData.__popBuffer(256, 2, true);
  const pixels = ramp.__beginModifyPixels();
  if (!pixels || gradient.colors.length < 2) return ramp;
  const { length } = gradient.colors;
  const isWhole = gradient.alphas.length === length && gradient.ratios.length === length;
  const { colors, alphas, ratios } = isWhole ? gradient : isBevel ? WHITE_BEVEL : WHITE;
  const stops = colors.map((color, i): Stop => ({ color, alpha: alphas[i]!, ratio: ratios[i]! }));
  if (isBevel) {
    writeRow(pixels, 0, stops, ratio => (fromMiddle(ratio) / 255) * 2);
    writeRow(pixels, 4 * 256, stops.reverse(), ratio => (-fromMiddle(ratio) / 255) * 2);
  } else writeRow(pixels, 0, stops, ratio => ratio / 255);
  ramp.__endModifyPixels();
  return ramp;
}
