/*
 * Defines three string constants that tell embedded fonts from device fonts.
 */
import { defineConstants } from '../kernel/constants';

export const FontType = defineConstants(
  'flash.text::FontType',
  { EMBEDDED: 'embedded', EMBEDDED_CFF: 'embeddedCFF', DEVICE: 'device' },
  { final: true },
);
