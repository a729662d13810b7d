import { defineConstants } from '../../kernel/constants';

/** How eagerly draws are joined into one. */
export const StageBatch = defineConstants(
  'flash.display::StageBatch',
  {
    DISABLE: 'disable',
    LOW: 'low',
    MEDIUM: 'medium',
    HIGH: 'high',
    BEST: 'best',
  },
  { final: true },
);
