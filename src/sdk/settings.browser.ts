import { expect, test } from 'vitest';
import page from '../../docs/sdk.md?raw';
import { pluginProviders } from './ads/plugins/rows';
import { scriptProviders } from './ads/scripts/rows';
import { videoProviders } from './ads/video/rows';
import { knownSettings, portalNames, type Known } from './knownSettings';
import { ServiceProvider } from './portals/portals';
import type { Settings } from './settings';
import file from './settings.json?raw';

/** All settings, like "ads.hosts.aol.server". */
const namesIn = (known: Known, path: string): string[] =>
  typeof known === 'string'
    ? [path]
    : Object.entries('anyOf' in known ? known.anyOf : known).flatMap(([name, one]) =>
        namesIn(one, path ? `${path}.${name}` : name),
      );
const settings = namesIn(knownSettings, '');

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
  expect({
    missing: settings.filter(name => !told.some(names => names.test(name))),
    unknown: told.filter(names => !settings.some(name => names.test(name))),
  }).toEqual({ missing: [], unknown: [] });
});

test('the settings and docs/sdk.md know all portals', () => {
  expect(portalNames).toEqual(Object.values(ServiceProvider));
  expect(portalNames.filter(name => !new RegExp(`[\`"]${name}[\`"]`).test(page))).toEqual([]);
});

const providers = [...videoProviders, ...scriptProviders, ...pluginProviders];

test('the settings know what each network needs', () => {
  const { hosts, accounts } = knownSettings.ads;
  const known = (name: string): object => ({ ...hosts.anyOf[name]?.anyOf, ...accounts.anyOf[name]?.anyOf });
  const lacking = providers.filter(({ name, needs }) => ['vpaidMode', ...needs].some(need => !(need in known(name))));
  expect(lacking.map(({ name }) => name)).toEqual([]);
});

// Owners may strike out networks that they don't use.
const isFilledIn = file.includes('://');
test.skipIf(isFilledIn).each(['hosts', 'accounts'] as const)('settings.json offers ads.%s of each network', kind => {
  const known = Object.entries(knownSettings.ads[kind].anyOf).map(([name, { anyOf }]) => [
    name,
    // Any of them can have this one.
    Object.keys(anyOf).filter(value => value !== 'vpaidMode'),
  ]);
  const { ads } = JSON.parse(file) as Settings;
  const offered = Object.entries(ads[kind]).map(([name, values]) => [name, Object.keys(values)]);
  expect(Object.fromEntries(offered)).toEqual(Object.fromEntries(known));
});
