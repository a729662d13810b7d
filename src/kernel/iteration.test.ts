import { expect, test } from 'vitest';
import { as3 } from './class';
import { keysOf, valuesOf } from './iteration';
import { CASEINSENSITIVE, DESCENDING, NUMERIC, RETURNINDEXEDARRAY, UNIQUESORT, sort, sortOn } from './sort';

class Unit {
  static {
    as3(this, 'test::Unit', { dynamic: true });
  }
  life = 3;
  hit(): void {}
}

test('a for-in visits what was added to an object, not what its class declares', () => {
  const unit = Object.assign(new Unit(), { shield: 7 });
  expect([...keysOf(unit)]).toEqual(['shield']);
  expect(valuesOf(unit)).toEqual([7]);
  expect([...keysOf({ a: 1, b: 2 })]).toEqual(['a', 'b']);
  expect([[...keysOf('text')], [...keysOf(null)], valuesOf('ab'), valuesOf(undefined)]).toEqual([
    [],
    [],
    ['a', 'b'],
    [],
  ]);
});

test.each([
  ['grows', (list: number[]) => list.push(9), 4],
  ['shrinks', (list: number[]) => list.pop(), 2],
  ['grows at the front', (list: number[]) => list.unshift(8, 9), 5],
])('a loop over an array that %s follows it', (_, change, visits) => {
  const list = [1, 2, 3];
  const keys: string[] = [];
  for (const key of keysOf(list)) if (keys.push(key) === 1) change(list);
  expect(keys).toEqual(Array.from({ length: visits }, (_, i) => String(i)));
});

test('own sequences are used, and weak keys stand for what they refer to', () => {
  const key = {};
  const weak = (target?: object): object => ({ deref: () => target });
  const sequence = { __weakKeys: true, __iterator: (values: boolean) => (values ? [1, 2] : [weak(key), weak(), 'x']) };
  expect([...keysOf(sequence)]).toEqual([key, 'x']);
  expect(valuesOf(sequence)).toEqual([1, 2]);
});

const byNothing = (): number => 0;
test.each([
  [[10, 9, 100], [], [10, 100, 9]],
  [[10, 9, 100], [NUMERIC], [9, 10, 100]],
  [[10, 9, 100], [NUMERIC | DESCENDING], [100, 10, 9]],
  [[10, 9, 100], [NUMERIC | RETURNINDEXEDARRAY], [1, 0, 2]],
  [['b', 'B', 'a'], [CASEINSENSITIVE], ['a', 'b', 'B']],
  [['b', null, 'a'], [0], [null, 'a', 'b']],
  [['b', 'a', 'b'], [RETURNINDEXEDARRAY], [1, 0, 0]],
  [['a', 'c', 'b'], [byNothing], ['c', 'b', 'a']],
  [
    [2, 3, 1],
    [(a: number, b: number) => a - b, DESCENDING],
    [3, 2, 1],
  ],
] as [unknown[], [never], unknown[]][])('%j sorted by %j', (list, options, result) => {
  const before = list.slice();
  expect(sort(list, ...options)).toEqual(result);
  if (options.some((option: unknown) => typeof option === 'number' && option & RETURNINDEXEDARRAY))
    expect(list).toEqual(before);
});

test('sorting on fields', () => {
  const heroes = [
    { name: 'b', level: 10 },
    { name: null, level: 9 },
    { name: 'B', level: 9 },
  ];
  const levels = (list: unknown[]): unknown[] => list.map(hero => (hero as { level: number }).level);
  expect(sortOn(heroes.slice(), 'name', CASEINSENSITIVE)[0]).toBe(heroes[1]);
  expect(levels(sortOn(heroes.slice(), 'level', NUMERIC))).toEqual([9, 9, 10]);
  expect(sortOn(heroes.slice(), ['level', 'name'], [NUMERIC, DESCENDING])).toEqual([heroes[2], heroes[1], heroes[0]]);
  expect(sortOn([3, 20, 1], NUMERIC)).toEqual([1, 3, 20]);
  expect(() => sort([1], UNIQUESORT)).toThrow('UNIQUESORT is not implemented');
});
