/*
 * Defines four string constants under a qualified name, final and with an api tag.
 */
import { defineConstants } from '../kernel/constants';
import { api } from '../kernel/metaTags';

export const AutoCapitalize = defineConstants(
  'flash.text::AutoCapitalize',
  { NONE: 'none', WORD: 'word', SENTENCE: 'sentence', ALL: 'all' },
  { final: true, tags: [api('675')] },
);
