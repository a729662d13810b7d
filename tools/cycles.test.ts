import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { globSync } from 'tinyglobby';
import { expect, test } from 'vitest';
import { brokenCycles } from './cycles.ts';

test('every module of the runtime can be the first one imported', () => {
  const files = globSync(['src/**/*.ts', '!**/*.{test,browser,bench,fuzz,balance,d}.ts'], { absolute: true });
  expect(files.length).toBeGreaterThan(10);
  expect(brokenCycles(files)).toEqual([]);
});

test('a cycle is found where evaluation needs what is not there yet, and only there', () => {
  const folder = mkdtempSync(join(tmpdir(), 'cycles-'));
  const file = (name: string, code: string): string => {
    writeFileSync(join(folder, name), code);
    return join(folder, name);
  };
  const base = file('base.ts', `import { Leaf } from './leaf'; export class Base { make() { return new Leaf(); } }`);
  const leaf = file('leaf.ts', `import { Base } from './base'; export class Leaf extends Base {}`);
  const friend = file(
    'friend.ts',
    `import { Leaf } from './leaf'; import type { X } from './friend'; export const f = () => Leaf;`,
  );
  expect(brokenCycles([friend, leaf, base])).toEqual([
    `${leaf} needs Base of ${base} before it is there, when ${base} is imported first`,
  ]);
  rmSync(folder, { recursive: true });
});
