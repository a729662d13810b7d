/*
 * Sends random values and random bytes through `writeObject` and `readObject`. The first test
 * builds eight values per seed, checks that a copy writes the same bytes, then reads damaged
 * versions of those bytes. The second reads plain noise. Since the draws come from the seed in the
 * label, a failing case can be repeated, but an added or moved draw changes the cases that follow
 * it.
 */
import { expect, test } from 'vitest';
import { ByteArray } from '../ByteArray';
import { Dictionary } from '../Dictionary';

/** Numbers from 0 up to the limit, the same ones for the same seed. */
function randomOf(seed: number): (limit: number) => number {
  return limit => {
    // `>>> 0` keeps the seed in 0 to 2^32 − 1, so the quotient stays below 1 and the result below
    // the limit.
    seed = (Math.imul(seed, 0x41c64e6d) + 0x3039) >>> 0;
    return Math.floor((seed / 0x100000000) * limit);
  };
}

type Random = ReturnType<typeof randomOf>;

/** A value of any kind, which may hold itself and others twice. */
function makeValue(random: Random, seen: unknown[], depth = 0): unknown {
  const text = (): string => ['', 'a', 'häuser', '__proto__', '12', '😀'.repeat(random(40))][random(6)]!;
  // Functions, so that only the chosen kind draws numbers and builds something.
  const simple = [
    () => undefined,
    () => null,
    () => random(2) === 1,
    () => random(2) * 1e9 - random(1e9),
    () => random(1000) / 7,
    text,
    () => new Date(random(1e9)),
    () => new ByteArray().__wrap(Uint8Array.from({ length: random(5) }, () => random(256))),
  ];
  // From depth 5 on only simple kinds are left, which ends the recursion. Above that, kind 8
  // repeats an earlier holder and 9 to 11 make a new one, as does 8 while there is none.
  const kind = random(depth > 4 ? simple.length : simple.length + 4);
  if (kind < simple.length) return simple[kind]!();
  if (kind === simple.length && seen.length) return seen[random(seen.length)];
  const inner = (): unknown => makeValue(random, seen, depth + 1);
  const holder: any = [[], {}, new Dictionary()][random(3)];
  // Entered before it is filled, so an inner value can be the holder itself: that makes the
  // cycles.
  seen.push(holder);
  for (let i = random(6); i > 0; i--)
    if (holder instanceof Dictionary) holder.__set(inner(), inner());
    else if (Array.isArray(holder) && random(4)) holder.push(inner());
    else Object.defineProperty(holder, text() || 'x', { value: inner(), ...open });
  return holder;
}
/**
 * `defineProperty` makes a hidden, fixed member unless told otherwise. It is used because
 * assigning to `__proto__` would change the prototype instead of adding a member.
 */
const open = { writable: true, enumerable: true, configurable: true };

const bytesOf = (value: unknown, encoding: number): ByteArray => {
  const bytes = new ByteArray();
  bytes.objectEncoding = encoding;
  bytes.writeObject(value);
  bytes.position = 0;
  return bytes;
};

/** Reads damaged bytes: a value or an error, soon, and nothing else has changed. */
function readDamaged(bytes: ByteArray, label: string): void {
  const start = performance.now();
  try {
    bytes.readObject();
  } catch {
    // An error is a good end.
  }
  const ms = performance.now() - start;
  expect(ms, label).toBeLessThan(500);
  expect(Object.keys(Object.prototype), label).toEqual([]);
  expect(([] as any).polluted ?? ({} as any).polluted, label).toBeUndefined();
}

test('values come back, damaged ones end soon', () => {
  for (let seed = 1; seed <= 10_000; seed++) {
    const random = randomOf(seed);
    const seen: unknown[] = [];
    // The eight share `seen`, so a later one can point into an earlier one.
    const value = Array.from({ length: 8 }, () => makeValue(random, seen));
    const bytes = bytesOf(value, 3);
    // Written again, the copy gives the same bytes: no type, member or reference is lost.
    const copy = bytes.readObject();
    expect(bytes.bytesAvailable, `seed ${seed}`).toBe(0);
    expect(bytesOf(copy, 3).__data(), `seed ${seed}`).toEqual(bytes.__data());
    for (let i = 0; i < 10; i++) {
      const damaged = new ByteArray().__fromByteArray(bytes, true);
      damaged.objectEncoding = random(4) ? 3 : 0;
      // One to four bytes are overwritten, with an extreme, with a number in the range of the
      // markers (0 to 17) or with any byte.
      for (let hits = 1 + random(4); hits > 0; hits--)
        damaged.__set(random(damaged.length), [0, 255, random(18), random(256)][random(4)]!);
      if (random(3) === 0) damaged.length = random(damaged.length);
      readDamaged(damaged, `seed ${seed}, damage ${i}`);
    }
  }
});

test('noise ends soon', () => {
  for (let seed = 1; seed <= 100_000; seed++) {
    const random = randomOf(seed);
    const noise = new ByteArray().__wrap(
      Uint8Array.from({ length: 1 + random(200) }, () => random(random(2) ? 20 : 256)),
    );
    noise.objectEncoding = random(2) * 3;
    readDamaged(noise, `seed ${seed}`);
  }
});
