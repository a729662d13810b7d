import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { createServer } from 'vite';
import { expect, test } from 'vitest';
import { page, partOf } from './page.ts';

test('the development server gives the files of the project, and no others of the machine', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'page-'));
  writeFileSync(join(folder, 'diary.txt'), 'Dear diary');
  const server = await createServer({
    configFile: false,
    logLevel: 'silent',
    plugins: [page()],
    server: { host: '127.0.0.1', port: 0, ws: false, watch: null },
    optimizeDeps: { noDiscovery: true },
  });
  await server.listen();
  const { port } = server.httpServer!.address() as AddressInfo;
  const ask = async (path: string): Promise<number> => (await fetch(`http://127.0.0.1:${port}${path}`)).status;
  const diary = `/@fs${pathToFileURL(join(folder, 'diary.txt')).pathname}`;
  for (const form of ['bytes', 'deflated', 'later']) {
    expect(await ask(`/art/fonts/sans.ttf?import&${form}`)).toBe(200);
    expect(await ask(`${diary}?import&${form}`)).toBe(403);
  }
  await server.close();
  rmSync(folder, { recursive: true });
});

test('a file may have any name, and the parts of the page as many bytes as characters', () => {
  const files = new Map([['art/Käuzchen 🦉.mp3', 'SGk=']]);
  const part = partOf('rest', files);
  expect(Buffer.byteLength(part)).toBe(part.length);
  expect(JSON.parse(part.slice(part.indexOf('{'), -1))).toEqual(Object.fromEntries(files));
});
