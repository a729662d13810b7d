/** For tests of weak references, in Node only: collects garbage until `check` no longer throws. */
export async function collectUntil(check: () => void): Promise<void> {
  // Named as a text: the types of Node are not for code that runs in pages.
  const [v8, vm] = await Promise.all(['node:v8', 'node:vm'].map(name => import(/* @vite-ignore */ name)));
  v8.setFlagsFromString('--expose-gc');
  const collect = vm.runInNewContext('gc') as () => void;
  for (let tries = 10; ; tries--) {
    // What became unreachable in this task is only collected in a later one, and reported in one after that.
    await new Promise(resolve => setTimeout(resolve));
    collect();
    await new Promise(resolve => setTimeout(resolve));
    try {
      return check();
    } catch (error) {
      if (tries === 0) throw error;
    }
  }
}
