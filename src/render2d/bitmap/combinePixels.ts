/** Operations that write pixels of one bitmap, changed in some way, into another. The two may be the same. */
import type { ColorTransform } from '../../core/geom/ColorTransform';
import type { Point } from '../../core/geom/Point';
import type { Rectangle } from '../../core/geom/Rectangle';
import { Random } from '../../core/utils/Random';
import { ArgumentError } from '../../kernel/errors';
import type { BitmapData } from './BitmapData';
import { BitmapDataChannel } from './BitmapDataChannel';
import { pixelsInBoth } from './pixelAreas';
import { readPixel, writePixel } from './pixels';

type Pixels = Uint8Array;

/** Calls `write` with the place of each pixel that both have. Answers how many it says to have written. */
function combine(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  write: (to: Pixels, t: int, from: Pixels, s: int) => boolean,
): uint {
  const area = pixelsInBoth(target, source, rect, point);
  const to = area && target.__beginModifyPixels();
  if (!to) return 0;
  const { left, top, right, bottom, dx, dy } = area;
  let from = source.__getPixels();
  // What was written must not be read again.
  if (from === to) from = to.slice();
  let count = 0;
  for (let y = top; y < bottom; y++) {
    let s = 4 * (y * source._width + left);
    let t = 4 * ((y + dy) * target._width + left + dx);
    for (let x = left; x < right; x++, s += 4, t += 4) if (write(to, t, from, s)) count++;
  }
  if (count) target.__endModifyPixels();
  return count;
}

const channelBytes = new Map<uint, int>([
  [BitmapDataChannel.GREEN, 1],
  [BitmapDataChannel.BLUE, 2],
  [BitmapDataChannel.ALPHA, 3],
]);
const ALPHA = 3;

export function copyChannel(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  sourceChannel: uint,
  destChannel: uint,
): void {
  const sourceByte = channelBytes.get(sourceChannel) ?? 0;
  const targetByte = channelBytes.get(destChannel) ?? 0;
  if (targetByte === ALPHA && !target._transparent) return;
  combine(target, source, rect, point, (to, t, from, s) => {
    let value = from[s + sourceByte]!;
    if (sourceByte !== ALPHA && value) value = (value * 255) / from[s + ALPHA]!;
    const alpha = to[t + ALPHA]!;
    if (targetByte !== ALPHA) to[t + targetByte] = (value * alpha) / 255;
    else {
      for (let i = 0; i < ALPHA; i++) to[t + i] = alpha && (to[t + i]! * value) / alpha;
      to[t + ALPHA] = value;
    }
    return true;
  });
}

/** Each multiplier says how many of 256 parts come from the source. */
export function merge(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  red: uint,
  green: uint,
  blue: uint,
  alpha: uint,
): void {
  const mix = (s: uint, d: uint, shift: int, part: uint): uint =>
    (((((s >>> shift) & 255) * part + ((d >>> shift) & 255) * (256 - part)) / 256) & 255) << shift;
  combine(target, source, rect, point, (to, t, from, s) => {
    const a = readPixel(from, s);
    const b = readPixel(to, t);
    writePixel(to, t, (mix(a, b, 24, alpha) | mix(a, b, 16, red) | mix(a, b, 8, green) | mix(a, b, 0, blue)) >>> 0);
    return true;
  });
}

export function transformColors(bitmap: BitmapData, rect: Rectangle, colors: ColorTransform): void {
  const channel = (argb: uint, shift: int, multiplier: number, offset: number): uint =>
    Math.min(Math.max(((argb >>> shift) & 255) * multiplier + offset, 0), 255) << shift;
  combine(bitmap, bitmap, rect, rect.topLeft, (to, t, from, s) => {
    const argb = readPixel(from, s);
    const alpha = channel(argb, 24, colors.alphaMultiplier, colors.alphaOffset);
    const red = channel(argb, 16, colors.redMultiplier, colors.redOffset);
    const green = channel(argb, 8, colors.greenMultiplier, colors.greenOffset);
    writePixel(to, t, (alpha | red | green | channel(argb, 0, colors.blueMultiplier, colors.blueOffset)) >>> 0);
    return true;
  });
}

type Palette = ArrayLike<uint> | null;

/** Each channel's value is looked up in its list, which may change all channels. The sum is the new colour. */
export function paletteMap(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  red: Palette,
  green: Palette,
  blue: Palette,
  alpha: Palette,
): void {
  const lookUp = (palette: Palette, argb: uint, shift: int): uint => {
    const value = (argb >>> shift) & 255;
    return palette ? (palette[value] ?? 0) : value << shift;
  };
  // Two bytes at a time, with room for what they carry: each is added by itself.
  const EVEN = 0xff00ff;
  combine(target, source, rect, point, (to, t, from, s) => {
    const argb = readPixel(from, s);
    const r = lookUp(red, argb, 16);
    const g = lookUp(green, argb, 8);
    const b = lookUp(blue, argb, 0);
    const a = lookUp(alpha, argb, 24);
    const even = (r & EVEN) + (g & EVEN) + (b & EVEN) + (a & EVEN);
    const odd = ((r >>> 8) & EVEN) + ((g >>> 8) & EVEN) + ((b >>> 8) & EVEN) + ((a >>> 8) & EVEN);
    writePixel(to, t, (((odd & EVEN) << 8) | (even & EVEN)) >>> 0);
    return true;
  });
}

const operations = new Map<string, (value: int, threshold: int) => boolean>([
  ['!=', (a, b) => a !== b],
  ['==', (a, b) => a === b],
  ['<', (a, b) => a < b],
  ['<=', (a, b) => a <= b],
  ['>', (a, b) => a > b],
  ['>=', (a, b) => a >= b],
]);

/** The bytes of a pixel, as they are stored, form the number that is tested. It has a sign. */
export function threshold(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  operation: string,
  limit: uint,
  color: uint,
  mask: uint,
  copySource: boolean,
): uint {
  if (rect.isEmpty()) return 0;
  const passes = operations.get(operation);
  if (!passes) throw new ArgumentError('Parameter 0 is of the incorrect type. Should be type Operation', 2005);
  return combine(target, source, rect, point, (to, t, from, s) => {
    const value = (from[s + 3]! << 24) | (from[s]! << 16) | (from[s + 1]! << 8) | from[s + 2]!;
    if (passes(value & mask, limit & mask)) writePixel(to, t, color);
    else if (copySource) copyPixel(to, t, from, s);
    else return false;
    return true;
  });
}

function copyPixel(to: Pixels, t: int, from: Pixels, s: int): void {
  for (let i = 0; i < 4; i++) to[t + i] = from[s + i]!;
}

/** Copies pixels at random places, or paints them within one bitmap. Answers the seed for the next step. */
export function pixelDissolve(
  target: BitmapData,
  source: BitmapData,
  rect: Rectangle,
  point: Point,
  seed: int,
  count: int,
  color: uint,
): int {
  const area = pixelsInBoth(target, source, rect, source === target ? rect.topLeft : point);
  const to = area && target.__beginModifyPixels();
  if (!to) return 0;
  const { left, top, right, bottom, dx, dy } = area;
  const from = source.__getPixels();
  Random.seed(seed);
  for (let i = count || Math.trunc((rect.width * rect.height) / 30); i > 0; i--) {
    const x = Random.range(left, right - 1);
    const y = Random.range(top, bottom - 1);
    const t = 4 * ((y + dy) * target._width + x + dx);
    if (source === target) writePixel(to, t, target.__opaque(color));
    else copyPixel(to, t, from, 4 * (y * source._width + x));
  }
  target.__endModifyPixels();
  return Random.short();
}
