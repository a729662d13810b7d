/*
 * Numbers the places of a key from 0 to 4.
 */
import { defineConstants } from '../../kernel/constants';

export const KeyLocation = defineConstants(
  'flash.ui::KeyLocation',
  { STANDARD: 0, LEFT: 1, RIGHT: 2, NUM_PAD: 3, D_PAD: 4 },
  { final: true, type: 'uint' },
);
