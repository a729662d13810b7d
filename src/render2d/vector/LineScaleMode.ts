import { defineConstants } from '../../kernel/constants';

/** In which directions a line's width scales with its object. */
export const LineScaleMode = defineConstants(
  'flash.display::LineScaleMode',
  { NORMAL: 'normal', VERTICAL: 'vertical', HORIZONTAL: 'horizontal', NONE: 'none' },
  { final: true },
);
