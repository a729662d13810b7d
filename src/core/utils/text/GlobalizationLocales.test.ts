/*
 * Checks that requested locale ids resolve to entries of the list, and that odd requests still
 * give a usable one.
 */
import { expect, test } from 'vitest';
import { GlobalizationLocales } from './GlobalizationLocales';

const { LOCALES } = GlobalizationLocales;
const actual = (requested: string | null): string => GlobalizationLocales.getActualLocaleIDName(LOCALES, requested);

// Anything from the @ on is ignored. A region that isn't listed, as in de-LU, falls back to the
// first entry of its language.
for (const [requested, locale] of [
  ['de-AT', 'de-AT'],
  ['de_at@collation=phonebook', 'de-AT'],
  ['de', 'de-DE'],
  ['de-LU', 'de-DE'],
  ['zh-Hant', 'zh-TW'],
  ['zh-Hans-SG', 'zh-SG'],
] as const)
  test(`${requested} is ${locale}`, () => expect(actual(requested)).toBe(locale));

test('whatever is asked for, the platform accepts the answer', () => {
  const answers = ['i-default', '', null, 'no such locale', '__proto__', ...LOCALES].map(actual);
  expect(answers.filter(locale => !/^[a-z]+-[A-Z]{2}$/.test(locale))).toEqual([]);
  expect(() => answers.map(locale => new Intl.NumberFormat(locale))).not.toThrow();
  // With an empty list even the user's own locale finds no match, which leaves the fixed answer.
  expect(GlobalizationLocales.getActualLocaleIDName([], 'de')).toBe('en-US');
});
