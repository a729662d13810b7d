import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';

export const widthOf = (bitmap: BitmapData): int => bitmap._systemWidth || bitmap._width;
export const heightOf = (bitmap: BitmapData): int => bitmap._systemHeight || bitmap._height;

/** An empty bitmap of the source's size. One that isn't pooled may be kept for long. */
export function popResult(source: BitmapData, pooled: boolean): SystemBitmapData {
  const size = [widthOf(source), heightOf(source), source._transparent] as const;
  return pooled ? SystemBitmapData.__popBuffer(...size) : new SystemBitmapData(SystemBitmapData.FILTERS, ...size, 0);
}

/** One for what comes between, transparent and larger by a margin on all sides. */
export const popScratch = (source: BitmapData, marginX: int = 0, marginY: int = 0): SystemBitmapData =>
  SystemBitmapData.__popBuffer(widthOf(source) + 2 * marginX, heightOf(source) + 2 * marginY, true);

export function drawInto(target: SystemBitmapData, draw: (ctx: WebGLContext2D) => void): void {
  const ctx = target.__drawingToTextureStart();
  if (!ctx) return;
  try {
    draw(ctx);
  } finally {
    target.__drawingToTextureStop();
  }
}
