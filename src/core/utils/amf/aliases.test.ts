/*
 * Checks the lookups between classes and aliases, each of which follows its own latest
 * registration. Registrations outlast a test, since the maps belong to the module.
 */
import { expect, test } from 'vitest';
import { getAliasByClass, getClassByAlias, registerClassAlias } from './aliases';

test('the last word counts in each direction', () => {
  class Hero {}
  class Villain {}
  registerClassAlias('hero', Hero);
  registerClassAlias('champion', Hero);
  expect([getAliasByClass(Hero), getClassByAlias('hero'), getClassByAlias('champion')]).toEqual([
    'champion',
    Hero,
    Hero,
  ]);
  // Moves the alias to another class, yet `Hero` still answers with it.
  registerClassAlias('champion', Villain);
  expect([getAliasByClass(Hero), getClassByAlias('champion')]).toEqual(['champion', Villain]);
  registerClassAlias(null, Villain);
  expect([getAliasByClass(Villain), getClassByAlias(null)]).toEqual([null, Villain]);
});

test('received names reach registered classes alone', () => {
  // A plain object used as the table would find inherited members under the first three names.
  for (const alias of ['constructor', 'toString', '__proto__', 'nobody'])
    expect(getClassByAlias(alias)).toBe(undefined);
  expect(getAliasByClass(class {})).toBe(undefined);
});
