/*
 * Makes the same random edits to a `PlaceSet` and to a plain `Set`, then walks the first in both
 * directions and compares it with the sorted second.
 */
import { expect, test } from 'vitest';
import { Random } from '../../core/utils/Random';
import { PlaceSet } from './PlaceSet';

test('holds what a set holds, in order, whatever the length of the list', () => {
  Random.seed(1);
  // 30 places fit into the first number and each further word holds 32, so 30, 62 and 94 are
  // exactly full and 31, 63 and 95 begin another word.
  for (const length of [0, 1, 29, 30, 31, 61, 62, 63, 94, 95, 300]) {
    const places = new PlaceSet();
    places.fill(length);
    const expected = new Set(Array.from({ length }, (_, i) => i));
    for (let round = 0; round < 40; round++) {
      for (let edits = Random.value(length); edits > 0; edits--) {
        const place = Random.value(length);
        const adds = Random.value(3) === 0;
        places[adds ? 'add' : 'delete'](place);
        expected[adds ? 'add' : 'delete'](place);
      }
      const forward: int[] = [];
      for (let i = places.next(0, length); i < length; i = places.next(i + 1, length)) forward.push(i);
      const backward: int[] = [];
      // `previous` excludes its argument, so i is passed as it is, unlike i + 1 above.
      for (let i = places.previous(length); i >= 0; i = places.previous(i)) backward.unshift(i);
      const sorted = [...expected].sort((a, b) => a - b);
      expect(forward).toEqual(sorted);
      expect(backward).toEqual(sorted);
    }
  }
});
