import type { BitmapData } from './BitmapData';

interface Patterns {
  version: int;
  single: CanvasPattern | null;
  repeating: CanvasPattern | null;
}

/** Making a pattern copies the bitmap, so it is kept until the bitmap changes or goes. */
const patterns = new WeakMap<BitmapData, Patterns>();

/** A canvas pattern of the bitmap. Whoever takes it sets its transform. */
export function bitmapPattern(context: CanvasRenderingContext2D, bitmap: BitmapData, repeat: boolean): CanvasPattern {
  let own = patterns.get(bitmap);
  if (own?.version !== bitmap._version)
    patterns.set(bitmap, (own = { version: bitmap._version, single: null, repeating: null }));
  return (own[repeat ? 'repeating' : 'single'] ??= bitmap.__createPattern(context, repeat));
}

export const forgetPatterns = (bitmap: BitmapData): void => void patterns.delete(bitmap);
