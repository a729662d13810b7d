import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { classNameOf, shortName } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { Sound } from '../../media/Sound';
import type { SoundChannel } from '../../media/SoundChannel';
import { symbols } from '../symbols/contract';
import { openGame } from '../testing/openGame';
import type { BGM } from './BGM';
import type { DataManager } from './DataManager';
import type { SoundManager } from './SoundManager';
import { soundSymbols } from '../tables/soundNames';

beforeAll(codecReady);

let soundMgr: SoundManager;
let datMgr: DataManager;
/** What has been played, in order. */
let played: { symbol: string; from: number; channel: SoundChannel }[];
beforeEach(() => {
  vi.spyOn(console, 'log').mockReturnValue();
  ({ soundMgr, datMgr } = openGame().mGF);
  played = [];
  const play = Sound.prototype['play'];
  vi.spyOn(Sound.prototype, 'play').mockImplementation(function (this: Sound, from = 0) {
    const channel = play.call(this, from);
    played.push({ symbol: shortName(classNameOf(this)!), from, channel });
    return channel;
  });
});

const latest = (): (typeof played)[0] => played[played.length - 1]!;
const music = (): BGM => (soundMgr as any).sndBgm;

test('every effect has a sound; all but one are used', () => {
  const effects = Object.entries(symbols).filter(([, { base }]) => base === 'Game.Manager.Sound::SE');
  const used = new Set(soundSymbols.values());
  const counts = [soundSymbols.size, used.size];
  expect(counts, 'None may get lost. If you have added some, write the new figures here').toEqual([67, 60]);
  expect(effects.map(([name]) => name).filter(name => !used.has(name as never))).toEqual(['shoot_throw']);
});

test.each([
  ['hit_sword', 'hit_slash'],
  ['hit_arrow', 'hit_arrow'],
  ['shoot_throw', 'shoot_arrow'],
  ['explode_nuclear', 'explode_bomb'],
] as const)('the effect %s plays %s, with a share of the volume', (name, symbol) => {
  soundMgr.setSeVolume(4);
  soundMgr.playSoundEffect(name, 0.5);
  soundMgr.setSeVolume(1);
  soundMgr.playSoundEffect(name);
  expect(played.map(play => [play.symbol, play.channel.soundTransform.volume])).toEqual([
    [symbol, 0.4],
    [symbol, 0.2],
  ]);
});

test('other names play nothing', () => {
  for (const name of ['', 'HIT_SWORD', 'hit_sword ', 'constructor']) soundMgr.playSoundEffect(name as never);
  expect(played).toEqual([]);
});

test('a press is heard where a click would do something', () => {
  const { contMENU } = openGame().mGF;
  const [button, sign, idle] = [new Sprite(), new Sprite(), new Sprite()];
  contMENU.addChild(button).addChild(sign);
  contMENU.addChild(idle);
  button.addEventListener(MouseEvent.CLICK, () => {});
  for (const target of [idle, sign]) target.dispatchEvent(new MouseEvent(MouseEvent.MOUSE_DOWN));
  expect(played.map(({ symbol }) => symbol)).toEqual(['hit_spell']);
});

test('volumes go in steps of a fifth', () => {
  for (const [step, volume, read] of [
    [3, 0.6, 3],
    [2.9, 0.4, 2],
    [9, 0, 0],
    [-1, 0, 0],
    [5, 1, 5],
  ] as const) {
    soundMgr.setBgmVolume(step);
    soundMgr.setSeVolume(step);
    expect([datMgr.bgm_volume, datMgr.se_volume]).toEqual([volume, volume]);
    expect([soundMgr.getBgmVolume(), soundMgr.getSeVolume()]).toEqual([read, read]);
  }
  datMgr.bgm_volume = 0.5;
  expect(soundMgr.getBgmVolume()).toBe(0);
});

test('music begins anew when it ends, at the volume that the player sets', () => {
  soundMgr.setBgmVolume(3);
  soundMgr.playBgmWorld();
  latest().channel.dispatchEvent(new Event(Event.SOUND_COMPLETE));
  expect(played.map(play => [play.symbol, play.channel.soundTransform.volume])).toEqual([
    ['bgm_world', 0.6],
    ['bgm_world', 0.6],
  ]);
  soundMgr.setBgmVolume(1);
  expect(latest().channel.soundTransform.volume).toBe(0.2);
  soundMgr.playBgmWin();
  latest().channel.dispatchEvent(new Event(Event.SOUND_COMPLETE));
  expect(played.map(({ symbol }) => symbol)).toEqual(['bgm_world', 'bgm_world', 'bgm_victory']);
});

test('music that is replaced is silent for good, and leaves no timer behind', () => {
  soundMgr.playBgmCover();
  const old = music() as any;
  const { channel } = latest();
  const stop = vi.spyOn(channel, 'stop');
  soundMgr.playBgmCover();
  channel.dispatchEvent(new Event(Event.SOUND_COMPLETE));
  expect([stop.mock.calls.length, old.sndTimer.running, played.length]).toEqual([1, false, 2]);
  expect((music() as any).sndTimer.running).toBe(true);
});

test('music goes on from where it was paused, and then from its beginning', () => {
  soundMgr.playBgmWorld();
  vi.spyOn(latest().channel, 'position', 'get').mockReturnValue(4200);
  music().pauseSound();
  music().resumeSound();
  latest().channel.dispatchEvent(new Event(Event.SOUND_COMPLETE));
  expect(played.map(({ from }) => from)).toEqual([0, 4200, 0]);
});

test('a fade takes a hundred ticks', () => {
  soundMgr.playBgmWorld();
  const tick = (count: number): number => {
    for (let i = 0; i < count; i++) (music() as any).sndTimer.__tick();
    return latest().channel.soundTransform.volume;
  };
  music().fadeIn(true);
  expect(latest().channel.soundTransform.volume).toBe(0);
  expect([tick(50), tick(49), tick(1), tick(9)].map(volume => volume.toFixed(2))).toEqual([
    '0.50',
    '0.99',
    '1.00',
    '1.00',
  ]);
  music().fadeOut(false);
  expect([tick(60), tick(50)].map(volume => volume.toFixed(2))).toEqual(['0.40', '0.00']);
});
