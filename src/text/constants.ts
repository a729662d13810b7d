import type { MetaTag } from '../kernel/class';
import { defineConstants, type ConstantClass } from '../kernel/constants';
import { api, tag } from '../kernel/metaTags';

const define = <const V extends Record<string, string>>(
  name: string,
  values: V,
  ...tags: MetaTag[]
): ConstantClass<V> => defineConstants(`flash.text::${name}`, values, { final: true, tags });

export const AntiAliasType = define('AntiAliasType', { NORMAL: 'normal', ADVANCED: 'advanced' });
export const AutoCapitalize = define(
  'AutoCapitalize',
  { NONE: 'none', WORD: 'word', SENTENCE: 'sentence', ALL: 'all' },
  api('675'),
);
export const GridFitType = define('GridFitType', { NONE: 'none', PIXEL: 'pixel', SUBPIXEL: 'subpixel' });
export const ReturnKeyLabel = define(
  'ReturnKeyLabel',
  { DEFAULT: 'default', DONE: 'done', GO: 'go', NEXT: 'next', SEARCH: 'search' },
  api('675'),
);
export const SoftKeyboardType = define(
  'SoftKeyboardType',
  { DEFAULT: 'default', PUNCTUATION: 'punctuation', URL: 'url', NUMBER: 'number', CONTACT: 'contact', EMAIL: 'email' },
  api('675'),
);
export const StageTextClearButtonMode = define(
  'StageTextClearButtonMode',
  { NEVER: 'never', WHILE_EDITING: 'whileEditing', UNLESS_EDITING: 'unlessEditing', ALWAYS: 'always' },
  api('717'),
);
export const TextColorType = define('TextColorType', { DARK_COLOR: 'dark', LIGHT_COLOR: 'light' });
export const TextDisplayMode = define('TextDisplayMode', { LCD: 'lcd', CRT: 'crt', DEFAULT: 'default' });
export const TextFieldAutoSize = define('TextFieldAutoSize', {
  NONE: 'none',
  LEFT: 'left',
  CENTER: 'center',
  RIGHT: 'right',
});
export const TextFieldType = define('TextFieldType', { INPUT: 'input', DYNAMIC: 'dynamic' });
export const TextFormatAlign = define('TextFormatAlign', {
  LEFT: 'left',
  CENTER: 'center',
  RIGHT: 'right',
  JUSTIFY: 'justify',
  START: 'start',
  END: 'end',
});
export const TextFormatDisplay = define(
  'TextFormatDisplay',
  { INLINE: 'inline', BLOCK: 'block' },
  tag('ExcludeClass', {}),
);
export const TextInteractionMode = define(
  'TextInteractionMode',
  { NORMAL: 'normal', SELECTION: 'selection' },
  api('670'),
);
