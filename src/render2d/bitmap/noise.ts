/** Patterns that filters make. A build without these filters says so, and leaves the bitmap as it is. */
import { Point } from '../../core/geom/Point';
import { definitionOf } from '../../kernel/class';
import { warn } from '../../kernel/log';
import type { BitmapData } from './BitmapData';
import { applyFilter, type BitmapFilter } from './drawPixels';

type NoiseSettings = readonly [randomSeed: int, low: uint, high: uint, channelOptions: uint, grayScale: boolean];

type PerlinSettings = readonly [
  baseX: number,
  baseY: number,
  octaves: uint,
  seed: int,
  stitch: boolean,
  fractal: boolean,
  channels: uint,
  grayScale: boolean,
  offsets: any[] | null,
];

const origin = new Point();

/** The filters extend a class that itself needs bitmaps, so they are looked up by name. */
function fill(bitmap: BitmapData, name: string, settings: readonly unknown[]): void {
  const type = definitionOf<new (...settings: readonly unknown[]) => BitmapFilter>(name);
  if (type) applyFilter(bitmap, bitmap, bitmap._rect, origin, new type(...settings));
  else warn(`BitmapData: the noise was left out, since this build has no ${name}`);
}

export function noise(bitmap: BitmapData, settings: NoiseSettings): void {
  fill(bitmap, 'flash.filters::NoiseFilter', [...settings, bitmap._transparent]);
}

export function perlinNoise(bitmap: BitmapData, settings: PerlinSettings): void {
  fill(bitmap, 'flash.__native.filters.extensions::PerlinNoiseFilter', settings);
}
