/*
 * Declares plain value classes as tables of field names and types, out of which `defineRecord`
 * makes the constructors. Arguments come in the order of the fields and are converted to their
 * types: a TextRun of 1.7, -2.2 and null holds 1, -2 and null. Reordering a table therefore
 * changes what callers construct.
 */
import { defineRecord } from '../kernel/defineRecord';
import { native, tag, version } from '../kernel/metaTags';

/**
 * Shared by all the records. Those that need more spread it into an object of their own, so their
 * additions don't reach the others.
 */
const fields = { prefix: '' } as const;

export const TextExtent = defineRecord(
  'flash.text::TextExtent',
  Object,
  [
    ['width', 'Number'],
    ['height', 'Number'],
    ['textFieldWidth', 'Number'],
    ['textFieldHeight', 'Number'],
    ['ascent', 'Number'],
    ['descent', 'Number'],
  ],
  fields,
);

export const TextLineMetrics = defineRecord(
  'flash.text::TextLineMetrics',
  Object,
  [
    ['x', 'Number'],
    ['width', 'Number'],
    ['height', 'Number'],
    ['ascent', 'Number'],
    ['descent', 'Number'],
    ['leading', 'Number'],
  ],
  fields,
);

/**
 * A value that is no TextFormat, such as a string, is refused with an error.
 */
export const TextRun = defineRecord(
  'flash.text::TextRun',
  Object,
  [
    ['beginIndex', 'int'],
    ['endIndex', 'int'],
    ['textFormat', 'flash.text::TextFormat'],
  ],
  { ...fields, meta: [tag('ExcludeClass', {})] },
);

/** How edges of letters were to be smoothed at a size; fonts here need no such tables. */
export const CSMSettings = defineRecord(
  'flash.text::CSMSettings',
  Object,
  [
    ['fontSize', 'Number'],
    ['insideCutoff', 'Number'],
    ['outsideCutoff', 'Number'],
  ],
  { ...fields, final: true, meta: [native('CSMSettingsObject', 'CSMSettingsClass')] },
);

/** A part of a text that an input method is composing. */
export const CompositionAttributeRange = defineRecord(
  'flash.text.ime::CompositionAttributeRange',
  Object,
  [
    ['relativeStart', 'int'],
    ['relativeEnd', 'int'],
    ['selected', 'Boolean'],
    ['converted', 'Boolean'],
  ],
  { ...fields, final: true, meta: [version('10.1')] },
);
