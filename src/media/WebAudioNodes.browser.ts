import { expect, test } from 'vitest';
import { WebAudioNodes } from './WebAudioNodes';

const RATE = 8000;

/** Plays a second of full volume through the nodes, and tells how loud either side is at the times. */
async function hear(
  channels: uint,
  change: (nodes: WebAudioNodes) => void,
  times: readonly number[] = [0.5],
): Promise<number[][]> {
  const graph = new OfflineAudioContext(2, RATE, RATE);
  expect(WebAudioNodes.__init(graph)).toBe(true);
  const buffer = graph.createBuffer(channels, RATE, RATE);
  for (let i = 0; i < channels; i++) buffer.getChannelData(i).fill(1);
  const source = graph.createBufferSource();
  source.buffer = buffer;
  source.start();
  // Whoever used the nodes before has left nothing behind.
  const before = new WebAudioNodes();
  before.connect(source, graph.destination);
  before.volume(0.1);
  before.smoothVolume(0, 1, 0.3);
  before.pan(1, 0.2, 1);
  before.disconnect();
  before.disconnect();
  expect(before.getConnector()).toBe(null);
  source.disconnect();
  const nodes = new WebAudioNodes();
  nodes.connect(source, graph.destination);
  change(nodes);
  const heard = await graph.startRendering();
  return times.map(time => [0, 1].map(side => +heard.getChannelData(side)[time * RATE]!.toFixed(2)));
}

test.each<[string, uint, (nodes: WebAudioNodes) => void, number[]]>([
  ['a sound for two sides', 2, () => {}, [1, 1]],
  ['a sound for one side is heard on both', 1, () => {}, [1, 1]],
  ['volume and pan', 1, nodes => (nodes.volume(0.5), nodes.pan(-0.5)), [0.5, 0.25]],
  ['too much', 2, nodes => (nodes.volume(5), nodes.pan(3)), [0, 1]],
  ['no numbers', 2, nodes => (nodes.volume(NaN), nodes.pan(Infinity)), [0, 0]],
  ['no volume, but a pan', 2, nodes => nodes.pan(-Infinity), [1, 0]],
  ['an unknown way', 2, nodes => nodes.volume(0, 0, 3), [1, 1]],
])('%s', async (_, channels, change, sides) => {
  expect(await hear(channels, change)).toEqual([sides]);
});

test('volumes follow their schedule', async () => {
  const fades = await hear(
    2,
    nodes => {
      nodes.smoothVolume(0, 1);
      nodes.leftPeak(1, 0, 1);
      nodes.leftPeak(0.5, 0.4, 1);
      nodes.smoothVolume(1, 0, 0.8, false);
    },
    [0, 0.015, 0.05, 0.2, 0.6, 0.785, 0.9],
  );
  expect(fades.map(([, right]) => right)).toEqual([0, 0.01, 1, 1, 1, 0.01, 0]);
  expect(fades.slice(2, 5).map(([left]) => left)).toEqual([0.94, 0.75, 0.5]);
  // A fade that would begin before time does.
  expect(await hear(2, nodes => nodes.smoothVolume(1, 0, 0.01, false))).toEqual([[0, 0]]);
});
