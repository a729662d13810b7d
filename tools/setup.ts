import { afterAll, afterEach, beforeEach, expect, vi } from 'vitest';
import { patiently } from './patience.mjs';

// Left to themselves they give up after a second.
const { waitFor, waitUntil } = vi;
const { poll } = expect;
vi.waitFor = (check, options) => (options ? waitFor(check, options) : patiently(ms => waitFor(check, ms)));
vi.waitUntil = (check, options) => (options ? waitUntil(check, options) : patiently(ms => waitUntil(check, ms)));
expect.poll = (read, options) => (options ? poll(read, options) : matchers(timeout => poll(read, { timeout })));

/** Stands for what is found with any limit, until it is called. */
const matchers = (find: (limitMs: number) => any): any =>
  new Proxy(() => {}, {
    get: (_, name) => matchers(limitMs => find(limitMs)[name]),
    apply: (_, __, values) => patiently(limitMs => find(limitMs)(...values)),
  });

// The next file may run in the same process.
afterAll(() => {
  Object.assign(vi, { waitFor, waitUntil });
  Object.assign(expect, { poll });
});

beforeEach(() => void vi.spyOn(console, 'error'));
// No test leaves its clock or its globals to the next one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  expect(console.error).not.toHaveBeenCalled();
});
