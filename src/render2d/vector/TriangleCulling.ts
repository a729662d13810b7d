import { defineConstants } from '../../kernel/constants';

export const TriangleCulling = defineConstants(
  'flash.display::TriangleCulling',
  {
    NONE: 'none',
    POSITIVE: 'positive',
    NEGATIVE: 'negative',
  },
  { final: true },
);
