import { defineConstants } from '../../kernel/constants';

export const StageOrientation = defineConstants(
  'flash.display::StageOrientation',
  {
    LANDSCAPE: 'landscape',
    PORTRAIT: 'portrait',
  },
  { final: true },
);
