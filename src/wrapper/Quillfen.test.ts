import { beforeEach, expect, test, vi } from 'vitest';

// The SDK is looked for once in a run, so each test has modules of its scheduler.
beforeEach(() => vi.resetModules());
const facade = async (): Promise<any> => (await import('./Quillfen')).Quillfen;

test('on a page without the host SDK every question has an answer', async () => {
  const quillfen = await facade();
  const { user, ui, game } = quillfen;
  expect([quillfen.getServiceProvider(), quillfen.getDevicePlatform(), quillfen.getSDKVersion()]).toEqual([
    'other',
    'unknown',
    '1.2',
  ]);
  expect([user.getID(), user.getName(), user.getPhoto(), user.getData()]).toEqual(['default', 'Guest', '', '']);
  expect([ui.isElementAvailable(), ui.isElementAvailable('logo'), ui.isElementInteractive('logo')]).toEqual([
    false,
    true,
    false,
  ]);
  expect([ui.getStyle(), game.getState(), game.pauseIsExpected]).toEqual([null, 'idle', false]);
  expect([quillfen.getLeaderboard(3), quillfen.disableLeaderboard()]).toEqual([[], true]);
  expect(() => quillfen.on('mute', () => {})).not.toThrow();
});

test('a local promise answers in a later frame', async () => {
  const quillfen = await facade();
  const answered = vi.fn();
  const { scheduler } = await import('../kernel/scheduler');
  const now = vi.spyOn(performance, 'now').mockReturnValue(5);
  quillfen.startGameAsync().then(answered);
  scheduler.resolve();
  expect(answered).not.toHaveBeenCalled();
  scheduler.frame();
  now.mockReturnValue(6);
  scheduler.resolve();
  expect(answered).toHaveBeenCalledExactlyOnceWith();
});

/** Puts an SDK on the page that writes down what it is asked. */
function fakeSDK(answers: Record<string, unknown> = {}): {
  asked: unknown[][];
  fire: (event: string, values?: unknown[]) => void;
} {
  const asked: unknown[][] = [];
  const listeners: [string, (values?: unknown[]) => void][] = [];
  const recorder = (prefix: string): object =>
    new Proxy(
      {},
      {
        has: () => true,
        get: (_, name: string) => {
          const path = prefix + name;
          if (['user', 'ui', 'game'].includes(path)) return recorder(`${path}.`);
          if (path === 'game.pauseIsExpected') return 1;
          return (...values: any[]) => {
            if (path === 'on') listeners.push(values as [string, () => void]);
            else asked.push([path, ...values]);
            return answers[path];
          };
        },
      },
    );
  vi.stubGlobal('window', { Quillfen: recorder('') });
  return {
    asked,
    fire: (event, values) => listeners.forEach(([type, listener]) => type === event && listener(values)),
  };
}

test('the host SDK gets every call with its arguments, and its answers are checked', async () => {
  const { asked } = fakeSDK({ getServiceProvider: 'yandex', 'user.getName': 7, 'ui.isElementAvailable': 1 });
  const host = await facade();
  expect([host.getServiceProvider(), host.user.getName(), host.ui.isElementAvailable()]).toEqual([
    'yandex',
    null,
    true,
  ]);
  expect([host.getLeaderboard(3.5), host.game.pauseIsExpected]).toEqual([null, true]);
  expect(asked.splice(0)).toEqual([
    ['setDevelop', expect.any(Boolean), expect.any(Boolean)],
    ['getServiceProvider'],
    ['user.getName'],
    ['ui.isElementAvailable', 'moregames'],
    ['getLeaderboard', 3],
  ]);
  const [target, tell] = [{}, () => {}];
  for (const [path, given, passed = given] of [
    ['downloadAsync', [['a.png']]],
    ['setLoadingProgress', [12.7], [12]],
    ['getLocale', []],
    ['getDevicePlatform', []],
    ['getSDKVersion', []],
    ['disableLeaderboard', []],
    ['moreGames', []],
    ['user.getID', []],
    ['user.getPhoto', []],
    ['user.getData', []],
    ['user.setData', ['saved']],
    ['ui.openElement', ['logo']],
    ['ui.isElementInteractive', [], ['moregames']],
    ['ui.setTheme', [], ['dark', 0.5, 'default']],
    ['ui.getStyle', []],
    ['ui.animateTo', [target, tell]],
    ['ui.updateAnimationRect', [target]],
    ['game.start', []],
    ['game.endAsync', ['win'], ['win', 0, -1]],
    ['game.abandon', [7], [7, -1]],
    ['game.pause', []],
    ['game.resume', []],
    ['game.getState', []],
  ] as [string, unknown[], unknown[]?][]) {
    const [name, part] = path.split('.').reverse() as [string, string?];
    (part ? host[part] : host)[name](...given);
    expect(asked.splice(0)).toEqual([[path, ...passed]]);
  }
});

test('a page that publishes the facade under the name of the SDK has no SDK', async () => {
  const host = await facade();
  vi.stubGlobal('window', { Quillfen: host });
  expect([host.getServiceProvider(), host.user.getName()]).toEqual(['other', 'Guest']);
});

test('the host silences the game until it listens itself; then it hears again what it had', async () => {
  const { fire } = fakeSDK({ initializeAsync: Promise.resolve() });
  const host = await facade();
  const { SoundMixer } = await import('../media/SoundMixer');
  const { SoundTransform } = await import('../media/SoundTransform');
  const volume = (): number => SoundMixer.soundTransform.volume;
  SoundMixer.soundTransform = new SoundTransform(0.6, -0.5);
  host.initializeAsync('game');
  fire('mute');
  fire('mute');
  expect(volume()).toBe(0);
  fire('unmute');
  expect([volume(), SoundMixer.soundTransform.pan]).toEqual([0.6, -0.5]);
  fire('mute');
  host.on('unmute', () => {});
  fire('unmute');
  expect(volume()).toBe(0.6);
  fire('mute');
  expect(volume()).toBe(0.6);
});

test('the game stands still under what the host has in front of it', async () => {
  const { asked, fire } = fakeSDK({ initializeAsync: Promise.resolve() });
  const host = await facade();
  const { current } = await import('../kernel/current');
  const { SoundMixer } = await import('../media/SoundMixer');
  const set = vi.fn();
  const standstill = { set, onForgotten() {} };
  current.stage = { __getBodyInternal() {}, __standstill: standstill } as never;
  host.initializeAsync('game');
  for (const event of ['pause', 'mute', 'resume', 'unmute']) fire(event);
  expect(set.mock.calls).toEqual([['pause', true], ['mute', true], ['pause', false], ['mute', false]]); // prettier-ignore
  // The portal's own mute button.
  fire('mute', [true]);
  expect([set.mock.lastCall, SoundMixer.soundTransform.volume]).toEqual([['mute', false], 0]);
  fire('mute');
  standstill.onForgotten();
  // The host has to know, or else it takes the game for silent when its next ad comes.
  expect([set.mock.lastCall, SoundMixer.soundTransform.volume, asked.pop()]).toEqual([['mute', false], 1, ['game.resume']]); // prettier-ignore
  current.stage = null;
});

test('a host that fails is logged, and the game goes on', async () => {
  const log = vi.mocked(console.error).mockReturnValue();
  fakeSDK({ initializeAsync: Promise.reject(new Error('portal is closed')) });
  await new Promise(resolve => void facade().then(host => host.initializeAsync('game').then(resolve)));
  expect(String(log.mock.calls[0])).toContain('portal is closed');
  log.mockClear();
});
