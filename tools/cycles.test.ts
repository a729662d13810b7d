import { globSync } from 'tinyglobby';
import { expect, test } from 'vitest';
import { brokenCycles } from './cycles.ts';

test('every module of the runtime can be the first one imported', () => {
  const files = globSync(['src/**/*.ts', '!**/*.{test,browser,bench,fuzz,balance,d}.ts']);
  expect(files.length).toBeGreaterThan(10);
  expect(brokenCycles(files)).toEqual([]);
});

test('a cycle is found where evaluation needs what is not there yet, and only there', () => {
  const codes = {
    'friend.ts': `import { Leaf } from './leaf'; import type { X } from './friend'; export const f = () => Leaf;`,
    'leaf.ts': `import { Base } from './base'; export class Leaf extends Base {}`,
    'base.ts': `import { Leaf } from './leaf'; export class Base { make() { return new Leaf(); } }`,
  };
  expect(brokenCycles(Object.keys(codes), codes)).toEqual([
    'leaf.ts needs Base of base.ts before it is there, when base.ts is imported first',
  ]);
});
