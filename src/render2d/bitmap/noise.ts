/** Patterns that filters make. A build without these filters says so, and leaves the bitmap as it is. */
import { Point } from '../../core/geom/Point';
import { definitionOf } from '../../kernel/class';
import { warn } from '../../kernel/log';
import type { BitmapData } from './BitmapData';
import { applyFilter, type BitmapFilter } from './drawPixels';

interface NoiseSettings {
  randomSeed: int;
  low: uint;
  high: uint;
  channelOptions: uint;
  grayScale: boolean;
}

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

/** The filters extend a class that itself needs bitmaps, so they are looked up by name. */
const makeFilter = <F extends BitmapFilter>(name: string): F | undefined => {
  const filter = definitionOf<new () => F>(name);
  if (filter) return new filter();
  warn(`BitmapData: the noise was left out, since this build has no ${name}`);
  return undefined;
};

const origin = new Point();

export function noise(bitmap: BitmapData, settings: NoiseSettings): void {
  const filter = makeFilter<BitmapFilter & NoiseSettings>('flash.filters::NoiseFilter');
  if (!filter) return;
  Object.assign(filter, settings, { transparent: bitmap._transparent });
  applyFilter(bitmap, bitmap, bitmap._rect, origin, filter);
}

export function perlinNoise(bitmap: BitmapData, settings: PerlinSettings): void {
  const filter = makeFilter<BitmapFilter & { __set(...settings: PerlinSettings): void }>(
    'flash.__native.filters.extensions::PerlinNoiseFilter',
  );
  if (!filter || !bitmap._ctx) return;
  filter.__init(bitmap._ctx);
  filter.__set(...settings);
  applyFilter(bitmap, bitmap, bitmap._rect, origin, filter);
}
