import { BitmapData } from '../render2d/BitmapData';

export const MASK_TEXTURE_SIZE = 16;
let texture: BitmapData | null = null;

/** An opaque square: scaled to a rectangle it cuts other bitmaps to it. */
export const maskTexture = (): BitmapData =>
  (texture ??= new BitmapData(MASK_TEXTURE_SIZE, MASK_TEXTURE_SIZE, false, 0xffffffff));
