/*
 * Tests the general clipboard, clipboards made with new, and the JSClipboard that wraps one for
 * scripts working with media types. Writes to the general one are caught by a spy on the page's
 * bridge. The wrapper's first flag decides whether it may write, the second whether it belongs to
 * a drag, and a drag takes its effects from the options.
 */
import { expect, test, vi } from 'vitest';
import { clipboard as bridge } from '../../kernel/clipboard';
import { Clipboard } from './Clipboard';
import { JSClipboard } from './JSClipboard';
import { NativeDragOptions } from './nativeDrag';

test('the general clipboard is the page’s, and takes texts only', () => {
  const { generalClipboard } = Clipboard;
  expect([generalClipboard.formats, generalClipboard.getData('air:text')]).toEqual([[], undefined]);
  // The spy also keeps the test from touching a real clipboard.
  const set = vi.spyOn(bridge, 'setDataSync').mockReturnValue();
  generalClipboard.setData('air:text', 'hello');
  expect(set).toHaveBeenCalledWith('air:text', 'hello');
  generalClipboard.setData('air:html', '<b>');
  expect(generalClipboard.hasFormat('air:html')).toBe(false);
});

test('any other clipboard keeps its data in the order of their formats', () => {
  const clipboard = new Clipboard();
  clipboard.setData('a', 1);
  clipboard.setData('b', 2);
  // A format set again takes the new value but keeps its place, so 'a' stays before 'b'.
  clipboard.setData('a', 3);
  expect([clipboard.formats, clipboard.getData('a'), clipboard.getData('c')]).toEqual([['a', 'b'], 3, null]);
  clipboard.clearData('a');
  expect([clipboard.formats, clipboard.getData('b')]).toEqual([['b'], 2]);
  expect([clipboard.setDataHandler('c', () => 1), clipboard.hasFormat('c')]).toEqual([false, false]);
});

// Lines may end in CR LF or LF; blank lines and those that begin with # are dropped.
test.each([
  ['https://a.example/\r\nhttps://b.example/', ['https://a.example/', 'https://b.example/']],
  ['# two\n\nhttps://a.example/?x=1\n#end\n', ['https://a.example/?x=1']],
])('the addresses of %j', (list, uris) => expect(JSClipboard.urisFromURIList(list)).toEqual(uris));

test('pages read and write by media types', () => {
  const clipboard = new JSClipboard(true, false);
  clipboard.setData('text/plain', 'hello');
  clipboard.setData('x/own', 5);
  // Two addresses are refused with false, but one beside a comment is taken, and can then be read
  // as air:url.
  expect(clipboard.setData('text/uri-list', 'https://a.example/\nhttps://b.example/')).toBe(false);
  expect(clipboard.setData('text/uri-list', '#one\nhttps://a.example/')).toBe(true);
  expect(clipboard.types).toEqual(['text/plain', 'x/own', 'text/uri-list']);
  expect(clipboard.clipboard.getData('air:url')).toBe('https://a.example/');
  expect(() => clipboard.setData('text/plain', 5)).toThrow('Data for text/plain must be of type String');
  expect(() => clipboard.setData('application/x-vnd.adobe.air.file-list', ['a'])).toThrow(
    'an array containing objects',
  );
  const reader = new JSClipboard(false, false, clipboard.clipboard);
  // Without the right to write, even a wrong type only gives false and does not throw as it does
  // above.
  expect([reader.setData('text/plain', 5), reader.getData('text/plain')]).toEqual([false, 'hello']);
  reader.clearAllData();
  expect(clipboard.types).toEqual([]);
});

test('effects of a drag', () => {
  const options = new NativeDragOptions();
  options.allowMove = false;
  expect(String(options)).toBe('[NativeDragOptions allowCopy=true,allowMove=false,allowLink=true]');
  const drag = new JSClipboard(true, true, null, options);
  expect([drag.effectAllowed, drag.dropEffect]).toEqual(['copyLink', 'none']);
  drag.effectAllowed = 'linkMove';
  drag.dropEffect = 'copyMove';
  // Setting effectAllowed writes through to the options: linkMove turns copy off and move on.
  // copyMove names two effects, so dropEffect keeps 'none'.
  expect([options.allowCopy, options.allowMove, drag.dropEffect]).toEqual([false, true, 'none']);
  drag.dropEffect = 'move';
  expect(drag.dropEffect).toBe('move');
  // Outside a drag the options don't count, though they now forbid copying.
  expect(new JSClipboard(true, false, null, options).effectAllowed).toBe('all');
});
