/** The origin of `getTimer`, in milliseconds since 1970: the kernel's start, then the stage's. */
export const clock = { startTime: Date.now() };

/** Milliseconds since the start. */
export const getTimer = (): int => (Date.now() - clock.startTime) | 0;
