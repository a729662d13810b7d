import { existsSync, readFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { expect, test } from 'vitest';

const root = resolve(import.meta.dirname, '..');
const file = /^(?!dist\/)([\w.-]+\/)*[\w.-]+\.(ts|mjs|cpp|py|svg|txt|json|html|md|sh)$/;
const folder = /^(src|art|codec|tools|docs|e2e)\/([\w.-]+\/)*$/;

/** The folder or file that a column's head names. */
const placeIn = (head = ''): string => /`([\w./-]+)`/.exec(head)?.[1] ?? '';

/**
 * What a document names and nobody finds. A file counts from the folder in its column's head, from that of its document, from the root, or is a
 * neighbour of what was named before it. In tables and lists, what follows a file is to be found in it.
 */
function lost(document: string, home: string): string[] {
  const text = readFileSync(join(root, document), 'utf8');
  const problems: string[] = [];
  let heads: string[] = [];
  for (const block of text.split(/\n(?=\||- |\n)/)) {
    const isRow = block.startsWith('|');
    const cells = isRow ? block.split('|').slice(1, -1) : [block];
    if (!isRow) heads = [];
    else if (!heads.length) heads = cells;
    const near: string[] = [];
    cells.forEach((cell, column) => {
      const place = cells === heads ? '' : placeIn(heads[column]);
      let found = file.test(place) ? place : '';
      for (const [, name = ''] of cell.matchAll(/`([^`\n]+)`/g)) {
        const isFile = file.test(name) && (place || name.includes('/') || !name.endsWith('.json'));
        if (isFile || folder.test(name)) {
          const known = [place, home, '', ...near]
            .map(from => join(from, name))
            .find(path => existsSync(join(root, path)));
          if (!known) problems.push(`${document}: there is no ${name}`);
          found = known && isFile ? known : '';
          if (known) near.push(isFile ? dirname(known) : known);
        } else if (/^(\||- )/.test(block) && found && !readFileSync(join(root, found), 'utf8').includes(name))
          problems.push(`${document}: ${found} has no ${name}`);
      }
    });
  }
  for (const [, link = ''] of text.matchAll(/\]\((?!https?:)([^)#]+)/g))
    if (!existsSync(join(root, dirname(document), link))) problems.push(`${document}: the link ${link} leads nowhere`);
  return problems;
}

test.each([
  ['README.md', ''],
  ['codec/README.md', 'codec'],
  ['docs/architecture.md', 'src'],
  ['docs/changes.md', ''],
  ['docs/publishing.md', ''],
  ['docs/sdk.md', 'src/sdk'],
])('%s names what is there', (document, home) => {
  expect(lost(document, home)).toEqual([]);
});
