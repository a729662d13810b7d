/*
 * Defines two string constants under a qualified name, as final.
 */
import { defineConstants } from '../kernel/constants';

export const AntiAliasType = defineConstants(
  'flash.text::AntiAliasType',
  { NORMAL: 'normal', ADVANCED: 'advanced' },
  { final: true },
);
