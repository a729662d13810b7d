/*
 * Defines string constants for grid fitting: none, whole pixels or subpixels.
 */
import { defineConstants } from '../kernel/constants';

export const GridFitType = defineConstants(
  'flash.text::GridFitType',
  { NONE: 'none', PIXEL: 'pixel', SUBPIXEL: 'subpixel' },
  { final: true },
);
