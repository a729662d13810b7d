/*
 * Three string constants under the public name `flash.display::ColorCorrection`; the class is
 * final.
 */
import { defineConstants } from '../kernel/constants';

export const ColorCorrection = defineConstants(
  'flash.display::ColorCorrection',
  { DEFAULT: 'default', ON: 'on', OFF: 'off' },
  { final: true },
);
