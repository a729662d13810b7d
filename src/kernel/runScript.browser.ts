import { expect, test, vi } from 'vitest';
import { runScript } from './runScript';

const run = (code: string): Promise<string | null> =>
  runScript(URL.createObjectURL(new Blob([code], { type: 'text/javascript' })));

test('each script answers for its own errors, also a page that is sent in its place', async () => {
  const failures = Promise.all([
    run('window.ran = 1;'),
    run('<!doctype html><title>Not found</title>'),
    run('throw new TypeError("broken");'),
    run('setTimeout(() => 0);'),
  ]);
  expect(await failures).toEqual([
    null,
    expect.stringContaining("Unexpected token '<'"),
    expect.stringContaining('broken'),
    null,
  ]);
  vi.mocked(console.error).mockClear();
  expect(globalThis).toHaveProperty('ran', 1);
  await expect(runScript('blob:nothing')).rejects.toThrow('The script does not load: blob:nothing');
});
