import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { globSync } from 'tinyglobby';
import { build } from 'vite';
import { expect, onTestFinished, test } from 'vitest';
import { withoutOwner } from './withoutOwner.ts';

test('whatever an owner fills in, tests see nothing of it', async () => {
  const root = mkdtempSync(join(tmpdir(), 'owner-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const files = {
    'index.html': `<!doctype html>
<html lang="en">
  <head>
    <script src="https://portal.owner.example/sdk.js"></script>
    <meta charset="utf-8" />
    <link rel="stylesheet" href="https://fonts.owner.example/" />
    <style>
      body { background: url(https://pictures.owner.example/) }
    </style>
    <script>
      fetch('https://visits.owner.example/');
    </script>
    <script type="module" src="/main.ts"></script>
  </head>
  <body>
    <noscript><img src="https://visits.owner.example/" /></noscript>
    <script data-ad-client="1234" async src="https://ads.owner.example/"></script>
  </body>
</html>`,
    'main.ts': `import settings from './src/sdk/settings.json';
      console.log(settings, import.meta.glob('./src/sdk/files/**', { query: '?raw', import: 'default', eager: true }));`,
    'src/sdk/settings.json': '{ "statistics": "https://stats.owner.example" }',
    'src/sdk/files/ad/config/default.json': '{ "providers": [{ "name": "owner.example" }] }',
    'src/sdk/files/ad/config/other.json': '{ "providers": [{ "name": "owner.example" }] }',
    'public/bridge.js': 'fetch("https://bridge.owner.example")',
  };
  for (const [name, content] of Object.entries(files)) {
    mkdirSync(dirname(join(root, name)), { recursive: true });
    writeFileSync(join(root, name), content);
  }
  await build({ root, configFile: false, logLevel: 'silent', plugins: [withoutOwner()] });
  const built = globSync('dist/**', { cwd: root }).map(file => readFileSync(join(root, file), 'utf8'));
  for (const own of ['<meta charset="utf-8" />', 'statistics']) expect(built.join()).toContain(own);
  expect(built.join()).not.toContain('owner.example');
});
