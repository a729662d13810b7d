import { afterEach, beforeEach, expect, vi } from 'vitest';
beforeEach(() => void vi.spyOn(console, 'error'));
afterEach(() => expect(console.error).not.toHaveBeenCalled());
