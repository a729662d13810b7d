/*
 * Runs Mouse against a stubbed document and reads the CSS cursor that it writes there. Mouse keeps
 * its state in static fields, so afterEach puts them back between the cases. A table pairs steps
 * with the cursor they lead to, either an exact text or a pattern for an embedded PNG, which is
 * then decoded.
 */
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fromBase64 } from '../../kernel/base64';
import { decodeImage } from '../../kernel/codec/image';
import { codecReady } from '../../kernel/codec/start';
import { current } from '../../kernel/current';
import { pretendDevice } from '../../kernel/testing/pretendDevice';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { ContextMenu } from './ContextMenu';
import { Mouse } from './Mouse';
import { MouseCursorData } from './MouseCursorData';

const style = { cursor: '' };
beforeEach(() => void vi.stubGlobal('document', { body: { style } }));
// Removing a registered cursor does not change the chosen name, so the cursor is set to auto as
// well.
afterEach(() => {
  Mouse.cursor = 'auto';
  Mouse.systemCursor = null;
  Mouse.show();
  for (const name of ['mine', 'arrow']) Mouse.unregisterCursor(name);
  current.stage = null;
});

beforeAll(codecReady);

/** A cursor of 3 × 2 blue pixels. */
function cursorData(): MouseCursorData {
  const data = new MouseCursorData();
  data.data.push(new BitmapData(3, 2, true, 0xff0000ff));
  return data;
}
/**
 * Captures the Base64 text alone, so that it can be decoded.
 */
const picture = /^url\(data:image\/png;base64,(.+)\),auto$/;

/**
 * The steps run inside the test, which lets onTestFinished undo the pretended browser.
 */
const cases: [what: string, steps: () => void, cursor: string | RegExp][] = [
  ['the chosen cursor', () => (Mouse.cursor = 'arrow'), 'default'],
  ['a hand', () => (Mouse.cursor = 'hand'), 'pointer'],
  ['a hand in Firefox', () => (onTestFinished(pretendDevice({ browser: 'Firefox' })), (Mouse.cursor = 'hand')), 'grab'],
  ['the stage has the last word', () => ((Mouse.cursor = 'arrow'), (Mouse.systemCursor = 'ibeam')), 'text'],
  ['an unknown wish of the stage', () => (Mouse.systemCursor = 'x'), 'auto'],
  ['a bitmap', () => (Mouse.registerCursor('mine', cursorData()), (Mouse.cursor = 'mine')), picture],
  [
    'a bitmap for a built-in cursor',
    () => (Mouse.registerCursor('arrow', cursorData()), (Mouse.cursor = 'arrow')),
    picture,
  ],
  ['hidden before there is a stage', () => Mouse.hide(), 'none'],
  ['chosen while hidden', () => (Mouse.hide(), (Mouse.cursor = 'hand')), 'none'],
  [
    'hidden, but over other parts of the page',
    () => ((current.stage = { __isMouseDisabled: () => true } as never), Mouse.hide()),
    'auto',
  ],
  [
    'under an open menu',
    () => (vi.spyOn(ContextMenu, 'isOpened', 'get').mockReturnValue(true), (Mouse.cursor = 'hand')),
    'auto',
  ],
];
for (const [what, steps, cursor] of cases) {
  test(`cursor: ${what}`, () => {
    steps();
    if (typeof cursor === 'string') expect(style.cursor).toBe(cursor);
    else {
      const image = decodeImage(fromBase64(cursor.exec(style.cursor)![1]!))!;
      // The bitmap's colour 0xff0000ff has alpha first, while the decoded pixel reads red 0, green
      // 0, blue 255, alpha 255. The comparison thus covers the order of the channels too.
      expect([image.width, image.height, ...image.pixels.subarray(0, 4)]).toEqual([3, 2, 0, 0, 255, 255]);
    }
  });
}

test('a removed cursor leaves its name', () => {
  Mouse.registerCursor('mine', cursorData());
  Mouse.cursor = 'mine';
  Mouse.unregisterCursor('mine');
  // Removing the bitmap writes nothing to the page. Only show() works the cursor out again, finds
  // no picture for the name and falls back to auto.
  Mouse.show();
  expect([Mouse.cursor, style.cursor]).toEqual(['mine', 'auto']);
});

test('names and bitmaps that do not exist are refused', () => {
  // Plain objects inherit this name, so a lookup in one would accept it; a Map has no such entry.
  // The error comes before the value is stored, which is why the cursor is still auto below.
  expect(() => (Mouse.cursor = 'constructor')).toThrow(
    expect.objectContaining({ errorID: 2008, message: 'Parameter cursor must be one of the accepted values.' }),
  );
  expect(Mouse.cursor).toBe('auto');
  // Null and an empty list of bitmaps both leave nothing to encode and end in the same error.
  for (const data of [null, new MouseCursorData()])
    expect(() => Mouse.registerCursor('mine', data!)).toThrow(expect.objectContaining({ errorID: 2004 }));
});
