import { defineConstants } from '../../kernel/constants';

export const StageAlign = defineConstants(
  'flash.display::StageAlign',
  {
    TOP: 'T',
    LEFT: 'L',
    BOTTOM: 'B',
    RIGHT: 'R',
    TOP_LEFT: 'TL',
    TOP_RIGHT: 'TR',
    BOTTOM_LEFT: 'BL',
    BOTTOM_RIGHT: 'BR',
  },
  { final: true },
);
