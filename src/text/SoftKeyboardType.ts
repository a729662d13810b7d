import { defineConstants } from '../kernel/constants';
import { api } from '../kernel/metaTags';

export const SoftKeyboardType = defineConstants(
  'flash.text::SoftKeyboardType',
  { DEFAULT: 'default', PUNCTUATION: 'punctuation', URL: 'url', NUMBER: 'number', CONTACT: 'contact', EMAIL: 'email' },
  { final: true, tags: [api('675')] },
);
