import { afterEach, beforeEach, expect, vi } from 'vitest';
beforeEach(() => void vi.spyOn(console, 'error'));
// No test leaves its clock or its globals to the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  expect(console.error).not.toHaveBeenCalled();
});
