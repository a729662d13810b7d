declare const process: { memoryUsage(): { heapUsed: number; arrayBuffers: number } };

/** The bytes in use, garbage included. */
export function memory(): number {
  const { heapUsed, arrayBuffers } = process.memoryUsage();
  return heapUsed + arrayBuffers;
}
