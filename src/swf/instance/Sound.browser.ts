import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { gameClass } from '../../kernel/class';
import { codecReady } from '../../kernel/codec/start';
import { DecoderLevel, getDecoderLevel, getGraph } from '../../media/audioGraph';
import { SoundMixer } from '../../media/SoundMixer';
import { silentMP3 } from '../../media/testing/mp3';
import { Movie } from '../author/Movie';
import type { TagDefineSound } from '../tags/soundTags';
import { play } from '../testing/play';
import { Sound } from './Sound';
import './SWFSoundEngine';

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
