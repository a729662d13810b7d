/** How long tests wait for what has to come. Busy machines take many times as long as idle ones. */
export const PATIENCE_MS = 100_000;
