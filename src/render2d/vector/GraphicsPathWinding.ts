import { defineConstants } from '../../kernel/constants';

export const GraphicsPathWinding = defineConstants(
  'flash.display::GraphicsPathWinding',
  { EVEN_ODD: 'evenOdd', NON_ZERO: 'nonZero' },
  { final: true },
);
