import { defineConstants } from '../kernel/constants';

/** The public names of blend modes. The runtime works with the numbers of the movie format's BlendMode. */
export const BlendMode = defineConstants(
  'flash.display::BlendMode',
  {
    NORMAL: 'normal',
    LAYER: 'layer',
    MULTIPLY: 'multiply',
    SCREEN: 'screen',
    LIGHTEN: 'lighten',
    DARKEN: 'darken',
    ADD: 'add',
    SUBTRACT: 'subtract',
    DIFFERENCE: 'difference',
    INVERT: 'invert',
    OVERLAY: 'overlay',
    HARDLIGHT: 'hardlight',
    ALPHA: 'alpha',
    ERASE: 'erase',
    SHADER: 'shader',
    DISABLED: 'disabled',
    INTERSECT_INTERCHANGE: 'intersectInterchange',
    ALPHA_RGB: 'alphaRgb',
    ERASE_RGB: 'eraseRgb',
    XOR: 'xor',
  },
  { final: true },
);
