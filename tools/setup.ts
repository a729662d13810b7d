import { afterEach, beforeEach, expect, vi } from 'vitest';
import { PATIENCE_MS } from './patience.mjs';

// Left to themselves they give up after a second.
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);
vi.waitUntil = (check, options = PATIENCE_MS) => waitUntil(check, options);

beforeEach(() => void vi.spyOn(console, 'error'));
// No test leaves its clock or its globals to the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  expect(console.error).not.toHaveBeenCalled();
});
