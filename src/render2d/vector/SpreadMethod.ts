import { defineConstants } from '../../kernel/constants';

export const SpreadMethod = defineConstants(
  'flash.display::SpreadMethod',
  { PAD: 'pad', REFLECT: 'reflect', REPEAT: 'repeat' },
  { final: true },
);
