/*
 * Names the formats under which Clipboard keeps data; JSClipboard translates five of them to and
 * from media types.
 */
import { defineConstants } from '../../kernel/constants';

export const ClipboardFormats = defineConstants(
  'flash.desktop::ClipboardFormats',
  {
    BITMAP_FORMAT: 'air:bitmap',
    FILE_LIST_FORMAT: 'air:file list',
    FILE_PROMISE_LIST_FORMAT: 'air:file promise list',
    HTML_FORMAT: 'air:html',
    RICH_TEXT_FORMAT: 'air:rtf',
    TEXT_FORMAT: 'air:text',
    URL_FORMAT: 'air:url',
  },
  { final: true },
);
