/*
 * Defines the three texts that name a kind of touch screen.
 */
import { defineConstants } from '../kernel/constants';

export const TouchscreenType = defineConstants(
  'flash.system::TouchscreenType',
  { FINGER: 'finger', STYLUS: 'stylus', NONE: 'none' },
  { final: true },
);
