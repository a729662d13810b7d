import { test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { scheduler } from '../kernel/scheduler';
import { Sound } from './Sound';
import { silentMP3 } from './testing/mp3';

test('music that was decoded while the browser refused audio is heard after a press', async () => {
  vi.stubGlobal('AudioContext', function () {
    throw new Error('There are too many.');
  });
  const sound = new Sound();
  sound.__loadCompressedDataFromArrayBuffer(silentMP3(400).buffer);
  const channel = sound.play(2000);
  await vi.waitUntil(() => channel.position === 2000);
  vi.unstubAllGlobals();
  await userEvent.click(document.body);
  scheduler.__start();
  await vi.waitUntil(() => channel.position > 2000);
});
