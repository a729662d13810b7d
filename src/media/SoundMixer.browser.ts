import { expect, test } from 'vitest';
import { SoundMixer } from './SoundMixer';
import { SoundTransform } from './SoundTransform';

const RATE = 8000;

test('the page is muted and heard again by a fade, apart from the volume that the game sets', async () => {
  SoundMixer.soundTransform = new SoundTransform(0.5, 1);
  SoundMixer.__setMute(true);
  const graph = new OfflineAudioContext(2, 5 * RATE, RATE);
  expect([SoundMixer.__getMute(), SoundMixer.__connect(graph), SoundMixer.__getMute()]).toEqual([false, true, true]);
  const source = graph.createBufferSource();
  source.buffer = graph.createBuffer(2, 5 * RATE, RATE);
  for (const side of [0, 1]) source.buffer.getChannelData(side).fill(1);
  source.connect(SoundMixer.__getDestination()!);
  source.start();
  const at = async (time: number, act: () => void): Promise<void> => {
    await graph.suspend(time);
    act();
    await graph.resume();
  };
  void at(1, () => SoundMixer.__setMute(false));
  // In the middle of a fade.
  void at(2, () => SoundMixer.__setMute(true));
  void at(2.256, () => SoundMixer.__setMute(false));
  void at(4, () => SoundMixer.__setMute(true, 0));
  const heard = await graph.startRendering();
  const side = (index: int, ...times: number[]): number[] =>
    times.map(time => +heard.getChannelData(index)[time * RATE]!.toFixed(1));
  expect(side(1, 0.5, 1.2, 1.6, 2.2, 2.3, 3, 4.1)).toEqual([0, 0.2, 0.5, 0.3, 0.3, 0.5, 0]);
  expect(side(0, 1.6)).toEqual([0]);
});
