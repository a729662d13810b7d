/** How long tests wait for a browser to start, to load a page or to find what is pressed. */
export const PATIENCE_MS = 100_000;

/** Tests stop waiting once the machine has been idle for so long meanwhile: what they wait for won't come. */
const SPARE_MS = 10_000;

const os = globalThis.process?.getBuiltinModule?.('node:os');
// Tests may put their own in its place.
const { fetch } = globalThis;

/** For how many milliseconds each of the machine's cores has been idle, on average. Pages ask the test server. */
export async function spareMs() {
  if (!os) return Number(await (await fetch('/test-server/spare')).text());
  const cores = os.cpus();
  // With only some of the cores, the tests may be busy while the others are idle.
  if (os.availableParallelism() < cores.length) return 0;
  return cores.reduce((sum, { times }) => sum + times.idle, 0) / cores.length;
}

/**
 * Waits for what has to come, again and again, each time twice as long: 25 seconds on an idle machine, 110 on a busy one, which takes
 * many times as long for everything.
 *
 * @template T
 * @param {(limitMs: number) => Promise<T>} wait
 * @returns {Promise<T>}
 */
export async function patiently(wait) {
  for (let limitMs = 3500, start; ; limitMs *= 2)
    try {
      return await wait(limitMs);
    } catch (error) {
      const spare = await spareMs();
      start ??= spare;
      if (spare - start > SPARE_MS || limitMs > 50_000) throw error;
    }
}
