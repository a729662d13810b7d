import { expect, test } from 'vitest';
import { seeded } from '../../testing/seeded';
import { fromBase64, utf8Decode } from '../core/ByteUtils';
import { pack, unpack } from './pack';

const names = Array.from({ length: 200 }, (_, i) => `stock_item${i}=${i % 7};`).join('');

test.each([
  ['nothing', () => 0, 0],
  ['one byte', () => 200, 1],
  ['zeros', () => 0, 3000],
  ['noise', (draw: () => number) => Math.floor(draw() * 256), 3000],
  ['names', (_: unknown, i: number) => names.charCodeAt(i), names.length],
  ['what changes its kind', (draw: () => number, i: number) => (i % 900 < 600 ? 255 : Math.floor(draw() * 4)), 5000],
])('%s come back as they were', (_, byteAt, length) => {
  const draw = seeded(1);
  const bytes = Uint8Array.from({ length }, (__, i) => byteAt(draw, i));
  expect(unpack(pack(bytes), length)).toEqual(bytes);
});

test('what was packed once can be read for ever', () => {
  expect(utf8Decode(unpack(fromBase64('jHA4nRJOgCHSvR7NxXK5qWAjJBc8rD6s'), 60))).toBe(names.slice(0, 60));
});
