import { frame } from '../frame';
import type { BitmapStorage } from './BitmapStorage';

/** Drawn into since their pixels were read last: if the GPU's context goes, so does what they show. */
const atRisk = new Set<BitmapStorage>();

export const noteDrawnInto = (bitmap: BitmapStorage): void => void atRisk.add(bitmap);

/**
 * Copies to main memory what nobody could draw again. Reading waits for the GPU, so each frame copies one bitmap at most, which has
 * been left alone for a second. With `all` none is left: a page that goes out of sight may lose its context.
 */
export function keepPixels(all: boolean): void {
  for (const bitmap of atRisk) {
    if (!all && frame.number - bitmap._updatedInFrame < frame.rate) continue;
    atRisk.delete(bitmap);
    if (bitmap._invalid || bitmap._filled || !bitmap._dirtyPixels) continue;
    bitmap.__getPixels();
    if (!all) return;
  }
}
