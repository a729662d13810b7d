/*
 * Checks in a real page how values and calls pass between a movie and the page's scripts. The
 * order of the tests matters: the callback element is made once, at the first callback or call,
 * and keeps its id. The first test must therefore set `objectID` before any other test makes a
 * call.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { publishPackages } from '../app/compat';
import { Dictionary } from '../core/utils/Dictionary';
import { VectorInt } from '../core/vector/vectors';
import { XML } from '../core/xml/XML';
import { as3 } from '../kernel/class';
import { ExtensionContext } from './ExtensionContext';
import { ExternalInterface } from './ExternalInterface';

const page = window as any;
// Each test puts its own `game` on the window, so it is removed before the next one runs.
afterEach(() => {
  delete page.game;
});

/**
 * Has one member of each kind, to show which ones reach the page: only `life` and `name` are
 * expected there. It is dynamic so that a test can add `friends`.
 */
class Hero {
  static {
    as3(this, 'test::Hero', { dynamic: true });
  }
  static readonly MAX = 3;
  readonly kind = 'knight';
  life: int = 3;
  private _secret = 1;
  get name(): string {
    return `Arn ${this._secret}`;
  }
  set order(value: string) {}
}

test('the page finds the callbacks under the id that counted first, whatever their names', () => {
  ExternalInterface.objectID = 'movie';
  ExternalInterface.addCallback('data', (...values: unknown[]) => [values, new Hero()]);
  ExternalInterface.objectID = 'other';
  ExternalInterface.addCallback('fail', () => {
    throw new RangeError('too far');
  });
  // `more` must be empty: both callbacks sit on one element, although the id was changed between
  // them.
  const [element, ...more] = document.querySelectorAll<any>('head > object');
  expect([element.id, more, ExternalInterface.objectID]).toEqual(['movie', [], 'other']);
  const asked = { a: 1 };
  const [[given], hero] = element.data(asked);
  expect(hero).toEqual({ life: 3, name: 'Arn 1' });
  expect(given).toEqual(asked);
  expect(() => element.fail()).toThrow('too far');
});

test('values for the page are plain, however deep they lie', () => {
  // The page's packages must leave the method as it is.
  publishPackages({});
  page.game = { keep: (value: unknown) => (page.game.kept = value) };
  const hero: any = new Hero();
  const [dictionary, date] = [new Dictionary(), new Date(5)];
  dictionary.__set(1, hero);
  // As a plain assignment this key would set the prototype of the copy, so the test asks for it as
  // an entry of its own.
  dictionary.__set('__proto__', date);
  hero.friends = [VectorInt.create(1, 2), null, undefined, parseInt];
  const kept = ExternalInterface.call('game.keep', [dictionary, hero]);
  // The page's answer comes back as the same object, without another conversion.
  expect(kept).toBe(page.game.kept);
  const plain = { life: 3, name: 'Arn 1', friends: [[1, 2], null, undefined, parseInt] };
  expect(Object.entries(kept[0])).toEqual([
    ['1', plain],
    ['__proto__', date],
  ]);
  expect(Object.keys(kept[1])).toEqual(['life', 'name', 'friends']);
  expect([kept[1].constructor, kept[1].friends[0].constructor]).toEqual([Object, Array]);
  // Cleared so that the last line can show that the page's function was not reached: values are
  // converted before the script runs.
  page.game.kept = null;
  hero.friends.push({ of: hero });
  expect(() => ExternalInterface.call('game.keep', hero)).toThrow('a value that contains itself');
  expect(page.game.kept).toBe(null);
});

// Each row holds a script, its values and the answer. `game.my_function` and `game.returnHome`
// contain keywords only as parts of names, so they must still be called as names. `game.level`
// turns into `return game.level(__arg…)` without arguments; calling the number 7 throws, and the
// answer is null.
test.each<[unknown, unknown[], unknown]>([
  ['game.add', [1, 2], 3],
  ['game.add(4, 5)', [], 9],
  ['game.my_function', [3], 'my 3'],
  ['game.returnHome', [], 'home'],
  ['return game.level', [], 7],
  ['game.level = 8', [], undefined],
  ['function (a) { return a * 2; }', [3], 6],
  [' function named() { return __arg0 * 2; };\n', [3], 6],
  [new XML('<script><![CDATA[if (__arg0 < 5) return "few"]]></script>'), [3], 'few'],
  [new XML('<script><![CDATA[function (a) { return a && "]"; }]]></script>'), [3], ']'],
  [new XML('<script>game.add</script>'), [1, 1], 2],
  // What fails.
  ['game.level', [], null],
  ['game.missing', [], null],
  ['game.fail', [], null],
  ['function (', [], null],
])('%s', (script, values, result) => {
  page.game = {
    level: 7,
    add: (a: number, b: number) => a + b,
    my_function: (a: number) => `my ${a}`,
    returnHome: () => 'home',
    fail: vi.fn(() => {
      throw new Error();
    }),
  };
  expect(ExternalInterface.call(script, ...values)).toBe(result);
});

test('what is no script is refused; extensions are missing', () => {
  // This error is thrown before `call` enters its `try`, so it reaches the caller and is not
  // turned into null.
  for (const script of [null, 5, true]) expect(() => ExternalInterface.call(script)).toThrow(/cannot convert/);
  const create = (id: unknown) => () => (ExtensionContext as any).createExtensionContext(id, '');
  expect(create(null)).toThrow(expect.objectContaining({ errorID: 2004 }));
  expect(create('com.example')).toThrow('no native extension');
});
