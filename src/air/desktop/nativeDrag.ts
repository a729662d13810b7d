/*
 * Describes drag and drop to programs that ask about it: names for the actions, a record of which
 * are allowed, and a manager. The record's flags start as true and may change later; a JSClipboard
 * made for a drag shows them as its effectAllowed. The manager's properties are empty, so
 * isSupported reads as undefined, while getting doDrag or acceptDragDrop throws.
 */
import { hidden } from '../../kernel/class';
import { defineConstants } from '../../kernel/constants';
import { defineRecord } from '../../kernel/defineRecord';
import { api, native, version } from '../../kernel/metaTags';
import { defineSurface, surface } from '../../kernel/surface';

export const NativeDragActions = defineConstants('flash.desktop::NativeDragActions', {
  COPY: 'copy',
  MOVE: 'move',
  LINK: 'link',
  NONE: 'none',
});

/** What may become of the things dragged. */
export const NativeDragOptions = defineRecord(
  'flash.desktop::NativeDragOptions',
  surface(Object, { methods: { toString: ['String'] } }),
  [
    ['allowCopy', 'Boolean', true],
    ['allowMove', 'Boolean', true],
    ['allowLink', 'Boolean', true],
  ],
  { prefix: '', takes: false },
);
export type NativeDragOptions = InstanceType<typeof NativeDragOptions>;
// The surface above only declares toString, and the working body goes onto the prototype here,
// once the record exists. It reads the flags at each call, so later changes show.
hidden(NativeDragOptions.prototype, 'toString', function (this: NativeDragOptions): string {
  const { allowCopy, allowMove, allowLink } = this;
  return `[NativeDragOptions allowCopy=${allowCopy},allowMove=${allowMove},allowLink=${allowLink}]`;
});

/** Nothing can be dragged out of a page, or into it. */
export const NativeDragManager = defineSurface(
  'flash.desktop::NativeDragManager',
  Object,
  {
    static: {
      empty: {
        dropAction: 'String',
        isDragging: 'readonly Boolean',
        dragInitiator: 'readonly flash.display::InteractiveObject',
        isSupported: 'readonly Boolean',
      },
      missing: {
        acceptDragDrop: ['void', 'flash.display::InteractiveObject'],
        doDrag: [
          'void',
          'flash.display::InteractiveObject',
          'flash.desktop::Clipboard',
          'flash.display::BitmapData?',
          'flash.geom::Point?',
          'flash.desktop::NativeDragOptions?',
        ],
      },
    },
  },
  {
    meta: [api('661'), native(null, 'DragManagerClass', { construct: 'none' })],
    memberMeta: { isSupported: [version('air2.0')] },
  },
);
