/*
 * Pins down how vectors behave for scripts: what is stored for a written value, when a length may
 * change, which errors are raised, and how vectors are described by name. Most tests build a
 * vector with a typed class, act on it, and compare a spread copy of its elements, so that holes
 * and stored types show. Expected errors are matched by class name and number, since scripts can
 * tell them apart by these.
 */
import { expect, test } from 'vitest';
import { bindTo, definitionOf } from '../../kernel/class';
import { classInfo, getClassInfo } from '../../kernel/classInfo';
import { keysOf, valuesOf } from '../../kernel/iteration';
import { RETURNINDEXEDARRAY } from '../../kernel/sort';
import { Point } from '../geom/Point';
import { Vector3D } from '../geom/Vector3D';
import type { VectorClass } from './defineVector';
import { VectorAny } from './VectorAny';
import * as vectors from './vectors';

const { VectorBoolean, VectorFunction, VectorInt, VectorNumber, VectorObject, VectorString, VectorUint } = vectors;
const { VectorVector3D, VectorVectorNumber } = vectors;
/**
 * Matches an error by name and number, and by its message only where one is given.
 */
const refused = (name: string, errorID: int, message?: string) =>
  expect.objectContaining({ name, errorID, ...(message && { message }) });
// oxlint-disable-next-line no-sparse-arrays
const holey = (): unknown[] => [1, '2', null, ,];

// Columns are type name, class, values written and values stored. Integers wrap to 32 bits:
// 2147483648 is stored as -2147483648 in an int vector, and 4294967297 as 1 in a uint one. Boolean
// vectors keep 1, 0, "0" and the empty string as they are, but turn 2 and "abc" into true.
for (const [name, cls, given, stored] of [
  ['String', VectorString, [5, null, undefined, 'x'], ['5', null, null, 'x']],
  ['Number', VectorNumber, [1, ' 2 ', null, undefined, true], [1, 2, 0, NaN, 1]],
  ['int', VectorInt, [3.7, -3.7, 2147483648, '12', undefined], [3, -3, -2147483648, 12, 0]],
  ['uint', VectorUint, [-1, 4294967297], [4294967295, 1]],
  ['Boolean', VectorBoolean, [1, 0, '0', '', 2, 'abc', null], [1, 0, '0', '', true, true, false]],
  ['Object', VectorObject, [1, 'a', undefined], [1, 'a', null]],
] as [string, VectorClass<any>, unknown[], unknown[]][]) {
  test(`Vector.<${name}> converts what is written`, () => {
    const pushed = new cls();
    pushed.push(...given);
    const written = new cls(1);
    // Replaces the default element that the constructor made, so nothing but converted values
    // remains.
    written.splice(0, 1, ...given);
    written.unshift(given[0]);
    written.__set(written.length, given[1]);
    expect([...cls.create(...given)]).toEqual(stored);
    // Needs a copy, because `from` makes the array itself the vector and would convert the values
    // that `map` reads below.
    expect([...cls.from(given.slice())]).toEqual(stored);
    expect([...pushed]).toEqual(stored);
    expect([...written]).toEqual([stored[0], ...stored, stored[1]]);
    expect(Array.from(pushed.map((_: unknown, i: number) => given[i]))).toEqual(stored);
  });
}

test('an array becomes a vector without being copied', () => {
  const array = holey();
  const vector = VectorNumber.from(array);
  expect(vector).toBe(array);
  // The hole at the end reads as undefined and becomes NaN, while null becomes 0.
  expect([...vector]).toEqual([1, 2, 0, NaN]);
  expect(vector).toBeInstanceOf(VectorNumber);
  expect(VectorString.from(vector)).toBe(array);
  // The numbers are converted a second time, in place, hence "0" and "NaN" where null and the hole
  // were.
  expect([...vector]).toEqual(['1', '2', '0', 'NaN']);
  expect(() => (VectorAny as any).from()).toThrow(
    refused('Error', 1112, 'Argument count mismatch on class coercion.  Expected 1, got 0.'),
  );
  expect(() => VectorAny.from(null)).toThrow(
    refused('Error', 1034, 'Type Coercion failed: cannot convert null to __AS3__.vec.Vector$any.'),
  );
});

test('what was never written reads as the default of the type', () => {
  // Index 0 exists but was not written, index 10 lies outside; both must read alike.
  const reads = [VectorNumber, VectorInt, VectorUint, VectorBoolean, VectorString, VectorVector3D].map(cls => [
    new cls(3).__get(0),
    new cls(3).__get(10),
  ]);
  expect(reads).toEqual([
    [0, 0],
    [0, 0],
    [0, 0],
    [false, false],
    [undefined, undefined],
    [undefined, undefined],
  ]);
  expect([...new VectorNumber(2)]).toEqual([0, 0]);
  // `__has` compares the index with the length, so an unwritten element counts as present.
  expect(new VectorString(3).__has(2)).toBe(true);
  expect(new VectorString(3).__has(3)).toBe(false);
});

test('a length that no memory holds is refused before anything is filled', () => {
  // As an unsigned number -1 is 4294967295, far above the limit of 33554432.
  expect(() => new VectorNumber(-1)).toThrow(refused('RangeError', 1125));
  expect(() => new VectorAny(1e9)).toThrow(refused('RangeError', 1125));
});

test('indexed writes append at the end and nowhere else', () => {
  const vector = VectorInt.create(1, 2, 3);
  // Index 3 equals the length, so this appends, and the answer is the converted value.
  expect(vector.__set(3, '4')).toBe(4);
  expect(() => vector.__set(6, 1)).toThrow(refused('RangeError', 1125, 'The index 6 is out of range 4.'));
  expect(() => vector.__set(-1, 1)).toThrow(refused('RangeError', 1125));
  // The answer is true although nothing is removed, as the next line shows.
  expect(vector.__delete(0)).toBe(true);
  expect([...vector]).toEqual([1, 2, 3, 4]);
});

test('a fixed vector keeps its length', () => {
  const fixed = new VectorNumber(2, true);
  // Even calls that would change nothing, such as `push()` or `splice(0, 0)`, are refused, because
  // the check runs before any work.
  const resize: ((v: typeof fixed) => unknown)[] = [
    v => v.push(),
    v => v.pop(),
    v => v.shift(),
    v => v.unshift(),
    v => v.splice(0, 0),
    v => v.insertAt(0, 1),
    v => v.removeAt(0),
    v => v.__set(2, 1),
  ];
  for (const step of resize)
    expect(() => step(fixed)).toThrow(refused('Error', 1126, 'Cannot change the length of a fixed Vector.'));
  // Writing an existing index and reversing leave the length alone, so both are allowed.
  expect(fixed.__set(0, '7')).toBe(7);
  expect([...fixed.reverse()]).toEqual([0, 7]);
  // A copy does not inherit the fixed length.
  expect(fixed.slice().fixed).toBe(false);
  // Assigning `length` is the one way to resize a fixed vector.
  fixed.length = 1;
  expect(fixed.length).toBe(1);
  expect([...keysOf(fixed)]).toEqual(['0']);
  // `from` lifts the fixed length of a vector given to it, so the push succeeds.
  expect(VectorNumber.from(fixed).push(1)).toBe(2);
});

test('insertAt refuses a value before it looks at the length', () => {
  const fixed = new VectorVector3D(1, true);
  // The same wrong value gives two errors on a fixed vector: `insertAt` converts first and `push`
  // checks the length first.
  expect(() => fixed.insertAt(0, new Point() as never)).toThrow(refused('TypeError', 1034));
  expect(() => fixed.push(new Point() as never)).toThrow(refused('Error', 1126));
});

test('after a refused value, push keeps what came before and the others change nothing', () => {
  const good = new VectorNumber();
  const bad = new VectorInt() as never;
  const vector = VectorVectorNumber.create(null);
  // The number is the length after the step. `push` stores one value at a time, so `good` stays
  // when `bad` is refused and the length goes from 1 to 2. The others convert all values before
  // they touch the vector, so the length stays 2.
  const steps: [(v: typeof vector) => unknown, number][] = [
    [v => v.push(good, bad), 2],
    [v => v.unshift(good, bad), 2],
    [v => v.splice(0, 2, good, bad), 2],
    [v => v.__set(0, bad), 2],
    [v => v.insertAt(0, bad), 2],
  ];
  for (const [step, length] of steps) {
    expect(() => step(vector)).toThrow(refused('TypeError', 1034));
    expect(vector.length).toBe(length);
  }
  expect([...vector]).toEqual([null, good]);
});

test('slices, splices and joins', () => {
  const vector = VectorInt.create(1, 2, 3, 4);
  // Negative positions count from the end: with four elements, `slice(-2)` starts at 2 and
  // `slice(1, -1)` ends before 3. An end before the start gives an empty vector.
  const cases: [VectorAny, number[]][] = [
    [vector.slice(), [1, 2, 3, 4]],
    [vector.slice(-2), [3, 4]],
    [vector.slice(2, 1), []],
    [vector.slice(1, -1), [2, 3]],
    [vector.concat(), [1, 2, 3, 4]],
    [vector.concat(VectorInt.create(5), VectorInt.create(6, 7)), [1, 2, 3, 4, 5, 6, 7]],
    [vector.filter(value => value % 2), [1, 3]],
  ];
  for (const [result, elements] of cases) {
    expect(result).toBeInstanceOf(VectorInt);
    expect([...result]).toEqual(elements);
  }
  // Goes in before the last element and is converted: 1, 2, 3, 9, 4.
  vector.insertAt(-1, 9.5);
  expect([vector.removeAt(10), vector.removeAt(-1), [...vector]]).toEqual([undefined, 4, [1, 2, 3, 9]]);
  // `concat` takes instances of the vector's own class; the untyped base therefore accepts typed
  // vectors, as the next check shows.
  for (const other of [new VectorNumber(), new VectorAny(), [], null])
    expect(() => vector.concat(other)).toThrow(refused('Error', 1034));
  expect(VectorAny.create(1).concat(vector).length).toBe(5);

  // Without a count everything from index 1 on is removed. The result is an untyped vector, which
  // is why it can store "x".
  const removed = vector.splice(1);
  expect([...removed]).toEqual([2, 3, 9]);
  expect(removed).not.toBeInstanceOf(VectorInt);
  expect(removed.__set(0, 'x')).toBe('x');
  // No arguments remove nothing, whereas a count of -1 becomes 4294967295 and removes the one
  // element left.
  expect([(vector as any).splice().length, vector.splice(0, -1).length, vector.length]).toEqual([0, 1, 0]);
});

test('sorts as arrays do, in place', () => {
  const vector = VectorInt.create(10, 9, 1);
  // The default order compares as text, "1", "10", "9", which stand at indexes 2, 0 and 1. The
  // vector itself must stay unsorted here, or the next checks would start from another order.
  expect(vector.sort(RETURNINDEXEDARRAY)).toEqual([2, 0, 1]);
  expect(vector.sort()).toBe(vector);
  expect([...vector]).toEqual([1, 10, 9]);
  expect([...vector.sort((a, b) => a - b)]).toEqual([1, 9, 10]);
  // Elements that compare as equal need not keep their places: 1, 9, 10 comes out as 9, 10, 1.
  expect([...vector.sort(() => 0)]).toEqual([9, 10, 1]);
  const points = VectorObject.create({ x: 2 }, { x: 1 });
  expect([...points.sortOn('x')]).toEqual([{ x: 1 }, { x: 2 }]);
});

// The last two columns are the element afterwards and the answer of the call. The sum is converted
// like any written value: 2147483647 plus 1 wraps in an int vector, and "a" plus 1 is "a1".
// `__postinc__F` stores "51" but answers the old "5".
for (const [name, cls, value, step, stored, answer] of [
  ['int', VectorInt, 2147483647, '__preinc', -2147483648, -2147483648],
  ['uint', VectorUint, 0, '__predec', 4294967295, 4294967295],
  ['Boolean', VectorBoolean, false, '__preinc', 1, 1],
  ['Boolean', VectorBoolean, 1, '__preinc', true, true],
  ['String', VectorString, 'a', '__preinc', 'a1', 'a1'],
  ['String', VectorString, null, '__preinc', '1', '1'],
  ['*', VectorAny, '5', '__postinc__F', '51', '5'],
  ['*', VectorAny, undefined, '__preinc', NaN, NaN],
] as [string, VectorClass<any>, unknown, '__preinc', unknown, unknown][]) {
  test(`${step} of ${String(value)} in Vector.<${name}>`, () => {
    const vector = cls.create(value);
    expect(vector[step](0)).toEqual(answer);
    expect(vector[0]).toEqual(stored);
  });
}

test('functions are bound to the vector that they are written to', () => {
  function receiver(this: unknown): unknown {
    return this;
  }
  const bound = bindTo(new Point(), receiver);
  // `create` converts with the class as receiver, `push` with the vector, and `insertAt` leaves
  // the function unbound.
  const vector = VectorFunction.create(receiver);
  vector.push(receiver, bound, 5 as never, Point as never);
  vector.insertAt(0, receiver);
  // `insertAt` moved everything up by one, so index 1 holds the function from `create` and index 2
  // the first one pushed.
  expect(vector[1]!()).toBe(VectorFunction);
  expect(vector[2]!()).toBe(vector);
  expect([vector[0], vector[3], vector[4], vector[5]]).toEqual([receiver, bound, 5, Point]);
  // `map` binds to the vector it reads from, not to the new one.
  expect(vector.map(() => receiver)[0]!()).toBe(vector);
});

test('loops see elements only', () => {
  const vector = VectorString.from(['a', 'b']);
  // Writing `fixed` gives the vector a key of its own, which loops must still pass over.
  vector.fixed = true;
  expect([[...keysOf(vector)], valuesOf(vector)]).toEqual([
    ['0', '1'],
    ['a', 'b'],
  ]);
});

test('all classes are found by name and described by one rule', () => {
  const lengths = Object.fromEntries(
    Object.entries(classInfo)
      .filter(([name]) => name.startsWith('__AS3__'))
      .map(([name, text]) => [name.slice('__AS3__.vec::Vector$'.length), text.length]),
  );
  // Lengths of the JSON records stand in for their full text. Names of equal length give equal
  // records, as String and Object with 1919, while Number has 2034 because its record lists a
  // `__get` too. A new typed vector needs an entry here.
  expect(lengths).toEqual({
    any: 3476,
    int: 1935,
    uint: 1968,
    Number: 2034,
    Boolean: 2067,
    String: 1919,
    Function: 1983,
    Object: 1919,
    Vector$Number: 2221,
    flash_DOT_desktop_DOT_MacFilePromiseWrapper: 3061,
    flash_DOT_display_DOT_BitmapData: 2709,
    flash_DOT_display_DOT_IGraphicsData: 2805,
    flash_DOT_display_DOT_NativeWindow: 2773,
    flash_DOT_display_DOT_Stage3D: 2613,
    flash_DOT_filesystem_DOT_StorageVolume: 2901,
    flash_DOT_geom_DOT_Vector3D: 2549,
    flash_DOT_media_DOT_StageWebView: 2709,
    flash_DOT_net_DOT_InterfaceAddress: 2773,
    flash_DOT_net_DOT_NetStream: 2549,
    flash_DOT_net_DOT_NetworkInterface: 2773,
    flash_DOT_sampler_DOT_ScriptMember: 2773,
    flash_DOT_system_DOT_Worker: 2549,
    flash_DOT_text_DOT_engine_DOT_ContentElement: 3069,
    flash_DOT_text_DOT_engine_DOT_TabStop: 2845,
    flash_DOT_text_DOT_engine_DOT_TextLineMirrorRegion: 3261,
    flash_DOT_text_DOT_ime_DOT_CompositionAttributeRange: 3325,
  });
  for (const name of Object.keys(lengths)) {
    // Classes are looked up with a dot before "Vector", their records with two colons.
    const cls = definitionOf(`__AS3__.vec.Vector$${name}`) as VectorClass<unknown>;
    expect(new cls()).toBeInstanceOf(VectorAny);
    expect(getClassInfo(`__AS3__.vec::Vector$${name}`)!.n).toBe(`__AS3__.vec::Vector$${name}`);
  }
  expect(Array.isArray(new VectorVector3D())).toBe(true);
  expect(VectorVector3D.create(new Vector3D(1)).length).toBe(1);
});
