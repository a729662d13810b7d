/*
 * Checks System in a real page, with the browser's copy command, the console and the memory
 * figures replaced by spies.
 */
import { expect, test, vi } from 'vitest';
import { XML } from '../core/xml/XML';
import { valuesOf } from '../kernel/iteration';
import { System } from './System';

// Each row holds a text, what the copy command does and the line expected in the log. A null text
// must be copied as an empty one.
test.each<[string, string | null, () => boolean, string]>([
  ['a long text', 'x'.repeat(150_000), () => true, 'Copying text command was successful'],
  ['nothing', null, () => false, 'Copying text command was unsuccessful'],
  [
    'where the page forbids it',
    'abc',
    () => {
      throw new DOMException();
    },
    'Oops, unable to copy',
  ],
])('copies %s', (_, text, answer, line) => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const copied: string[] = [];
  vi.spyOn(document, 'execCommand').mockImplementation(() => {
    // The selection is read during the command, because the helper textarea must be gone once
    // `setClipboard` returns, even after a throw.
    copied.push(String(getSelection()));
    return answer();
  });
  System.setClipboard(text!);
  expect([copied, log.mock.calls]).toEqual([[text ?? ''], [[line]]]);
  expect(document.querySelector('textarea')).toBe(null);
});

test('memory is what the engine tells, or nothing', () => {
  const tell = (...[jsHeapSizeLimit, totalJSHeapSize, usedJSHeapSize]: number[]) =>
    vi.spyOn(performance as any, 'memory', 'get').mockReturnValue({ jsHeapSizeLimit, totalJSHeapSize, usedJSHeapSize });
  const figures = () => [System.totalMemory, System.totalMemoryNumber, System.freeMemory, System.privateMemory];
  tell(2 ** 33, 2 ** 32 + 5, 7);
  // 2 ** 32 + 5 wraps to 5 as a uint, and 2 ** 33 less that total leaves 2 ** 32 - 5 free.
  expect(figures()).toEqual([5, 2 ** 32 + 5, 2 ** 32 - 5, 7]);
  tell(1, 2, 3);
  expect(System.freeMemory).toBe(0);
  vi.spyOn(performance as any, 'memory', 'get').mockReturnValue(undefined);
  expect(figures()).toEqual([0, 0, 0, 0]);
});

test('a tree is taken apart', () => {
  const tree = new XML('<a><b/></a>');
  const [child] = valuesOf(tree.children()) as XML[];
  expect(child!.parent()).toBe(tree);
  // Null is accepted and does nothing, while an object that is no XML fails with error 1034 below.
  System.disposeXML(null!);
  System.disposeXML(tree);
  expect(child!.parent()).toBe(null);
  expect(() => System.disposeXML({} as never)).toThrow(expect.objectContaining({ errorID: 1034 }));
});
