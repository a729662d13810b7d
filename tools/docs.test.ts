import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { expect, test } from 'vitest';

const root = resolve(import.meta.dirname, '..');
const read = (file: string): string => readFileSync(join(root, file), 'utf8');
/** From the root, where documents name a file or folder. */
const path = /^(src|art|codec|tools|docs|e2e)\/([\w.-]+\/)*([\w.-]+\.\w+)?$|^[\w.]+\.(html|config\.ts)$/;

/** What a document names and nobody finds. In a list, the names behind a file are to be found in it. */
function lost(document: string): string[] {
  const text = read(document);
  const problems: string[] = [];
  for (const entry of text.split(/\n(?=- |\n)/)) {
    let file = '';
    for (const [, name = ''] of entry.matchAll(/`([^`\n]+)`/g))
      if (path.test(name)) {
        file = existsSync(join(root, name)) && !name.endsWith('/') ? name : '';
        if (!existsSync(join(root, name))) problems.push(`there is no ${name}`);
      } else if (entry.startsWith('- ') && file && !read(file).includes(name)) problems.push(`${file} has no ${name}`);
  }
  for (const [, link = ''] of text.matchAll(/\]\((?!https?:|#)([^)#]+)/g))
    if (!existsSync(join(root, dirname(document), link))) problems.push(`the link ${link} leads nowhere`);
  return problems;
}

test.each([
  'README.md',
  'codec/README.md',
  'docs/architecture.md',
  'docs/mechanisms.md',
  'docs/publishing.md',
  'docs/sdk.md',
])('%s names what is there', document => {
  expect(lost(document)).toEqual([]);
});

test('each line of the map names a file, so that a search for its words answers with that', () => {
  const [, map = ''] = read('docs/architecture.md').split(/^## Who fights$/m);
  const entries = map.split('\n').filter(line => /^(- | {2})/.test(line));
  expect(entries.filter(line => !Array.from(line.matchAll(/`([^`]+)`/g)).some(([, name]) => path.test(name!)))).toEqual(
    [],
  );
});

const strangers = 'src/sdk/testing/strangers/';
/** What each of those that stand in for others' scripts follows. */
const followed = readdirSync(join(root, strangers)).flatMap(file => {
  const [version] = /^\/\/ Follows .*?(versions? [\d.]*\d|\w+ 20\d\d)/.exec(read(strangers + file))?.slice(1) ?? [];
  return version ? [[file.replace('.ts', '').toLowerCase(), version] as const] : [];
});

test.each(followed)('docs/sdk.md tells the owner what the SDK follows: for %s it is %s', (name, version) => {
  const parts = read('docs/sdk.md').split(/\n(?=### |\| `)/);
  expect(parts.filter(part => part.toLowerCase().includes(name))).toContainEqual(expect.stringContaining(version));
});
