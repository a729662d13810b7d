/*
 * Defines the small value classes and constants around HTML pages. The records and constants are
 * built from tables by kernel helpers, while the error and the bitmap are classes written out and
 * registered through as3 in their static blocks.
 */
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { as3 } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { defineRecord } from '../../kernel/defineRecord';
import { Error } from '../../kernel/errors';
import { api, tag, version } from '../../kernel/metaTags';
import { surface } from '../../kernel/surface';
import { strict } from '../../kernel/types';

/**
 * The order of the fields is the order of the constructor's arguments, so moving a line changes
 * what callers must pass.
 */
export const HTMLHistoryItem = defineRecord(
  'flash.html::HTMLHistoryItem',
  Object,
  [
    ['url', 'String'],
    ['originalUrl', 'String'],
    ['isPost', 'Boolean'],
    ['title', 'String'],
  ],
  { readonly: true, meta: [api('661')] },
);

/** What a page wants of a window that it opens. */
export const HTMLWindowCreateOptions = defineRecord(
  'flash.html::HTMLWindowCreateOptions',
  Object,
  [
    ['x', 'Number', NaN],
    ['y', 'Number', NaN],
    ['width', 'Number', NaN],
    ['height', 'Number', NaN],
    ['menuBarVisible', 'Boolean', false],
    ['statusBarVisible', 'Boolean', false],
    ['toolBarVisible', 'Boolean', false],
    ['locationBarVisible', 'Boolean', false],
    ['scrollBarsVisible', 'Boolean', true],
    ['resizable', 'Boolean', false],
    ['fullscreen', 'Boolean', false],
  ],
  { prefix: '', takes: false, meta: [api('661')] },
);
/**
 * The constant of the same name is only a value; this lets the name be used as a type too.
 */
export type HTMLWindowCreateOptions = InstanceType<typeof HTMLWindowCreateOptions>;

/**
 * STATUS_OK is 0, so a plain truth test on a status is true for the errors.
 */
export const HTMLPDFCapability = defineConstants(
  'flash.html::HTMLPDFCapability',
  {
    STATUS_OK: 0,
    ERROR_INSTALLED_READER_NOT_FOUND: 3201,
    ERROR_INSTALLED_READER_TOO_OLD: 3202,
    ERROR_PREFERRED_READER_TOO_OLD: 3203,
    ERROR_CANNOT_LOAD_READER: 3204,
  },
  { final: true },
);

export const HTMLSWFCapability = defineConstants(
  'flash.html::HTMLSWFCapability',
  { STATUS_OK: 0, ERROR_INSTALLED_PLAYER_NOT_FOUND: 3221, ERROR_INSTALLED_PLAYER_TOO_OLD: 3222 },
  { final: true, tags: [version('air2.0')] },
);

export class ControlInitializationError extends Error {
  static {
    as3(this, 'flash.html::ControlInitializationError');
  }

  /**
   * Only a message is passed on, so errorID stays 0.
   */
  constructor() {
    super('HTMLLoader failed to initialize');
  }
}

/** A picture for pages, which there is no engine to show in. */
export class HTMLBitmap extends surface(Object, {
  hooks: { nativeInit: ['void', 'flash.display::BitmapData'] },
}) {
  static {
    const binding = {
      instance: 'HTMLBitmapObject',
      methods: 'IHTMLBitmapObject<HTMLBitmapObject>',
      cls: 'HTMLBitmapClass',
      construct: 'native',
    };
    as3(this, 'flash.html::HTMLBitmap', { meta: [tag('native', binding)] });
  }

  constructor(bitmap: BitmapData) {
    // Checked before super(), so a value of the wrong type throws before the object exists. This
    // is allowed because `this` is not touched yet.
    const picture = strict(bitmap, BitmapData);
    super();
    // The class only declares this hook; it must be implemented before a bitmap can be
    // constructed.
    this.nativeInit(picture);
  }
}
