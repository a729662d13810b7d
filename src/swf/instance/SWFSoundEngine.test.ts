/*
 * Runs SWFSoundEngine against a fake sound and fake channels, so that the test decides when a play
 * ends and when decoding is done. A request goes through process to the fake's play, and the
 * channel made there records the volume calls. The fake channels enter the real SoundMixer's
 * register, because the engine asks there whether a channel still plays. Engine, sound and tag are
 * made anew before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { SoundMixer } from '../../media/SoundMixer';
import { SoundTransform } from '../../media/SoundTransform';
import { SWFSoundEnvelope, SWFSoundInfo } from '../data/sounds';
import { TagDefineSound } from '../tags/soundTags';
import { SWFSoundEngine } from './SWFSoundEngine';

/** A sound of one second, and its plays: they end when the test says so. */
class FakeSound extends EventDispatcher {
  _bufferReady = 1;
  _buffer: object | null = {};
  length = 1000;
  readonly channels: FakeChannel[] = [];
  readonly play = vi.fn((..._: unknown[]) => {
    const channel = new FakeChannel();
    this.channels.push(channel);
    return channel;
  });
  /**
   * An ended channel counts as well, until the engine answers its event by calling stop.
   */
  get playing(): number {
    return this.channels.filter(({ stop }) => !stop.mock.calls.length).length;
  }
  end(): void {
    this.channels[this.channels.length - 1]!.dispatchEvent(new Event(Event.SOUND_COMPLETE));
  }
  decoded(buffer: object | null = {}): void {
    // Both fields must change before the event: the engine processes its waiting requests within
    // the listener, and would queue them again if the sound were not ready.
    this._bufferReady = 1;
    this._buffer = buffer;
    this.dispatchEvent(new Event(Event.COMPLETE));
  }
}
class FakeChannel extends EventDispatcher {
  readonly stop = vi.fn(() => SoundMixer.__unregisterSoundChannel(this as never));
  readonly schedule: unknown[][] = [];
  readonly _webAudioNodes = Object.fromEntries(
    ['smoothVolume', 'leftPeak', 'rightPeak'].map(name => [
      name,
      (...values: unknown[]) => void this.schedule.push([name, ...values]),
    ]),
  );
  constructor() {
    super();
    SoundMixer.__registerSoundChannel(this as never);
  }
}

let engine: SWFSoundEngine;
let sound: FakeSound;
let tag: TagDefineSound;
beforeEach(() => {
  engine = new SWFSoundEngine();
  sound = new FakeSound();
  // 44100 samples last 1000 ms here, so that sample 11025 lies at 250 ms.
  tag = TagDefineSound.create(1, undefined, undefined, undefined, undefined, 44100);
  tag.getInstance = () => sound as never;
});
const process = (options: Partial<SWFSoundInfo> = {}): void =>
  engine.process(tag, Object.assign(new SWFSoundInfo(), options));

test('sounds play one over the other, unless they should not, until they are stopped', () => {
  process({ syncStop: true });
  process();
  process();
  process({ syncNoMultiple: true });
  expect(sound.playing).toBe(2);
  process({ syncStop: true });
  expect(sound.playing).toBe(0);
  process({ syncNoMultiple: true });
  expect(sound.playing).toBe(1);
  // The listener takes the ended channel out of the engine's set, or syncNoMultiple would refuse
  // the next request.
  sound.end();
  process({ syncNoMultiple: true });
  expect(sound.play).toHaveBeenCalledTimes(4);
  engine.stopAll();
  expect(sound.playing).toBe(0);
});

// Sample 33075 is at 750 ms, so a play from 250 lasts 500. Points past sample 44100 are ignored,
// and equal points leave nothing to play.
test.each<[string, Partial<SWFSoundInfo>, number[] | null]>([
  ['the whole sound', {}, [0, 1000]],
  ['a stretch', { hasInPoint: true, inPoint: 11025, hasOutPoint: true, outPoint: 33075 }, [250, 500]],
  ['points beyond the sound', { hasInPoint: true, inPoint: 44101, hasOutPoint: true, outPoint: 44101 }, [0, 1000]],
  ['a stretch without length', { hasInPoint: true, inPoint: 22050, hasOutPoint: true, outPoint: 22050 }, null],
])('plays %s', (_, options, stretch) => {
  process(options);
  expect(sound.play.mock.calls).toEqual(stretch ? [[stretch[0], 0, new SoundTransform(0), stretch[1]]] : []);
});

test('each loop has its fades and volumes', () => {
  // 22050 / 44.1 is 500 ms, scheduled as 0.5 s. The levels become 1 and 0.5, as 32768 is full
  // volume.
  const point = Object.assign(new SWFSoundEnvelope(), { pos44: 22050, leftLevel: 32768, rightLevel: 16384 });
  process({ hasLoops: true, loopCount: 3, hasEnvelope: true, envelopeRecords: [point] });
  // The fourth end meets a channel whose listener is already removed, so no fourth play begins.
  for (let i = 0; i < 4; i++) sound.end();
  expect(sound.channels).toHaveLength(3);
  for (const { schedule } of sound.channels)
    expect(schedule).toEqual([
      ['smoothVolume', 0, 1],
      ['leftPeak', 1, 0.5, 1],
      ['rightPeak', 0.5, 0.5, 1],
      ['smoothVolume', 1, 0, 1, false],
    ]);
});

test('requests wait until the sound is decoded; once the object is gone, nothing begins to repeat itself', () => {
  sound._bufferReady = 0;
  process();
  process({ hasLoops: true, loopCount: 2 });
  // Drops the waiting request with two loops and keeps the single one, which plays once the sound
  // is decoded.
  engine.stopAll();
  sound.decoded();
  expect(sound.play).toHaveBeenCalledOnce();
  sound._bufferReady = 0;
  process();
  // Ready, but without a buffer: neither the waiting request nor the next one may play.
  sound.decoded(null);
  process();
  expect(sound.play).toHaveBeenCalledOnce();
});
