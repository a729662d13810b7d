import type { Size } from '../../core/LayerManager';

/** So many times as high as wide must a window be for the game to lie on its side: as in `src/display/stage/Orientation.ts`. */
const LEAST_GAIN = 1.25;

/** The game lies on its side in a window that stands, where its stage is on the page. */
export function stageSize(width = innerWidth, height = innerHeight): Size {
  const { flash } = globalThis as { flash?: { display?: { Stage?: unknown } } };
  const isTurned = height >= LEAST_GAIN * width && typeof flash?.display?.Stage === 'function';
  return isTurned ? { width: height, height: width } : { width, height };
}
