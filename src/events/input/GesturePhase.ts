/*
 * Defines the strings that name the stages of a gesture, with 'all' as a separate value.
 */
import { defineConstants } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

export const GesturePhase = defineConstants(
  'flash.events::GesturePhase',
  { BEGIN: 'begin', UPDATE: 'update', END: 'end', ALL: 'all' },
  { final: true, tags: [version('10.1')] },
);
