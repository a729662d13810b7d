/*
 * Three string constants under the public name `flash.display::ColorCorrectionSupport`; this class
 * is final too.
 */
import { defineConstants } from '../kernel/constants';

export const ColorCorrectionSupport = defineConstants(
  'flash.display::ColorCorrectionSupport',
  { UNSUPPORTED: 'unsupported', DEFAULT_ON: 'defaultOn', DEFAULT_OFF: 'defaultOff' },
  { final: true },
);
