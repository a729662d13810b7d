import { expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { Capabilities } from '../system/Capabilities';
import { Sound } from './Sound';
import { SoundMixer } from './SoundMixer';
import { SoundTransform } from './SoundTransform';
import { silentMP3 } from './testing/mp3';

const isRegistered = (channel: object): boolean => SoundMixer.__isSoundChannelRegistered(channel as never);

test('without audio everything loads and plays, and nothing is heard or kept', () => {
  expect(Capabilities.hasAudio).toBe(false);
  const sound = new Sound();
  expect(() => sound.play()).toThrow('Invalid sound.');
  const onComplete = vi.fn();
  sound.addEventListener('complete', onComplete);
  const file = new ByteArray().__fromSubUint8Array(silentMP3(2));
  sound.loadCompressedDataFromByteArray(file, file.length);
  expect(onComplete).toHaveBeenCalledOnce();
  const channel = sound.play(1000, 5, new SoundTransform(0.5, -1));
  expect([channel.position, channel.soundTransform.volume, channel.soundTransform.pan]).toEqual([0, 0.5, -1]);
  expect(isRegistered(channel)).toBe(false);
  channel.stop();
  SoundMixer.__setMute(true);
  SoundMixer.soundTransform = new SoundTransform(5, -3);
  expect([SoundMixer.soundTransform.volume, SoundMixer.soundTransform.pan]).toEqual([5, -3]);
  for (const holder of [SoundMixer, channel])
    expect(() => (holder.soundTransform = null!)).toThrow('Parameter sndTransform must be non-null.');
});

const text = (value: string): number[] => [...new TextEncoder().encode(value)];
test.each([
  ['an MP3', [0xff, 0xfb, 0x90, 0x64], 0],
  ['an MP3 of low quality with a checksum', [0xff, 0xf2, 0x90, 0x64], 0],
  ['tags', text('ID3....'), 0],
  ['another kind of file', text('RIFF....'), 0],
  ['a sound of a movie', [0x00, 0x04, 0xff, 0xfb, 0x90, 0x64], 2],
])('what begins with %s loses %3$i bytes', (_, bytes, lost) => {
  expect([...new Uint8Array(Sound.__getMP3ArrayBuffer(Uint8Array.from(bytes).buffer))]).toEqual(bytes.slice(lost));
});
