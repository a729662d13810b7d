import { BitmapData } from '../../render2d/bitmap/BitmapData';

let bitmap: BitmapData | undefined;

/** One dim pixel, which stands for every picture that is not decoded yet. */
export const placeholder = (): BitmapData => (bitmap ??= new BitmapData(1, 1, true, 0x66000000));
