import { defineConstants } from '../../kernel/constants';

/** Bits that name the channels of a pixel. */
export const BitmapDataChannel = defineConstants(
  'flash.display::BitmapDataChannel',
  { RED: 1, GREEN: 2, BLUE: 4, ALPHA: 8 },
  { type: 'uint' },
);
