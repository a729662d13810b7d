/** Nothing that the player waits for at the start may take longer. */
export const LIMIT_MS = 10_000;

/** Settles as the promise does; when that takes too long, with what the fallback gives. */
export function withLimit<T>(promise: Promise<T>, ms: number, fallback: () => T | Promise<T>): Promise<T> {
  let timer: ReturnType<typeof setTimeout>;
  const late = new Promise<void>(resolve => (timer = setTimeout(resolve, ms))).then(fallback);
  return Promise.race([promise, late]).finally(() => clearTimeout(timer));
}

/**
 * Waits for something that may come onto the screen, like an ad: as long as it is there, and else no longer than the limit. After
 * two minutes the player has waited enough.
 */
export async function untilOver(promise: Promise<unknown>, isOnScreen: () => boolean): Promise<void> {
  let isOver = false;
  const over = promise.then(() => void (isOver = true));
  for (let waited = 0; waited < 120_000; waited += LIMIT_MS) {
    await withLimit(over, LIMIT_MS, () => {});
    if (isOver || !isOnScreen()) return;
  }
}
