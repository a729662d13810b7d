import { defineConstants } from '../../kernel/constants';

/** How gradients mix their colours. */
export const InterpolationMethod = defineConstants(
  'flash.display::InterpolationMethod',
  { RGB: 'rgb', LINEAR_RGB: 'linearRGB' },
  { final: true },
);
