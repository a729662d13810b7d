import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { makeStage } from '../display/testing/tree';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { codecReady } from '../kernel/codec/start';
import { videoFile } from '../kernel/codec/testing/fixtures';
import { NetStreamInfo } from '../net/NetStreamInfo';
import { NetStreamMulticastInfo } from '../net/NetStreamMulticastInfo';
import { NetStream } from './NetStream';
import { Video } from './Video';
import { VideoManager } from './VideoManager';

beforeAll(codecReady);
beforeEach(() => void makeStage());

test.each([
  [[], [320, 240], [320, 240]],
  [
    [64, 36],
    [64, 36],
    [64, 36],
  ],
  [
    [0, 0],
    [320, 240],
    [0, 0],
  ],
])('new Video(%j)', (size, reported, bounds) => {
  const video = new Video(...size);
  expect([video.videoWidth, video.videoHeight]).toEqual(reported);
  expect([video.width, video.height]).toEqual(bounds);
});

test('a video can be hit while it has a stream, but not on its left and top edges', () => {
  const { stage } = makeStage();
  const video = new Video(64, 36);
  stage.addChild(video);
  const points = ['0 5', '5 0', '1 1', '64 36', '65 36'].map(point => point.split(' ').map(Number) as [number, number]);
  const hits = (): boolean[] => points.map(([x, y]) => video.hitTestPoint(x, y, true));
  expect(hits()).toEqual([false, false, false, false, false]);
  video.attachNetStream(new NetStream());
  expect(hits()).toEqual([false, false, true, true, false]);
  expect(() => video.attachNetStream({} as NetStream)).toThrow(/NetStream/);
});

test('a video file is decoded frame by frame from a copy, which goes with the decoder', () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  const before = ModuleCPP.heapUsageSize();
  const file = new ByteArray().__fromSubUint8Array(videoFile);
  const decoder = VideoManager.initDecoderWithFile(file)!;
  expect([decoder.width(), decoder.height(), decoder.fps()]).toEqual([28, 14, 25]);
  decoder.pushFrameFromFile();
  expect([decoder.keyFrame(), decoder.decodeFrame(0)]).toEqual([true, true]);
  decoder.popFrame();
  decoder.dispose();
  const damaged = new ByteArray().__fromSubUint8Array(videoFile.subarray(0, 40));
  expect([damaged, new ByteArray()].map(bytes => VideoManager.initDecoderWithFile(bytes))).toEqual([null, null]);
  expect(ModuleCPP.heapUsageSize()).toBe(before);
});

test('the figures of a stream as text', () => {
  const numbers = Array.from({ length: 20 }, (_, i) => i || NaN);
  const text = String(new NetStreamInfo(...numbers));
  expect(text).toMatch(/^currentBytesPerSecond=NaN byteCount=1 /);
  expect(text).toContain('droppedFrames=10 audioBufferLength=14 videoBufferLength=15 dataBufferLength=16 audioBuffer');
  expect(text).toMatch(/ srtt=17 .* metaData=null xmpData=null uri=null resourceName=null isLive=true$/);
  const { bytesPushedToPeers, fragmentsReceivedFromIPMulticast } = new NetStreamMulticastInfo(...numbers);
  expect([bytesPushedToPeers, fragmentsReceivedFromIPMulticast]).toEqual([4, 18]);
});
