import { scheduler } from '../kernel/scheduler';
import { strict } from '../kernel/types';
import type { FileFilter } from './FileFilter';

/** When the page has had the focus for so long without a choice, the picker counts as closed. */
const CHOICE_MS = 1000;
/** Browsers forget elements that are neither on the page nor held by anybody. */
const waiting = new Set<HTMLInputElement>();

/** The file types of filters as the page writes them: ".jpg,.png". Nothing where they name all files. */
function acceptOf(filters: readonly FileFilter[]): string {
  const patterns = filters.flatMap(({ extension }) => extension?.split(';') ?? []);
  const types = patterns.map(pattern => pattern.trim()).map(pattern => pattern.slice(pattern.lastIndexOf('.')));
  return types.includes('.*') ? '' : types.filter(Boolean).join();
}

/**
 * Opens the browser's picker, and hands over what was chosen: no file when the player has closed the picker. Browsers open it for a
 * short time after a click only.
 */
export function pickFiles(filters: FileFilter[] | null, multiple: boolean, done: (files: File[]) => void): void {
  const accept = acceptOf((strict(filters, Array) ?? []) as FileFilter[]);
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, multiple });
  let timer = 0;
  let isGivenUp = false;
  // Older browsers don't tell that a picker was closed, only that the page has the focus again.
  const watch = (): void => {
    timer = scheduler.setTimeout(() => {
      isGivenUp = true;
      done([]);
    }, CHOICE_MS);
  };
  const end = (): void => {
    if (!waiting.delete(input)) return;
    window.removeEventListener('focus', watch);
    scheduler.clearTimeout(timer);
    const files = [...(input.files ?? [])];
    // Phones may have to fetch the file first, long after the page is back.
    if (files.length || !isGivenUp) done(files);
  };
  waiting.add(input);
  window.addEventListener('focus', watch, { once: true });
  for (const type of ['change', 'cancel']) input.addEventListener(type, end);
  input.click();
}
