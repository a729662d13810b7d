import { expect, test } from 'vitest';
import { fragments } from './embedded';
import { ScriptLoader } from './script';

const turn = (): Promise<void> => new Promise(resolve => setTimeout(resolve));

/** A loader whose scripts arrive when the test says so. */
function makeLoader() {
  const requests: string[] = [];
  const open = new Map<string, { resolve(): void; reject(error: unknown): void }>();
  const loader = new ScriptLoader(url => {
    requests.push(url);
    return new Promise((resolve, reject) => open.set(url, { resolve, reject }));
  });
  const settle = async (url: string, how: 'resolve' | 'reject' = 'resolve'): Promise<void> => {
    await turn();
    open.get(url)![how](new Error(url));
    await turn();
  };
  return { loader, requests, settle };
}

const state = async (promise: Promise<unknown>): Promise<string> =>
  Promise.race([
    promise.then(
      () => 'done',
      () => 'failed',
    ),
    new Promise<string>(resolve => setTimeout(resolve, 1, 'open')),
  ]);

test('scripts load one after another, each once, also for several callers', async () => {
  const { loader, requests, settle } = makeLoader();
  const first = loader.load(['a', 'b']);
  const second = loader.load(['b', 'c', null]);
  expect(requests).toEqual(['a', 'b']);
  await settle('b');
  expect([await state(first), await state(second), requests]).toEqual(['open', 'open', ['a', 'b', 'c']]);
  await settle('a');
  await settle('c');
  expect([await state(first), await state(second)]).toEqual(['done', 'done']);
  expect(await state(loader.load(['a', 'b', 'c']))).toBe('done');
  expect(requests).toHaveLength(3);
  expect(await state(loader.load([]))).toBe('done');
});

test('a script that fails ends its call, and may be tried again', async () => {
  const { loader, requests, settle } = makeLoader();
  const load = expect(loader.load(['a', 'b'])).rejects.toThrow('a');
  await settle('a', 'reject');
  await load;
  expect(requests).toEqual(['a']);
  void loader.load('a');
  expect(requests).toEqual(['a', 'a']);
});

const [one, two] = ['1', '2'].map(digit => `__${digit.repeat(32)}`) as [string, string];

test('a fragment has loaded when its script says so', async () => {
  const { loader, requests, settle } = makeLoader();
  const load = loader.loadFragment(one);
  await settle(`fragments/${one}.js`);
  expect(await state(load)).toBe('open');
  loader.fragmentComplete(one);
  expect(await state(load)).toBe('done');
  const failing = expect(loader.loadFragment([one, two])).rejects.toThrow(two);
  await settle(`fragments/${two}.js`);
  loader.fragmentError(two);
  loader.fragmentError(two);
  await failing;
  expect(requests).toHaveLength(2);
});

test('a fragment that is not there is named, and what to put there', async () => {
  const { loader, settle } = makeLoader();
  const missing = expect(loader.loadFragment(one)).rejects.toThrow(
    `fragments/${one}.js. It brings a movie's classes; where there are none, it is asc.script.fragmentComplete("${one}").`,
  );
  await settle(`fragments/${one}.js`, 'reject');
  await missing;
});

test('fragments of the application are there, and only hash names have an address', async () => {
  const { loader, requests } = makeLoader();
  fragments.Gamepad = { timestamp: 1 };
  expect(await state(loader.loadFragment('Gamepad'))).toBe('done');
  await expect(loader.loadFragment(`__/../../other/${'a'.repeat(10)}`)).rejects.toThrow('"__" and 32 hex digits');
  expect(requests).toEqual([]);
});
