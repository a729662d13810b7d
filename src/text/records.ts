import { as3, type Class, type ClassSpec } from '../kernel/class';
import { native, tag, version } from '../kernel/metaTags';
import { strict } from '../kernel/types';
import { TextFormat } from './TextFormat';

/** What a field of each type holds at first, and what it makes of a value. */
const types = {
  Number: [NaN, Number],
  int: [0, (value: unknown) => (value as number) | 0],
  Boolean: [false, Boolean],
  'flash.text::TextFormat': [null, (value: unknown) => strict(value, TextFormat)],
} as const;

/** Makes and registers a class of plain records. The constructor takes the fields in their order. */
function define(name: string, fields: Record<string, keyof typeof types>, spec: ClassSpec<any> = {}): Class {
  const entries = Object.entries(fields);
  const cls = class {
    constructor(...values: unknown[]) {
      entries.forEach(([field, type], i) => ((this as Record<string, unknown>)[field] = types[type][1](values[i])));
    }
  };
  const initial = Object.fromEntries(entries.map(([field, type]) => [field, types[type][0]]));
  const record = JSON.stringify({ fields, new: Object.values(fields) });
  as3(cls, name, { fields: initial, ...spec }, record);
  return cls;
}

export const TextExtent = define('flash.text::TextExtent', {
  width: 'Number',
  height: 'Number',
  textFieldWidth: 'Number',
  textFieldHeight: 'Number',
  ascent: 'Number',
  descent: 'Number',
});

export const TextLineMetrics = define('flash.text::TextLineMetrics', {
  x: 'Number',
  width: 'Number',
  height: 'Number',
  ascent: 'Number',
  descent: 'Number',
  leading: 'Number',
});

export const TextRun = define(
  'flash.text::TextRun',
  { beginIndex: 'int', endIndex: 'int', textFormat: 'flash.text::TextFormat' },
  { meta: [tag('ExcludeClass', {})] },
);

/** How edges of letters were to be smoothed at a size; fonts here need no such tables. */
export const CSMSettings = define(
  'flash.text::CSMSettings',
  { fontSize: 'Number', insideCutoff: 'Number', outsideCutoff: 'Number' },
  { final: true, meta: [native('CSMSettingsObject', 'CSMSettingsClass')] },
);

/** A part of a text that an input method is composing. */
export const CompositionAttributeRange = define(
  'flash.text.ime::CompositionAttributeRange',
  { relativeStart: 'int', relativeEnd: 'int', selected: 'Boolean', converted: 'Boolean' },
  { final: true, meta: [version('10.1')] },
);
