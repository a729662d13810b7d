import { defineConstants } from '../../kernel/constants';

export const JointStyle = defineConstants(
  'flash.display::JointStyle',
  { ROUND: 'round', BEVEL: 'bevel', MITER: 'miter' },
  { final: true },
);
