/*
 * Plays background music through the real mixer and checks which piece sounds, and how loud, while
 * others are still loading. Each test starts with the cover piece playing in a newly opened game.
 * The battle piece hangs on a promise that the test settles through `bring`, so a test decides
 * when, and with what bytes, it arrives.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { classNameOf, gameHash, shortName } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { scheduler } from '../../kernel/scheduler';
import { getGraph } from '../../media/audioGraph';
import { Sound } from '../../media/Sound';
import type { SoundChannel } from '../../media/SoundChannel';
import { SoundMixer } from '../../media/SoundMixer';
import { silentMP3 } from '../../media/testing/mp3';
import { files, type Fetch } from '../../movies/embedded';
import { create } from '../symbols/create';
import { openGame } from '../testing/openGame';
import type { BGM } from './BGM';
import type { DataManager } from './DataManager';
import type { SoundManager } from './SoundManager';

await codecReady();
scheduler.__start();
// Opened here, where tests don't watch what is logged about it.
getGraph();

const there = silentMP3(1000);
let soundMgr: SoundManager;
let datMgr: DataManager;
/** Brings what the music of a battle was left out for. */
let bring: (file: Uint8Array<ArrayBuffer>) => void;
/**
 * Keeps every start, also of pieces that have ended since; `heard` narrows it to the channels
 * still in the mixer. Its length therefore shows whether a piece was started twice.
 */
let played: { symbol: string; channel: SoundChannel }[];
const heard = (): [string, number][] =>
  played
    .filter(({ channel }) => SoundMixer.__isSoundChannelRegistered(channel))
    .map(({ symbol, channel }) => [symbol, channel.soundTransform.volume]);
const cover = ['bgm_cover', 1];

beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  // The mixer is shared by all tests, so channels left by the one before would still count as
  // heard.
  SoundMixer.stopAll();
  played = [];
  // Taken before the spy stands in its place: looked up inside the spy, it would call itself
  // without end.
  const play = Sound.prototype['play'];
  vi.spyOn(Sound.prototype, 'play').mockImplementation(function (this: Sound, ...values) {
    const channel = play.apply(this, values);
    played.push({ symbol: shortName(classNameOf(this)!), channel });
    return channel;
  });
  const late = new Promise<Uint8Array<ArrayBuffer>>(resolve => (bring = resolve));
  const sounds: Record<string, Fetch> = { bgm_battle_normal: () => late };
  for (const name of ['cover', 'world', 'victory']) sounds[`bgm_${name}`] = () => there.slice();
  ({ soundMgr, datMgr } = openGame().mGF);
  // Has to be in place before the first piece is asked for, as the cover comes from here too.
  files[gameHash]!.sounds = sounds;
  soundMgr.playBgmCover();
  await expect.poll(heard).toEqual([cover]);
});

test('a piece goes on until the next one is there, at the volume that is set by then', async () => {
  soundMgr.playBgmBattleNormal();
  soundMgr.playBgmBattleNormal();
  soundMgr.setBgmVolume(0);
  expect(heard()).toEqual([['bgm_cover', 0]]);
  // Set while the battle piece is still awaited: it starts at 0.4, not at the 0 that held when it
  // was asked for.
  datMgr.bgm_volume = 0.4;
  bring(there.slice());
  await expect.poll(heard).toEqual([['bgm_battle_normal', 0.4]]);
  soundMgr.playBgmWin();
  await expect.poll(heard).toEqual([['bgm_victory', 0.4]]);
  expect(played).toHaveLength(3);
});

test('a piece that is asked for again goes on, whatever was asked for in between and is late', async () => {
  soundMgr.playBgmBattleNormal();
  soundMgr.setBgmVolume(1);
  soundMgr.playBgmCover();
  bring(there.slice());
  soundMgr.playBgmWorld();
  soundMgr.playBgmCover();
  // Waits until both late pieces are loaded. Otherwise the check below could pass just because
  // they had not arrived yet.
  const late = [create<BGM>('bgm_battle_normal'), create<BGM>('bgm_world')];
  await vi.waitUntil(() => late.every(({ _bufferReady }) => _bufferReady));
  expect(heard()).toEqual([['bgm_cover', 0.2]]);
  expect(played).toHaveLength(1);
  // Once stopped, the same piece has to start anew when asked for, and at once, as it is already
  // loaded.
  SoundMixer.stopAll();
  soundMgr.playBgmCover();
  expect(heard()).toEqual([['bgm_cover', 0.2]]);
});

test('a piece that is damaged never comes', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  soundMgr.playBgmBattleNormal();
  bring(new Uint8Array(9));
  // The warning tells that the nine zero bytes were turned down; only then does the cover still
  // playing prove anything.
  await vi.waitUntil(() => warn.mock.calls.length);
  expect(heard()).toEqual([cover]);
});
