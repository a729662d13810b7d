declare const process: {
  memoryUsage(): { heapUsed: number; arrayBuffers: number };
  cpuUsage(): { user: number };
};

/** The bytes in use, garbage included. */
export function memory(): number {
  const { heapUsed, arrayBuffers } = process.memoryUsage();
  return heapUsed + arrayBuffers;
}

/** The processor's time that the test has taken so far. On a busy machine the clock tells more of the others. */
export const processorMs = (): number => process.cpuUsage().user / 1000;
