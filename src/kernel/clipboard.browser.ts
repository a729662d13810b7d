/*
 * Runs the clipboard against a real page, in both directions: texts set by the program must be
 * kept and copied to the system, and pasted texts must be picked up. The paste listener is
 * installed once for the module, while stage and stored data are reset after each test because the
 * tests share them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { current } from './current';
import { clipboard, watchPastes } from './clipboard';

const TEXT = clipboard.TEXT_FORMAT;
watchPastes();
afterEach(() => {
  current.stage = null;
  clipboard.clearSync();
});

/** Pastes into the page, and tells whether the page's own editing gets it. */
function paste(data: Record<string, string>): boolean {
  const clipboardData = new DataTransfer();
  for (const [type, text] of Object.entries(data)) clipboardData.setData(type, text);
  // `dispatchEvent` gives false once a listener has called `preventDefault`, so true means that
  // the page may still handle the paste.
  return document.body.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
}

test('texts are kept, and go to the clipboard of the system', () => {
  expect([clipboard.getFormatsSync(), clipboard.getDataSync(TEXT)]).toEqual([[], undefined]);
  const copied: string[] = [];
  // Records what is selected at the moment of the copy. `push` returns the new length, at least 1,
  // so the command reports success.
  vi.spyOn(document, 'execCommand').mockImplementation(() => !!copied.push(String(getSelection())));
  const input = document.createElement('input');
  document.body.append(input);
  input.focus();
  clipboard.setDataSync(TEXT, 'abc');
  // HTML is neither stored nor copied: the list of copies and the formats still show the text
  // alone.
  clipboard.setDataSync(clipboard.HTML_FORMAT, '<b>');
  expect([copied, clipboard.getFormatsSync(), clipboard.getDataSync(TEXT)]).toEqual([['abc'], [TEXT], 'abc']);
  // Copying must give the focus back to the input and leave no helper textarea behind.
  expect([document.activeElement, document.querySelector('textarea')]).toEqual([input, null]);
  input.remove();

  clipboard.setDataSync(TEXT, 'x'.repeat(150_000));
  expect([copied[1]!.length, clipboard.getDataSync(TEXT)!.length]).toEqual([150_000, 150_000]);
  clipboard.clearDataSync(TEXT);
  expect(clipboard.hasFormatSync(TEXT)).toBe(false);
});

test.each([
  ['fails', new DOMException()],
  ['is refused', undefined],
])('a copy that %s is reported', (_, error) => {
  vi.spyOn(document, 'execCommand').mockImplementation(() => {
    if (error) throw error;
    return false;
  });
  clipboard.setDataSync(TEXT, 'abc');
  // The text stays readable within the program even though the system's copy failed.
  expect(clipboard.getDataSync(TEXT)).toBe('abc');
  expect(console.error).toHaveBeenCalledWith('Copying data Failed');
  vi.mocked(console.error).mockClear();
});

test('pasted text is kept; the page gets it only while the stage does not have the keyboard', () => {
  expect(paste({ 'text/html': '<b>', 'text/plain': 'one' })).toBe(true);
  expect([clipboard.getFormatsSync(), clipboard.getDataSync(TEXT)]).toEqual([[TEXT], 'one']);
  let isDisabled = true;
  // The stage reads the variable at each call, so changing it below switches the keyboard without
  // a new stage.
  current.stage = { __isKeyboardDisabled: () => isDisabled } as never;
  // A paste without plain text leaves the stored 'one' as it was.
  expect(paste({ 'text/html': '<b>' })).toBe(true);
  expect(clipboard.getDataSync(TEXT)).toBe('one');
  isDisabled = false;
  expect(paste({ 'text/plain': 'two' })).toBe(false);
  expect(clipboard.getDataSync(TEXT)).toBe('two');
});
