/*
 * Lists the texts that tell a full keyboard, a keypad and no keyboard apart.
 */
import { defineConstants } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

export const KeyboardType = defineConstants(
  'flash.ui::KeyboardType',
  { ALPHANUMERIC: 'alphanumeric', KEYPAD: 'keypad', NONE: 'none' },
  { final: true, tags: [version('10.1')] },
);
