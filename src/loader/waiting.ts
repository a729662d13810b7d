/** Waits that can be cut short: the player taps, or nothing comes any more. */
export type Waits = Set<() => void>;

/** Answers that are on their way. */
export const requests: Waits = new Set();
/** The time until a failed request is repeated. */
export const pauses: Waits = new Set();

/** Resolves when `begin` calls back, or when somebody ends all waits of the kind. What `begin` answers then tidies up. */
export const wait = (waits: Waits, begin: (end: () => void) => () => unknown): Promise<void> =>
  new Promise(resolve => {
    const end = (): void => {
      waits.delete(end);
      tidy();
      resolve();
    };
    waits.add(end);
    const tidy = begin(end);
  });

export const pause = (ms: number): Promise<void> =>
  wait(pauses, end => {
    const timer = setTimeout(end, ms);
    return () => clearTimeout(timer);
  });

export const endAll = (waits: Waits): void => waits.forEach(end => end());
