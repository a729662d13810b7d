import { mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { expect, onTestFinished, test } from 'vitest';
import { refuseOld, sources } from './sources.ts';

test('a release is old when any of the files has changed from which it was built', async () => {
  const root = mkdtempSync(join(tmpdir(), 'sources-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const files = {
    'index.html': '<script type="module" src="main.ts"></script>',
    'main.ts': "import { text } from './part'; import file from './data.bin?url'; console.log(text, file);",
    'part.ts': "export const text = 'part';",
    'data.bin': 'bytes',
  };
  for (const [name, content] of Object.entries(files)) writeFileSync(join(root, name), content);
  const release = join(root, 'dist');
  expect(() => refuseOld(release)).toThrow('dist/ is missing');
  const make = (): Promise<unknown> => build({ root, configFile: false, logLevel: 'silent', plugins: [sources()] });
  await make();
  writeFileSync(join(root, 'part.test.ts'), '');
  for (const name of Object.keys(files)) {
    refuseOld(release);
    // Files from an archive may also get older.
    utimesSync(join(root, name), 1, 1);
    expect(() => refuseOld(release), name).toThrow(name);
    await make();
  }
});
