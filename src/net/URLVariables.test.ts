/*
 * Checks how a query is parsed into members and written back. The table covers parsing, including
 * whole addresses and names without a value. The other tests cover names that clash with inherited
 * ones and values that were set by hand.
 */
import { expect, test } from 'vitest';
import { URLVariables } from './URLVariables';

// Entries are compared as lists, so their order counts too. Decoding happens once: "%2541" becomes
// "%41", not "A".
test.each<[string, object]>([
  ['a=1&b=2', { a: '1', b: '2' }],
  ['a=1&a=2&a=3', { a: ['1', '2', '3'] }],
  ['flag', { flag: '' }],
  ['a=1&&b=2', { a: '1', b: '2' }],
  ['x=a+b&y=100%25&z=%2541', { x: 'a b', y: '100%', z: '%41' }],
  ['page.html?x=1', { x: '1' }],
  ['x=1?y=2', { x: '1?y=2' }],
  ['https://game.example/play?x=%C3%A9#y=2', { x: 'é' }],
  ['https://game.example/', {}],
  // Addresses for a lenient reader.
  ['xml:lang=en&x=1', { 'xml:lang': 'en', x: '1' }],
  ['http://[=1', { 'http://[': '1' }],
  ['', {}],
])('%s', (text, variables) => expect(Object.entries(new URLVariables(text))).toEqual(Object.entries(variables)));

test('names that every object has are names like others', () => {
  const names = ['toString', 'constructor', 'decode', '__proto__', 'hasOwnProperty'];
  const text = names.map(name => `${name}=1`).join('&');
  const variables = new URLVariables(text);
  expect(Object.getPrototypeOf(variables)).toBe(URLVariables.prototype);
  expect(Object.entries(variables)).toEqual(names.map(name => [name, '1']));
  // `decode` and `toString` are now variables with the value "1", so the methods have to be taken
  // from the prototype.
  URLVariables.prototype.decode.call(variables, '__proto__=2');
  expect(Object.getOwnPropertyDescriptor(variables, '__proto__')!.value).toEqual(['1', '2']);
  expect(URLVariables.prototype.toString.call(variables)).toBe(text.replace('__proto__=1', '__proto__=1&__proto__=2'));
});

test('what is there is kept and written', () => {
  const variables = new URLVariables();
  // A value of 0 counts as held, so decoding makes a list of it.
  variables.a = 0;
  variables.decode('a=1');
  expect(variables.a).toEqual([0, '1']);
  Object.assign(variables, { a: '1 2', b: ['x', 'é'], empty: [], none: null, 7: "!~*'()", cut: '\ud83d' });
  // Integer names come first in any object, an empty list writes nothing, and the half emoji is
  // written as U+FFFD.
  expect(String(variables)).toBe("7=!~*'()&a=1%202&b=x&b=%C3%A9&none=null&cut=%EF%BF%BD");
  expect(() => variables.decode(null!)).toThrow(expect.objectContaining({ errorID: 1009 }));
});
