/*
 * Plays made-up videos through a `NetStream` and checks which frames it decodes, which picture
 * results and how much memory stays in use. A video is a string with a letter for each frame: `k`
 * for a key frame, `d` for one that builds on those before it, `x` for a damaged one, and a space
 * for one that brings no new picture.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { ASM } from '../kernel/codec/ASM';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { codecReady } from '../kernel/codec/start';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { NetStream } from './NetStream';
import { HEIGHT, videoFrames, WIDTH } from './testing/video';

beforeAll(codecReady);

// Without a context pictures are decoded and go nowhere.
const ctx = null as unknown as WebGLContext2D;

/**
 * The original method is bound before it is replaced, so the replacement can note the index and
 * still decode. `push` returns the new length, which is above zero, so the answer is always the
 * decoder's.
 */
function open(kinds: string, codecId = 4) {
  const stream = new NetStream();
  stream.__setCodecID(codecId);
  const frames = videoFrames(kinds, { codecId });
  const decoded: int[] = [];
  const decode = stream.__decodeFrame.bind(stream);
  stream.__decodeFrame = index => decoded.push(index) > 0 && decode(index);
  return {
    stream,
    /** Shows a frame. The answer is which ones were decoded for it. */
    show: (index: int): string => {
      // Emptied in place, since the replaced method holds this very array.
      decoded.length = 0;
      if (stream.__setFrameWithTag(frames, index)) stream.__predrawFrame(ctx, WIDTH, HEIGHT);
      return decoded.join(' ');
    },
  };
}

function pictureOf(stream: NetStream): string {
  const size = 4 * WIDTH * HEIGHT;
  const block = ASM.getBuffer(size, ASMMemOwner.OWNER_VIDEO);
  stream._videoDecoder!.__externalDecoder!.receiveFrame(block, size, 4 * WIDTH);
  // Copied out before the block is freed; as text, two pictures compare by value.
  const picture = ModuleCPP.HEAPU8.slice(block, block + size).join();
  ASM.freeBuffer(block);
  return picture;
}

test('a jump decodes what the frame needs, and shows what playing shows', () => {
  const kinds = 'kddddkddd ddkd';
  const played = open(kinds);
  const pictures = Array.from(kinds).map((_, i) => {
    expect(played.show(i)).toBe(`${i}`);
    return pictureOf(played.stream);
  });
  // One less than there are frames, as the space at index 9 repeats the picture before it.
  expect(new Set(pictures).size).toBe(kinds.length - 1);

  // One stream makes all the jumps, so each row depends on the one before. From 3 to 11 decoding
  // starts at key frame 5, the last one before the target; from 8 to 10 it just goes on with 9.
  const jumped = open(kinds);
  for (const [target, decoded] of [
    [3, '0 1 2 3'],
    [3, ''],
    [11, '5 6 7 8 9 10 11'],
    [8, '5 6 7 8'],
    [10, '9 10'],
    [2, '0 1 2'],
    [4, '3 4'],
    [13, '12 13'],
    [0, '0'],
    [12, '12'],
    [7, '5 6 7'],
    // Behind the end the last picture stays.
    [15, '12 13 14 15'],
    [13, '12 13'],
  ] as const) {
    expect(jumped.show(target), `to ${target}`).toBe(decoded);
    expect(pictureOf(jumped.stream) === pictures[Math.min(target, 13)], `picture ${target}`).toBe(true);
  }
});

test('a damaged frame holds the picture until the next key frame', () => {
  const { stream, show } = open('kdxddkd');
  show(1);
  const before = pictureOf(stream);
  // Frame 2 is damaged, and 3 and 4 build on it; 5 is the next key frame.
  for (const frame of [2, 3, 4]) {
    show(frame);
    expect(pictureOf(stream)).toBe(before);
  }
  expect([show(5), show(6)]).toEqual(['5', '6']);
  // A video that begins in the middle shows itself from its first key frame on.
  const headless = open('ddkd');
  // Once frame 0 has failed, frame 1 is not even tried.
  expect([0, 1, 2, 3].map(headless.show)).toEqual(['0', '', '2', '3']);
});

test('a stream gives its memory back: asleep, disposed, and when there is no decoder', () => {
  const before = ModuleCPP.heapUsageSize();
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const { stream, show } = open('kdd');
  show(2);
  const picture = pictureOf(stream);
  stream.__sleep();
  expect([ModuleCPP.heapUsageSize(), stream._videoDecoder]).toEqual([before, null]);
  // Drawing after sleep has to bring back the decoder and the same picture.
  expect(stream.__predrawFrame(ctx, WIDTH, HEIGHT)).toBe(true);
  expect(pictureOf(stream)).toBe(picture);
  stream.dispose();
  expect([ModuleCPP.heapUsageSize(), show(1), stream._disposed]).toEqual([before, '', true]);

  const unknown = open('kdd', 2);
  expect([0, 1, 2].map(unknown.show)).toEqual(['', '', '']);
  expect(ModuleCPP.heapUsageSize()).toBe(before);
  // Three frames without a decoder, yet a single message.
  expect(log.mock.calls).toEqual([['Decoder is not found for codec 2']]);
});
