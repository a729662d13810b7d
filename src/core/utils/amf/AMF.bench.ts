/*
 * Measures writing and reading the same data as AMF and as JSON, with the JSON functions as the
 * yardstick.
 */
import { test } from 'vitest';
import { compare } from '../../../testing/bench';
import { ByteArray } from '../ByteArray';

/** A saved game: units with their numbers, names and places. */
const units = Array.from({ length: 1000 }, (_, i) => ({
  name: `unit ${i % 20}`,
  level: i % 50,
  health: i / 3,
  alive: i % 7 > 0,
  items: [i, i + 1, i + 2],
  place: { x: i * 1.5, y: -i },
}));

test('a saved game of 1000 units, beside JSON', () => {
  const text = JSON.stringify(units);
  const bytes = new ByteArray();
  // Fills the array first, so that reading has an object to find.
  bytes.writeObject(units);
  compare('write', {
    JSON: () => JSON.stringify(units),
    AMF: () => {
      // Rewinding makes each run overwrite the same bytes instead of growing the array.
      bytes.position = 0;
      bytes.writeObject(units);
    },
  });
  compare('read', {
    JSON: () => JSON.parse(text),
    AMF: () => {
      bytes.position = 0;
      return bytes.readObject();
    },
  });
});
