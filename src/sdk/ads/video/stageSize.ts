import { LEAST_GAIN } from '../../../kernel/leastGain';
import type { Size } from '../../core/LayerManager';

/** The game lies on its side in a window that stands, where its stage is on the page. */
export function stageSize(width = innerWidth, height = innerHeight): Size {
  const { flash } = globalThis as { flash?: { display?: { Stage?: unknown } } };
  const isTurned = height >= LEAST_GAIN * width && typeof flash?.display?.Stage === 'function';
  return isTurned ? { width: height, height: width } : { width, height };
}
