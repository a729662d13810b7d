/** Keeps results alive, so that the engine cannot drop the work that made them. */
const sink: { value: unknown } = { value: null };

/** Nanoseconds that one call of `run` takes: the median of several samples, after a warm-up. */
export function measure(run: () => unknown, { samples = 15, sampleMs = 20 } = {}): number {
  let calls = 1;
  const time = (): number => {
    const start = performance.now();
    for (let i = 0; i < calls; i++) sink.value = run();
    return performance.now() - start;
  };
  while (time() < sampleMs) calls *= 2;
  const times = Array.from({ length: samples }, () => (time() / calls) * 1e6);
  return times.sort((a, b) => a - b)[samples >> 1]!;
}

/** Prints measured times and how they compare with the first one. Only such ratios hold on other machines. */
export function compare(title: string, runs: Record<string, () => unknown>): Record<string, number> {
  const times = Object.entries(runs).map(([name, run]) => [name, measure(run)] as const);
  const yardstick = times[0]![1];
  const width = Math.max(...times.map(([name]) => name.length));
  const line = ([name, ns]: readonly [string, number]): string => {
    const time = ns < 1e4 ? `${ns.toFixed(1)} ns` : `${(ns / 1e3).toFixed(1)} µs`;
    return `  ${name.padEnd(width)}  ${time.padStart(15)}  ${(ns / yardstick).toFixed(2).padStart(6)} ×`;
  };
  console.log([title, ...times.map(line)].join('\n'));
  return Object.fromEntries(times.map(([name, ns]) => [name, ns / yardstick]));
}

declare const process: { memoryUsage(): { heapUsed: number } };

/**
 * Bytes that a call leaves on the heap: the median of several short runs, few enough calls to need no
 * collection. In Node only.
 */
export function allocated(run: () => unknown, calls = 2000): number {
  // Until Node has made it fast, it may leave numbers behind.
  for (let i = 0; i < 50 * calls; i++) sink.value = run();
  const samples = Array.from({ length: 25 }, () => {
    const before = process.memoryUsage().heapUsed;
    for (let i = 0; i < calls; i++) sink.value = run();
    return (process.memoryUsage().heapUsed - before) / calls;
  });
  return samples.sort((a, b) => a - b)[12]!;
}
