import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { expect, test } from 'vitest';

test('a method that is handed on without `closure` fails the check', () => {
  const folder = mkdtempSync(join(tmpdir(), 'lint-'));
  const write = (name: string, text: string): void => writeFileSync(join(folder, name), text);
  write('tsconfig.json', JSON.stringify({ compilerOptions: { strict: true, target: 'es2022' }, include: ['.'] }));
  const listen = (listener: string): string => `
    class Timer { ticks = 0; tick(): void { this.ticks++; } start(): void { listen(${listener}); } }
    declare function listen(listener: () => void): void;
    declare function closure<T, K extends keyof T>(receiver: T, method: K): T[K];
    export { Timer };`;
  write('bad.ts', listen('this.tick'));
  write('good.ts', listen("closure(this, 'tick')"));
  const values = [resolve('node_modules/oxlint/bin/oxlint'), '-c', resolve('.oxlintrc.json'), '.'];
  const { stdout } = spawnSync(process.execPath, values, { cwd: folder, encoding: 'utf8' });
  rmSync(folder, { recursive: true });
  expect(stdout).toMatch(/unbound-method[^]*bad\.ts/);
  expect(stdout).not.toContain('good.ts');
});
