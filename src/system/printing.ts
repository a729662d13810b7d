/** A page is printed by its player, not by the movie. */
import { EventDispatcher } from '../events/EventDispatcher';
import { defineConstants } from '../kernel/constants';
import { defineRecord } from '../kernel/defineRecord';
import { native, version } from '../kernel/metaTags';
import { defineSurface } from '../kernel/surface';

/**
 * Accessors answer with a plain value of their type, so isSupported is false, but what stands
 * under empty reads as undefined: paperWidth is not 0, though declared int. start answers false.
 * addPage does nothing with a page but still converts it, so a Shape throws where a Sprite is
 * taken.
 */
export const PrintJob = defineSurface(
  'flash.printing::PrintJob',
  EventDispatcher,
  {
    methods: {
      start: ['Boolean'],
      send: ['void'],
      addPage: ['void', 'flash.display::Sprite', 'flash.geom::Rectangle?', 'flash.printing::PrintJobOptions?', 'int?'],
    },
    empty: {
      paperHeight: 'readonly int',
      paperWidth: 'readonly int',
      pageHeight: 'readonly int',
      pageWidth: 'readonly int',
      orientation: 'readonly String',
    },
    static: { accessors: { isSupported: 'readonly Boolean' } },
  },
  { meta: [native('PrintJobObject', 'PrintJobClass', { construct: 'check' })] },
);

/**
 * The value can be given on construction, as in new PrintJobOptions(true).
 */
export const PrintJobOptions = defineRecord(
  'flash.printing::PrintJobOptions',
  Object,
  [['printAsBitmap', 'Boolean', false]],
  { prefix: '' },
);

export const PrintUIOptions = defineRecord(
  'flash.printing::PrintUIOptions',
  Object,
  [
    ['minPage', 'uint'],
    ['maxPage', 'uint'],
    ['disablePageRange', 'Boolean'],
  ],
  { prefix: '', takes: false, final: true, meta: [version('air2.0')] },
);

/**
 * PrintJob.orientation stands under empty, so it reads as undefined and matches neither of these.
 */
export const PrintJobOrientation = defineConstants(
  'flash.printing::PrintJobOrientation',
  { LANDSCAPE: 'landscape', PORTRAIT: 'portrait' },
  { final: true },
);

export const PrintMethod = defineConstants(
  'flash.printing::PrintMethod',
  { AUTO: 'auto', VECTOR: 'vector', BITMAP: 'bitmap' },
  { final: true, tags: [version('air2.0')] },
);

/**
 * Each value is its key in lower case: ENV_B5 is 'env_b5'. This class is not marked final, unlike
 * the other two sets of constants here.
 */
export const PaperSize = defineConstants('flash.printing::PaperSize', {
  LETTER: 'letter',
  LEGAL: 'legal',
  EXECUTIVE: 'executive',
  STATEMENT: 'statement',
  FOLIO: 'folio',
  ENV_10: 'env_10',
  ENV_MONARCH: 'env_monarch',
  A4: 'a4',
  A5: 'a5',
  A6: 'a6',
  ENV_B5: 'env_b5',
  JIS_B5: 'jis_b5',
  ENV_DL: 'env_dl',
  ENV_C5: 'env_c5',
  CHOUKEI3GOU: 'choukei3gou',
  CHOUKEI4GOU: 'choukei4gou',
  ENV_PERSONAL: 'env_personal',
});
