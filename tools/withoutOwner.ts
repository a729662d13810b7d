import type { Plugin } from 'vite';
import { knownSettings } from '../src/sdk/knownSettings.ts';
import { usualOf } from './checkSettings.ts';

const bundle = {
  mobile: '.mobile.dm',
  desktop: '.desktop.dm',
  prefix: 'com.corvane.',
  markets: { huawei: 'huawei', other: 'partners' },
};

/** `settings.json` before anybody fills it in. */
export const blankSettings = { ...(usualOf(knownSettings) as object), bundle };

/** The tags that the built page has of its own. All else in it is the owner's: scripts of portals, styles, pictures that count visits. */
const ownTags =
  /<!doctype.*?>|<\/?(html|head|body)\b.*?>|<meta charset.*?>|<meta\s+name="(viewport|color-scheme)".*?>|<link rel="icon".*?>|<script (data-sdk="assets|async src="assets\/loader).*?<\/script>/gs;
export const blankPage = (page: string): string => page.match(ownTags)!.join('\n');

/**
 * The project as it is before an owner fills it in. Tests see no other: with his accounts, ads and scripts they would fail, and send to his
 * servers.
 */
export function withoutOwner(): Plugin {
  return {
    name: 'without-owner',
    enforce: 'pre',
    config: () => ({ publicDir: false }),
    load(id) {
      if (id.endsWith('/sdk/settings.json')) return JSON.stringify(blankSettings);
      // The exception is the setup of the publisher's own ads.
      const [, name] = /\/ad\/config\/(?!default_crosspromo)(\w+)\.json\?raw$/.exec(id) ?? [];
      if (!name) return null;
      return `export default ${JSON.stringify(name === 'default' ? '{ "providers": [], "placements": [] }' : '')}`;
    },
    generateBundle: {
      order: 'post',
      handler(_, { 'index.html': page }) {
        if (page?.type === 'asset') page.source = blankPage(String(page.source));
      },
    },
  };
}
