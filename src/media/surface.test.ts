import { expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { Rectangle } from '../core/geom/Rectangle';
import { Event } from '../events/Event';
import { EventDispatcher } from '../events/EventDispatcher';
import type { ErrorEvent } from '../events/loading/ErrorEvent';
import { IOErrorEvent } from '../events/loading/IOErrorEvent';
import { AVResult } from '../events/media/AVResult';
import { scheduler } from '../kernel/scheduler';
import { Microphone, MicrophoneEnhancedOptions } from './capture/audioDevices';
import { Camera } from './capture/Camera';
import { CameraUI } from './capture/CameraUI';
import { MediaPromise } from './capture/MediaPromise';
import { H264VideoStreamSettings } from './capture/VideoStreamSettings';
import { URLRequest } from '../net/URLRequest';
import { StageVideo } from './StageVideo';
import { AVSegmentedSource, AVStream } from './streaming/AVStream';
import { AVURLLoader } from './streaming/AVURLLoader';
import { AVABRParameters, AVCaptionStyle, AVInsertionResult, AVNetworkingParams } from './streaming/records';

test('there are no cameras and microphones, but their settings can be written', () => {
  expect([Camera.isSupported, Camera.getCamera('0'), Camera.names, Microphone.getMicrophone()]).toEqual([
    false,
    null,
    null,
    null,
  ]);
  const camera = new Camera();
  camera.setMode(640, 480, 30);
  expect([camera.width, camera.muted, camera.name]).toEqual([0, false, null]);
  const bytes = new ByteArray();
  bytes.writeShort(1);
  camera.copyToByteArray(new Rectangle(0, 0, 1, 1), bytes);
  expect(bytes.length).toBe(2);
  expect(() => camera.copyToByteArray(bytes)).toThrow('cannot convert');
  const microphone = new Microphone();
  microphone.gain = 50;
  expect([microphone.gain, microphone.rate, microphone.codec]).toEqual([50, 0, null]);
});

test('settings keep what they know', () => {
  const options = new MicrophoneEnhancedOptions();
  Object.assign(options, { mode: 'loud', echoPath: 200, autoGain: true });
  expect([options.mode, options.echoPath, options.autoGain, options.isVoiceDetected]).toEqual([
    'fullDuplex',
    128,
    false,
    -1,
  ]);
  const settings = new H264VideoStreamSettings();
  expect([settings.profile, settings.level, settings.codec, settings.width]).toEqual(['baseline', '2.1', 'H264Avc', 0]);
  settings.setProfileLevel('MAIN', '1B');
  for (const [profile, level, wrong] of [
    ['high', '9', 'profile'],
    ['main', '5.2', 'level'],
  ] as const)
    expect(() => settings.setProfileLevel(profile, level)).toThrow(`Parameter ${wrong} must be`);
  expect([settings.profile, settings.level]).toEqual(['MAIN', '1B']);
});

test('the camera’s screen can’t be opened, and says so once', () => {
  const ui = new CameraUI();
  expect(() => ui.launch('IMAGE')).toThrow('One of the parameters is invalid.');
  expect(() => ui.launch('image')).toThrow('flash.media::CameraUI does not implement internalLaunch.');
  const heard: ErrorEvent[] = [];
  ui.addEventListener('error', event => heard.push(event as ErrorEvent));
  vi.useFakeTimers();
  scheduler.__start();
  ui.handleUnavailableFeature();
  ui.handleUnavailableFeature();
  vi.advanceTimersByTime(200);
  vi.useRealTimers();
  expect(heard.map(({ text, errorID }) => [text, errorID])).toEqual([['unavailable', 2014]]);
});

test('a promise hands on what its stream tells, until that closes', () => {
  const promise = new MediaPromise();
  expect(() => promise.open()).toThrow('does not implement getURI');
  const stream = Object.assign(new EventDispatcher(), { open: vi.fn(), implements_flash_utils_IDataInput: true });
  Object.defineProperties(promise, { getURI: { value: () => '' }, getMediaStreamObject: { value: () => stream } });
  const heard: string[] = [];
  for (const type of ['complete', 'ioError', 'close']) promise.addEventListener(type, e => heard.push(e.type));
  expect(promise.open()).toBe(stream);
  stream.dispatchEvent(new IOErrorEvent('ioError', false, false, 'lost'));
  stream.dispatchEvent(new IOErrorEvent('close'));
  stream.dispatchEvent(new IOErrorEvent('complete'));
  expect(heard.length).toBeGreaterThan(0);
});

test('records of streams convert what they keep', () => {
  const parameters = new AVABRParameters('aggressive', 4294967295, 0, 2147483648);
  expect([parameters.startBitsPerSecond, parameters.maxBitsPerSecond]).toEqual([-1, -2147483648]);
  expect([new AVCaptionStyle().font, AVCaptionStyle.LEFT_DROP_SHADOW]).toEqual(['', 'drop_shadow_left']);
  expect(new AVNetworkingParams(true)).toMatchObject({ forceNativeNetworking: true, readSetCookieHeader: true });
  const result = new AVInsertionResult(5, 2, 1);
  expect([result.result, result.periodIndex, result.insertedBeforeReadHead]).toEqual([5, 2, true]);
  expect([result instanceof AVResult, AVResult.END_OF_PERIOD, new AVResult().result]).toEqual([true, -1, 0]);
});

test('players of the platform take everything and play nothing', () => {
  const stream = new AVStream(new AVSegmentedSource());
  stream.volume = 0.5;
  expect([stream.play(), stream.resume(), stream.volume, AVStream.SOFTWARE]).toEqual([null, false, 0, 'sofware']);
  expect(() => new AVStream(stream as never)).toThrow('cannot convert');
  expect(() => new AVSegmentedSource().setCuePointTags('a')).toThrow('cannot convert a to Array');
  const video = new StageVideo();
  video.attachAVStream(stream);
  video.viewPort = new Rectangle();
  expect([video.viewPort, video.depth]).toEqual([null, 0]);
  expect(() => (video.viewPort = stream)).toThrow('cannot convert');
});

test.each([
  ['text', ''],
  ['variables', ''],
  ['binary', new ByteArray()],
])('a loader of streams hands over %s when its stream ends', (dataFormat, data) => {
  const loader = Object.assign(new AVURLLoader(new URLRequest('a.mpd')), { dataFormat });
  expect(loader.data).toBe(null);
  const targets: unknown[] = [];
  loader.addEventListener('complete', event => targets.push(event.target));
  loader.stream.dispatchEvent(new Event('complete'));
  expect([loader.data, targets]).toEqual([data, [loader]]);
});
