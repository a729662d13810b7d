/*
 * Registers the gradient types; `CanvasRenderer` paints whatever isn't `linear` as radial.
 */
import { defineConstants } from '../../kernel/constants';

export const GradientType = defineConstants(
  'flash.display::GradientType',
  { LINEAR: 'linear', RADIAL: 'radial' },
  { final: true },
);
