import { vi } from 'vitest';

const nextTask = (): Promise<unknown> => new Promise(resolve => setTimeout(resolve));

/** For tests of weak references, in Node only: collects garbage until `check` no longer throws. */
export async function collectUntil(check: () => void): Promise<void> {
  // Named as a text: the types of Node are not for code that runs in pages.
  const [v8, vm] = await Promise.all(['node:v8', 'node:vm'].map(name => import(/* @vite-ignore */ name)));
  v8.setFlagsFromString('--expose-gc');
  const collect = vm.runInNewContext('gc') as () => void;
  // On a busy machine the engine may still be compiling, and holds on to what it compiles for.
  await vi.waitFor(async () => {
    // What became unreachable in this task is only collected in a later one, and reported in one after that.
    await nextTask();
    collect();
    await nextTask();
    check();
  });
}
