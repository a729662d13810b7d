import { expect, test } from 'vitest';
import page from '../../docs/sdk.md?raw';
import defaults from './settings.json';

/** All settings, like "ads.hosts.aol.server". */
const namesIn = (group: object, path = ''): string[] =>
  Object.entries(group).flatMap(([key, value]) => {
    const isGroup = value && typeof value === 'object' && !Array.isArray(value) && Object.keys(value).length;
    return isGroup ? namesIn(value, `${path}${key}.`) : path + key;
  });

/** The first cells of the page's tables of settings. In "`a.b`, `.c`" the second is "a.c". */
const told = Array.from(page.matchAll(/^\| setting .*\n\| -.*\n((?:\|.*\n)+)/gm), ([, rows]) =>
  rows!.match(/^\| .*? \|/gm)!,
)
  .flat()
  .flatMap(cell => {
    const [first, ...others] = Array.from(cell.matchAll(/`(.+?)`/g), ([, name]) => name!);
    return [first!, ...others.map(other => first!.replace(/\.\w+$/, other))];
  })
  // A name tells all settings below it, and one in capitals stands for any.
  .map(name => new RegExp(`^${name.replace(/\b[A-Z]+\b/, '\\w+')}(\\.|$)`));

test('docs/sdk.md tells each setting, and no other', () => {
  const settings = namesIn(defaults);
  expect({
    missing: settings.filter(name => !told.some(names => names.test(name))),
    unknown: told.filter(names => !settings.some(name => names.test(name))),
  }).toEqual({ missing: [], unknown: [] });
});
