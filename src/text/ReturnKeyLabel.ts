import { defineConstants } from '../kernel/constants';
import { api } from '../kernel/metaTags';

export const ReturnKeyLabel = defineConstants(
  'flash.text::ReturnKeyLabel',
  { DEFAULT: 'default', DONE: 'done', GO: 'go', NEXT: 'next', SEARCH: 'search' },
  { final: true, tags: [api('675')] },
);
