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
movie.link('test::Broken', movie.sound(silentMP3(3).fill(0, 4)));
movie.stage.sound(horn);

test('the sounds of a movie play for its timeline, and for classes that are linked to them', async () => {
  await userEvent.click(document.body);
  const decode = vi.spyOn(BaseAudioContext.prototype, 'decodeAudioData');
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
  const { swf } = play(movie);
  const first = new Horn();
  const channel = first.play(500);
  await vi.waitUntil(() => channel.position > 500, 9000);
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
  await vi.waitUntil(() => warn.mock.calls.length, 9000);
  for (const sound of [broken, new Broken()]) expect(SoundMixer.__isSoundChannelRegistered(sound.play())).toBe(false);
});

/** Full volume on both sides, for 60 ms, and a way to play it as a timeline does. */
function loudSound(): { sound: Sound; process: (options?: Partial<SWFSoundInfo>) => void } {
  const { sampleRate } = getGraph()!;
  const buffer = new AudioBuffer({ numberOfChannels: 2, length: 0.06 * sampleRate, sampleRate });
  for (const side of [0, 1]) buffer.getChannelData(side).fill(1);
  const sound = new (Sound as unknown as new () => Sound)();
  sound.__fromAudioBuffer(buffer);
  const tag = TagDefineSound.create(1, undefined, undefined, undefined, undefined, buffer.length);
  tag.getInstance = () => sound;
  const engine = new SWFSoundEngine();
  return { sound, process: options => engine.process(tag, Object.assign(new SWFSoundInfo(), options)) };
}

test('what may play only once at a time plays again after all sounds were stopped', () => {
  const start = vi.spyOn(AudioBufferSourceNode.prototype, 'start');
  const { process } = loudSound();
  for (const starts of [1, 2]) {
    process({ syncNoMultiple: true });
    process({ syncNoMultiple: true });
    expect(start).toHaveBeenCalledTimes(starts);
    SoundMixer.stopAll();
  }
});

/** Listens to all that the page hears: tells how loud it gets, and how often the volume jumps. Fades are a hundred times as flat. */
const ear = `registerProcessor('ear', class extends AudioWorkletProcessor {
  last = 0;
  heard = { loudest: 0, ticks: 0 };
  constructor() {
    super();
    this.port.onmessage = () => {
      this.port.postMessage(this.heard);
      this.heard = { loudest: 0, ticks: 0 };
    };
  }
  process([[samples = []]]) {
    for (const value of samples) {
      this.heard.loudest = Math.max(this.heard.loudest, value);
      if (Math.abs(value - this.last) > 0.5) this.heard.ticks++;
      this.last = value;
    }
    return true;
  }
});`;

test('sounds begin with their volume and their fades', { retry: 2 }, async () => {
  await userEvent.click(document.body);
  const graph = getGraph()!;
  await graph.audioWorklet.addModule(`data:text/javascript,${encodeURIComponent(ear)}`);
  const node = new AudioWorkletNode(graph, 'ear');
  (SoundMixer as any).__webAudioNodesInternal._gainMaster.connect(node);
  const { sound, process } = loudSound();
  const hear = async (play: () => void): Promise<{ loudest: number; ticks: number }> => {
    for (let i = 0; i < 100; i++) {
      play();
      const { currentTime } = graph;
      await vi.waitUntil(() => graph.currentTime > currentTime, { interval: 1 + (i % 5) });
    }
    node.port.postMessage('');
    return new Promise(resolve => {
      node.port.onmessage = ({ data }) => resolve(data);
    });
  };
  // A machine that is busy elsewhere may still be late. Without a lead one sound in ten begins with a tick: a jump up and one down.
  expect((await hear(() => sound.play(0, 0, new SoundTransform(0)))).ticks).toBeLessThan(8);
  const faded = await hear(() => process());
  expect(faded.ticks).toBeLessThan(8);
  expect(faded.loudest).toBeGreaterThan(0.9);
  node.disconnect();
});
