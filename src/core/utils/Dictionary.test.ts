/*
 * Checks `Dictionary` with strong and weak keys: which keys count as the same, what happens to
 * functions stored as values, and when weak entries vanish. The shared cases run once for each
 * kind of dictionary and expect the same answers from both. Members that only translated scripts
 * call are reached through `script`, which drops the static type. The last test depends on garbage
 * collection, so it waits for the result and then reads the shared count of finalized references.
 */
import { expect, test, vi } from 'vitest';
import { __bind } from '../../app/compat';
import { closure, type Fn } from '../../kernel/class';
import { keysOf, valuesOf } from '../../kernel/iteration';
import { collectUntil } from '../../testing/garbage';
import { Dictionary } from './Dictionary';
import { WeakTokenStats } from './pools/WeakTokenStats';
import { Proxy } from './Proxy';

/** The members that only translated scripts call. */
const script = (dictionary: Dictionary): Record<string, (...values: unknown[]) => unknown> => dictionary as any;

/**
 * Serves as a receiver of methods, as an object key and, itself, as a class used for key and
 * value.
 */
class Receiver {
  name = 'receiver';
  method(): string {
    return this.name;
  }
}

/** A method as translated code reads it: a new function every time. */
const readAgain = (receiver: Receiver): Fn => __bind(Reflect.get(receiver, 'method'), receiver);

test('an object that answers for every name can be a weak key', () => {
  const dictionary = new Dictionary(true);
  // This is the `Proxy` of this folder, whose `getProperty` throws unless overridden. Reading an
  // undeclared name on the key would therefore fail the test.
  const key = new Proxy();
  dictionary.__set(key, 1);
  expect([dictionary.__get(key), dictionary.__delete(key), dictionary.__has(key)]).toEqual([1, true, false]);
});

for (const weak of [false, true]) {
  test(`keys of all kinds, ${weak ? 'weak' : 'strong'}`, () => {
    const dictionary = new Dictionary(weak);
    const object = {};
    const keys = [1, 'a', true, null, object, Receiver];
    keys.forEach((key, i) => dictionary.__set(key, i));
    expect(keys.map(key => dictionary.__get(key))).toEqual([0, 1, 2, 3, 4, 5]);
    // The number 1 is stored as "1", so loops give the text; the other keys come back as they went
    // in.
    expect([...keysOf(dictionary)]).toEqual(['1', ...keys.slice(1)]);
    expect(valuesOf(dictionary)).toEqual([0, 1, 2, 3, 4, 5]);
    expect(dictionary.__get('1')).toBe(0);

    // A key that was never stored has no weak key to be found by, so the lookup falls back on the
    // object itself and misses.
    const stranger = {};
    expect([dictionary.__get(stranger), dictionary.__has(stranger), dictionary.__delete(stranger)]).toEqual([
      undefined,
      false,
      false,
    ]);
    expect([dictionary.__get(null), dictionary.__delete(object), dictionary.__has(object)]).toEqual([3, true, false]);

    // The entry was just deleted, so this makes a new one. From 1, the first increment gives 2;
    // the second answers 2 and leaves 3.
    dictionary.__set(object, 1);
    script(dictionary).__preinc!(object);
    expect(script(dictionary).__postinc!(object)).toBe(2);
    expect([dictionary.__get(object), valuesOf(dictionary).length]).toEqual([3, 6]);
    // A missing entry reads as undefined, and counting down from that gives NaN.
    expect(script(dictionary).__predec!('missing')).toBeNaN();
  });

  test(`a method is one key however it was read, ${weak ? 'weak' : 'strong'}`, () => {
    const dictionary = new Dictionary(weak);
    const receiver = new Receiver();
    dictionary.__set(closure(receiver, 'method'), 1);
    expect(dictionary.__get(closure(receiver, 'method'))).toBe(1);
    const again = readAgain(receiver);
    // A fresh function is another identity, so the plain lookup misses. The `__F` members first
    // look for a stored function with the same receiver and target.
    expect(dictionary.__get(again)).toBeUndefined();
    expect(script(dictionary).__get__F!(again)).toBe(1);
    // The target is the same but the receiver is not, so this is another key.
    expect(script(dictionary).__get__F!(readAgain(new Receiver()))).toBeUndefined();
    expect(script(dictionary).__delete__F!(again)).toBe(true);
  });
}

test('functions become methods of the dictionary, classes and methods stay', () => {
  const dictionary = new Dictionary();
  const method = closure(new Receiver(), 'method');
  dictionary.__set('class', Receiver);
  dictionary.__set('method', method);
  // Called below without a receiver, this still answers the dictionary, because `__set` has bound
  // it.
  dictionary.__set('function', function (this: unknown) {
    return this;
  });
  expect(dictionary.__get('class')).toBe(Receiver);
  expect(dictionary.__get('method')).toBe(method);
  expect(dictionary.__get('function')()).toBe(dictionary);
  // This name is answered without any entry of its own.
  expect(dictionary.__get('hasOwnProperty')('class')).toBe(true);
  expect(dictionary.__has('hasOwnProperty')).toBe(true);
  expect(JSON.stringify({ dictionary })).toBe('{"dictionary":"Dictionary"}');
});

test('weak keys go when nothing else holds them, methods with their receivers', async () => {
  const first = new Dictionary(true);
  const second = new Dictionary(true);
  const kept = new Receiver();
  // In a function of its own, so that no variable holds the objects.
  (() => {
    // One object is a key in two dictionaries: deleting it from the second must leave the entry of
    // the first.
    const both = {};
    first.__set(both, 'first');
    second.__set(both, 'second');
    first.__set({}, 'lost');
    // Nothing else holds this function, yet its entry has to last as long as `kept` does.
    first.__set(readAgain(kept), 'method');
    first.__set(readAgain(new Receiver()), 'lost method');
    second.__set(kept, 'kept');
    second.__delete(both);
    expect(first.__get(both)).toBe('first');
  })();
  // The count is static, so it starts again here.
  WeakTokenStats.__count = 0;
  await collectUntil(() => expect(valuesOf(first)).toEqual(['method']));
  expect([...keysOf(first)].map(method => method())).toEqual(['receiver']);
  expect(valuesOf(second)).toEqual(['kept']);
  vi.mocked(console.error).mockImplementation(() => {});
  WeakTokenStats.print();
  WeakTokenStats.print();
  // Two prints make one message: the second has nothing new to tell.
  expect(vi.mocked(console.error).mock.calls).toEqual([
    ['%cWeakToken', 'color: white; background: grey', expect.stringMatching(/^\d+ references finalized$/)],
  ]);
  vi.mocked(console.error).mockClear();
});
