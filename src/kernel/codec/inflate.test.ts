/*
 * Packs samples with the codec module and unpacks them with both inflate and inflateInScript,
 * which must give back the same bytes.
 */
import { beforeAll, expect, test } from 'vitest';
import { seeded } from '../../testing/seeded';
import { compress } from './compress';
import { inflate, inflateInScript } from './inflate';
import { codecReady } from './start';
import { mixedBytes } from './testing/fixtures';

// Needed for compress alone; unpacking does without the module.
beforeAll(codecReady);

const random = seeded(3);

// The noise is longer than 65,535 bytes, the most that one stored block can hold, so several have
// to be joined.
test.each([
  ['nothing', new Uint8Array()],
  ['a short text, with the codes that need no table', new TextEncoder().encode('so so so so, la la la')],
  ['noise, which stands as it is', new Uint8Array(70_000).map(() => random() * 256)],
  ['one byte, repeated', new Uint8Array(100_000).fill(7)],
  ['much of everything', mixedBytes(1_000_000)],
])('%s is unpacked by the browser and by the script', async (_, bytes) => {
  const packed = compress(bytes)!;
  // Comparing a million bytes one by one would take the test longer than all else.
  for (const unpacked of [inflateInScript(packed, bytes.length), await inflate(packed, bytes.length)])
    expect(unpacked.length === bytes.length && unpacked.every((byte, i) => byte === bytes[i])).toBe(true);
});
