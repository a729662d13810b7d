/*
 * Checks the start helpers together with the compiler settings and error page they work with.
 * These keep their state in shared module objects, so `build.release` is put back after each test,
 * and the page globals are restored within theirs.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { compiler } from '../kernel/compiler';
import { Error, TypeError } from '../kernel/errors';
import { build } from '../kernel/log';
import { project } from '../kernel/project';
import { getErrorHTMLText } from './errorPage';
import { env, loadScriptsInSequence, logStart } from './startup';

test('compiler arguments define constants, and count once', () => {
  // `ALIAS` takes the value of `LEVEL`, 3, and `NOT` turns false into true. `X`, which has no
  // value, and `other`, which lacks the prefix, do not appear.
  const define =
    "CONFIG::DEBUG,false CONFIG::VERSION,'1.2' CONFIG::LEVEL,3 CONFIG::ALIAS,CONFIG::LEVEL CONFIG::X, CONFIG::NOT,!CONFIG::DEBUG other,1";
  compiler.arguments = { define, locale: 'en_US' };
  compiler.arguments = { locale: 'de' };
  expect({ ...compiler.CONFIG }).toEqual({ DEBUG: false, VERSION: '1.2', LEVEL: 3, ALIAS: 3, NOT: true });
  expect(compiler.arguments.locale).toBe('en_US');
});

const { release } = build;
afterEach(() => {
  build.release = release;
});

// In release the `TypeError` text gives way to the general sentence, while plain strings are shown
// escaped. Outside release the native error's own text appears.
test.each([
  [true, new Error('WebGL is not available. Please restart your browser.', 3710), 'WebGL is not available'],
  [true, new TypeError('secret', 1009), '>Requires a modern browser to run the application.<'],
  [true, 'No <b>text</b> & no markup', '>No &lt;b&gt;text&lt;/b&gt; &amp; no markup<'],
  [false, new globalThis.TypeError('what happened'), 'what happened'],
  [false, undefined, '>Requires a modern browser to run the application.<'],
])('release %s, error %s', (isRelease, error, text) => {
  build.release = isRelease;
  const markup = getErrorHTMLText(error);
  expect(markup).toContain(text);
  expect(markup).toContain(isRelease ? '<h1 ' : '<h2 ');
});

test('without scripts to load there is nothing to wait for', async () => {
  const done = vi.fn();
  for (const urls of [[], null, undefined]) await loadScriptsInSequence(done, urls);
  expect(done).toHaveBeenCalledTimes(3);
});

test('replaced page globals come back', () => {
  const page = globalThis as Record<string, unknown>;
  page.testValue = 1;
  // `set` and `get` both answer the original 1 while the page already holds 2. `NaN` was never
  // replaced, so it is read straight from the page.
  expect([env.set('testValue', 2), page.testValue, env.get('testValue'), env.get('NaN')]).toEqual([1, 2, 1, NaN]);
  env.restore();
  expect(page.testValue).toBe(1);
});

test('the start is told once, and players are not told', () => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  project.name = 'Duel';
  build.release = true;
  logStart();
  // The silent release call must not use up the once-only keys, as the lines are still expected
  // below.
  expect(log).not.toHaveBeenCalled();
  build.release = false;
  logStart();
  logStart();
  expect(log.mock.calls.map(([text]) => text)).toEqual(['%cStarting a project "Duel"', expect.stringContaining('%c{')]);
});
