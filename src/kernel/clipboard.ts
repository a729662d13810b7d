import { current } from './current';
import { logError } from './log';

const BITMAP_FORMAT = 'air:bitmap';
const FILE_LIST_FORMAT = 'air:file list';
const FILE_PROMISE_LIST_FORMAT = 'air:file promise list';
const HTML_FORMAT = 'air:html';
const RICH_TEXT_FORMAT = 'air:rtf';
const TEXT_FORMAT = 'air:text';
const URL_FORMAT = 'air:url';
const TEXT_TYPE = 'text/plain';

/** A page can't look into the system's clipboard, so we keep what was last pasted or copied. */
const contents = new Map<string, string>();

let area: HTMLTextAreaElement | undefined;

/**
 * Browsers copy what is selected on the page, so the text goes there for a moment, out of sight. Answers false when the browser
 * refuses, or throws.
 */
export function copyToSystem(text: string): boolean {
  area ??= Object.assign(document.createElement('textarea'), { readOnly: true });
  Object.assign(area.style, { position: 'absolute', left: '-9999px' });
  area.value = text;
  const focused = document.activeElement as HTMLElement | null;
  try {
    (current.stage?.body ?? document.body).append(area);
    area.select();
    area.setSelectionRange(0, area.value.length);
    return document.execCommand('copy');
  } finally {
    area.remove();
    // The player goes on typing where he was.
    focused?.focus({ preventScroll: true });
  }
}

/** Keeps the text of a paste. While the stage has the keyboard, the page itself gets nothing of it. */
function onPaste(event: ClipboardEvent): void {
  if (current.stage && !current.stage.__isKeyboardDisabled()) {
    event.preventDefault();
    event.stopImmediatePropagation();
  }
  const { clipboardData } = event;
  if (clipboardData?.types.includes(TEXT_TYPE)) contents.set(TEXT_FORMAT, clipboardData.getData(TEXT_TYPE));
}

/** Takes the page's pastes from now on. */
export function watchPastes(): void {
  const watch = (): void => void (document.body.onpaste = onPaste);
  if (document.body) watch();
  else document.addEventListener('DOMContentLoaded', watch, { once: true });
}

/** The clipboard as `flash.desktop::Clipboard` uses it. Only texts go in. */
export const clipboard = {
  BITMAP_FORMAT,
  FILE_LIST_FORMAT,
  FILE_PROMISE_LIST_FORMAT,
  HTML_FORMAT,
  RICH_TEXT_FORMAT,
  TEXT_FORMAT,
  URL_FORMAT,
  TEXT_TYPE,

  getFormatsSync: (): string[] => [...contents.keys()],
  hasFormatSync: (format: string): boolean => contents.has(format),
  getDataSync: (format: string): string | undefined => contents.get(format),
  setDataSync(format: string, data: string): void {
    if (format !== TEXT_FORMAT) return;
    contents.set(format, data);
    try {
      if (copyToSystem(data)) return;
    } catch {
      // Told below, like a refusal.
    }
    logError('Copying data Failed');
  },
  clearSync: (): void => contents.clear(),
  clearDataSync: (format: string): void => void contents.delete(format),
};
