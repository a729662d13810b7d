/*
 * Starts the codec module in a page stripped of WebAssembly and checks that the script takes over
 * and can pack and unpack.
 */
import { expect, test } from 'vitest';
import { compress, uncompress } from './compress';
import { ModuleCPP } from './ModuleCPP';
import { codecReady } from './start';

test('a page without WebAssembly loads the fallback, and what waits for the start is called once', async () => {
  const { WebAssembly } = globalThis;
  const calls: string[] = [];
  ModuleCPP.addOnPostRun(() => calls.push('early'));
  try {
    Reflect.deleteProperty(globalThis, 'WebAssembly');
    await Promise.all([codecReady(), codecReady()]);
  } finally {
    // Put back even when the start fails.
    globalThis.WebAssembly = WebAssembly;
  }
  // Added after the start, this must run at once, as nothing is awaited before the check.
  ModuleCPP.addOnPostRun(() => calls.push('late'));
  expect(calls).toEqual(['early', 'late']);
  expect(ModuleCPP.wasmBinary).toBeUndefined();
  expect(uncompress(compress(new Uint8Array(9))!)).toEqual(new Uint8Array(9));
});
