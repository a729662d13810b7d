import { expect, test, vi } from 'vitest';
import { fragments } from './embedded';
import { ScriptLoader } from './script';

const turn = (): Promise<void> => new Promise(resolve => setTimeout(resolve));

/** A loader whose scripts arrive when the test says so. */
function makeLoader() {
  const requests: string[] = [];
  const open = new Map<string, { resolve(failure: string | null): void; reject(error: unknown): void }>();
  const loader = new ScriptLoader(url => {
    requests.push(url);
    return new Promise((resolve, reject) => open.set(url, { resolve, reject }));
  });
  /** Ends a script: it has run, perhaps with an error, or doesn't load. */
  const settle = async (url: string, how: 'resolve' | 'reject' = 'resolve', failure: string | null = null) => {
    await turn();
    if (how === 'resolve') open.get(url)!.resolve(failure);
    else open.get(url)!.reject(new Error(url));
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

const file = `fragments/${one}.js`;
test.each<[string, (settle: ReturnType<typeof makeLoader>['settle']) => Promise<void>, string]>([
  ['that is not there', settle => settle(file, 'reject'), `${file}. `],
  [
    'in whose place the server sends a page',
    settle => settle(file, 'resolve', "Unexpected token '<'"),
    `${file} is no script, or one that fails: Unexpected token '<'. `,
  ],
  [
    'that never reports',
    async settle => {
      const { setTimeout: later } = globalThis;
      vi.spyOn(globalThis, 'setTimeout').mockImplementation(((run: () => void, ms = 0, ...values: []) =>
        later(run, ms / 1e4, ...values)) as typeof setTimeout);
      await settle(file);
    },
    `${file} has run, but not reported within 30 seconds. `,
  ],
])('a fragment %s is named, with what to put there, and may be tried again', async (_, end, reason) => {
  const { loader, requests, settle } = makeLoader();
  const missing = expect(Promise.all([loader.loadFragment(one), loader.loadFragment(one)])).rejects.toThrow(
    `${reason}It brings a movie's classes; where there are none, it is asc.script.fragmentComplete("${one}").`,
  );
  await end(settle);
  await missing;
  const again = loader.loadFragment(one);
  loader.fragmentComplete(one);
  expect([await state(again), requests]).toEqual(['done', [file, file]]);
});

test('fragments of the application are there, and only hash names have an address', async () => {
  const { loader, requests } = makeLoader();
  fragments.Gamepad = { timestamp: 1 };
  expect(await state(loader.loadFragment('Gamepad'))).toBe('done');
  await expect(loader.loadFragment(`__/../../other/${'a'.repeat(10)}`)).rejects.toThrow('"__" and 32 hex digits');
  expect(requests).toEqual([]);
});
