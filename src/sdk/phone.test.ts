import { expect, test, vi } from 'vitest';
import { LIMIT_MS } from './core/withLimit';
import { askPhone } from './phone';

test('a bridge that can never be used, and never says that it can, holds up the start only once', async () => {
  vi.useFakeTimers();
  const ask = vi.fn(() => Promise.reject(new Error('No such plugin')));
  const end = vi.fn();
  const askAll = async (): Promise<void> => {
    for (let i = 0; i < 3; i++) await expect(askPhone(ask)).rejects.toThrow('No such plugin');
  };
  void askAll().then(end);
  await vi.advanceTimersByTimeAsync(LIMIT_MS);
  vi.useRealTimers();
  expect(end).toHaveBeenCalled();
});
