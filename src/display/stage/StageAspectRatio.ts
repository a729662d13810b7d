import { defineConstants } from '../../kernel/constants';

export const StageAspectRatio = defineConstants(
  'flash.display::StageAspectRatio',
  {
    PORTRAIT: 'portrait',
    LANDSCAPE: 'landscape',
    ANY: 'any',
  },
  { final: true },
);
