/*
 * Tests sounds of movies with the browser's own decoder and audio graph. A small movie is built
 * once, with an intact sound that its timeline also starts and a damaged one, each linked to a
 * class. Two tests play that movie; the other two use loudSound, which feeds a generated buffer to
 * an engine and so needs no decoding. Spies on the Web Audio prototypes count decodings and
 * starts, or measure when a start is due.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { gameClass } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { DecoderLevel, getDecoderLevel, getGraph } from '../../media/audioGraph';
import { SoundMixer } from '../../media/SoundMixer';
import { silentMP3 } from '../../media/testing/mp3';
import { SoundTransform } from '../../media/SoundTransform';
import { Movie } from '../author/Movie';
import { SWFSoundInfo } from '../data/sounds';
import { TagDefineSound } from '../tags/soundTags';
import { play } from '../testing/play';
import { Sound } from './Sound';
import { SWFSoundEngine } from './SWFSoundEngine';

await codecReady();

class Horn extends Sound {
  static {
    gameClass(this, 'test::Horn');
  }
}
class Broken extends Sound {
  static {
    gameClass(this, 'test::Broken');
  }
}

// Opened here, where tests don't watch what is logged about it.
getGraph();

const movie = new Movie({ width: 100, height: 100, frameRate: 21 });
const horn = movie.link('test::Horn', movie.sound(silentMP3(40)));
// Zeros from the fifth byte on leave nothing that could be decoded as audio.
movie.link('test::Broken', movie.sound(silentMP3(3).fill(0, 4)));
movie.stage.sound(horn);

test('the sounds of a movie play for its timeline, and for classes that are linked to them', async () => {
  // Browsers hold audio back until the user has acted on the page, and the position would not
  // advance.
  await userEvent.click(document.body);
  const decode = vi.spyOn(BaseAudioContext.prototype, 'decodeAudioData');
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
  const { swf } = play(movie);
  const first = new Horn();
  const channel = first.play(500);
  // Playing began at 500, so a greater position shows that the sound is decoded and the clock
  // runs.
  await vi.waitUntil(() => channel.position > 500);
  expect(new Horn()._buffer).toBe(first._buffer);
  expect(decode).toHaveBeenCalledOnce();
  // The timeline's, and the class's.
  expect(start).toHaveBeenCalledTimes(2);
  // The decoder took the data, and the movie still has them.
  expect((swf.getDefinitionTag(horn.id) as TagDefineSound).clone().soundData.length).toBe(2 + 40 * 417);
  SoundMixer.stopAll();
});

test.skipIf(getDecoderLevel() < DecoderLevel.STRICT)('a damaged sound is reported, and silent', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  play(movie);
  const broken = new Broken();
  broken.play();
  await vi.waitUntil(() => warn.mock.calls.length);
  // One object was made before the decoding failed and one after it. Both must return a channel
  // that isn't playing.
  for (const sound of [broken, new Broken()]) expect(SoundMixer.__isSoundChannelRegistered(sound.play())).toBe(false);
});

/** Full volume on both sides, for 60 ms, and a way to play it as a timeline does. */
function loudSound(): { sound: Sound; process: (options?: Partial<SWFSoundInfo>) => void } {
  const { sampleRate } = getGraph()!;
  // At 48000 samples a second, these are 2880 samples for each side.
  const buffer = new AudioBuffer({ numberOfChannels: 2, length: 0.06 * sampleRate, sampleRate });
  for (const side of [0, 1]) buffer.getChannelData(side).fill(1);
  const sound = new (Sound as unknown as new () => Sound)();
  sound.__fromAudioBuffer(buffer);
  // The tag's sample count equals the buffer's length, so requests without points play all of it.
  const tag = TagDefineSound.create(1, undefined, undefined, undefined, undefined, buffer.length);
  tag.getInstance = () => sound;
  const engine = new SWFSoundEngine();
  return { sound, process: options => engine.process(tag, Object.assign(new SWFSoundInfo(), options)) };
}

test('what may play only once at a time plays again after all sounds were stopped', () => {
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
  const { process } = loudSound();
  // In each round the second request is refused. SoundMixer.stopAll calls no handler of the
  // engine, which must notice by itself that its channel is gone, or the second round would start
  // nothing.
  for (const starts of [1, 2]) {
    process({ syncNoMultiple: true });
    process({ syncNoMultiple: true });
    expect(start).toHaveBeenCalledTimes(starts);
    SoundMixer.stopAll();
  }
});

test('sounds begin a moment after their volume is set, or they would tick', () => {
  // It would go on between the game's look and this one.
  const { currentTime } = getGraph()!;
  vi.spyOn(BaseAudioContext.prototype, 'currentTime', 'get').mockReturnValue(currentTime);
  const delays: number[] = [];
  // oxlint-disable-next-line typescript/unbound-method -- it is called on the node that was asked
  const { start } = AudioBufferSourceNode.prototype;
  vi.spyOn(AudioBufferSourceNode.prototype, 'start').mockImplementation(function (this: unknown, when, ...rest) {
    // In seconds from the frozen time, as start takes an absolute time of the audio clock.
    delays.push(when! - currentTime);
    // The function taken before the spy was set; calling the spied one would recurse without end.
    start.call(this as AudioBufferSourceNode, when, ...rest);
  });
  const { sound, process } = loudSound();
  // Once directly and once through the engine, as both ways must leave the delay.
  sound.play(0, 0, new SoundTransform(0));
  process();
  expect(delays).toHaveLength(2);
  for (const delay of delays) expect(delay).toBeGreaterThan(0.002);
  SoundMixer.stopAll();
});
