import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { codecReady } from '../kernel/codec/start';
import { fragments } from '../movies/embedded';
import { movies } from '../movies/movies';
import type { DecodableTag } from './decodeQueue';
import { SWFErrorEvent } from './events/SWFErrorEvent';
import { SWFProgressEvent } from './events/SWFProgressEvent';
import { SWFWarningEvent } from './events/SWFWarningEvent';
import { SWF } from './SWF';
import { load } from './testing/fixtures';
import { tag } from './testing/tag';

beforeAll(codecReady);

const END = tag(0);
const SHOW = tag(1);
/** A movie of version 8 without a size. */
const movieOf = (...tags: number[][]): SWF =>
  load(Uint8Array.from([0x46, 0x57, 0x53, 8, 0, 0, 0, 0, 0, 0, 21, 1, 0, ...tags.flat()]));
const image = (id: uint): number[] => tag(21, id, 0, 0x89, 0x50);
const sound = (id: uint): number[] => tag(14, id, 0, 0x2f, 0, 0, 0, 0);
const importing = tag(57, 0x61, 0, 0, 0);

test.each([
  [[0x47, 0x57, 0x53], 'Not a SWF. First signature byte is 0x47 (expected: 0x43 or 0x5A or 0x46)'],
  [[0x46, 0, 0x53], 'Not a SWF. Second signature byte is 0x0 (expected: 0x57)'],
  [[0x43, 0x57, 0xa], 'Not a SWF. Third signature byte is 0xa (expected: 0x53)'],
  [[0x43, 0x57, 0x53, 8, 90, 0, 0, 0, 1, 2, 3], 'There was an error decompressing the data.'],
])('bytes that are no movie: %j', (bytes, message) => {
  expect(() => load(Uint8Array.from(bytes))).toThrow(message);
});

/** Prepares a movie whose tags decode as told, and writes down what happens. */
async function prepare(
  swf: SWF,
  decode: DecodableTag['decode'] = onComplete => (onComplete?.(), 1),
): Promise<string[]> {
  fragments[swf.getHash()!] = { timestamp: 0 };
  for (const item of [...swf._tagsImageData, ...swf._tagsImportAssets] as DecodableTag[]) item.decode = decode;
  const log: string[] = [];
  swf.addEventListener(SWFProgressEvent.PROGRESS, (event: SWFProgressEvent) =>
    log.push(`${event.processed}/${event.total}`),
  );
  await new Promise<void>(resolve => {
    SWF.prepareInstance(
      swf,
      event => resolve(void log.push(`complete ${event?.total}`)),
      event => resolve(void log.push(`error ${event?.reason}`)),
    );
    swf.prepareExecutionAsync();
  });
  await new Promise(resolve => setTimeout(resolve, 50));
  return log;
}

test('a movie is ready when its pictures are, the last one first', async () => {
  expect(await prepare(movieOf(END))).toEqual(['complete 0']);
  const order: uint[] = [];
  const swf = movieOf(image(1), sound(2), importing, image(3), END);
  const log = await prepare(swf, function (this: { characterId: uint }, onComplete) {
    order.push(this.characterId);
    setTimeout(onComplete!, 5);
    return 1;
  });
  expect(log).toEqual(['1/4', '2/4', '3/4', '4/4', 'complete 4']);
  expect(order).toEqual([3, 1, undefined]);
  const onComplete = vi.fn();
  SWF.prepareInstance(swf, onComplete, vi.fn());
  expect(onComplete).toHaveBeenCalledOnce();
  const { uid } = swf;
  swf.unregister();
  expect([swf.register(), swf.uid, movies.isRegistered(swf.getHash()!)]).toEqual([false, uid, false]);
});

test.each<[string, DecodableTag['decode']]>([
  ['reports it', (_, onError) => (onError?.(), 1)],
  [
    'throws',
    () => {
      throw new TypeError('broken');
    },
  ],
])('a picture that cannot be decoded ends the movie, once, when its decoder %s', async (_, decode) => {
  const swf = movieOf(tag(76, 1, 0, 7, 0, 0x41, 0), image(7), image(8), image(9), END);
  const log = await prepare(swf, function (this: { characterId: uint }, onComplete, onError) {
    if (this.characterId === 7) return decode(onComplete, onError);
    setTimeout(onError!, 5);
    return 1;
  } as DecodableTag['decode']);
  const reason = `Can't decompress image (tagId = 7, symbol = "A").`;
  expect(log).toEqual([`error ${reason}`]);
  const onError = vi.fn();
  SWF.prepareInstance(swf, vi.fn(), onError);
  expect(onError).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ reason }));
});

test('a movie can do without what it imports', async () => {
  const log = await prepare(movieOf(importing, END), (_, onError) => (onError?.(), 1));
  expect(log).toEqual(['1/1', 'complete 1']);
  expect(console.error).toHaveBeenCalledExactlyOnceWith(`Can't import asset (url = a).`);
  vi.mocked(console.error).mockClear();
});

test('a movie that is let go while its code loads says so', async () => {
  const swf = movieOf(END);
  swf.unregister();
  expect(await prepare(swf)).toEqual(['error SWF was unregistered while its code was loading']);
});

test('compressed with LZMA, a movie is written with zlib', () => {
  const swf = movieOf(SHOW, END);
  swf.compressed = true;
  swf.compressionMethod = SWF.COMPRESSION_METHOD_LZMA;
  const bytes = new ByteArray();
  swf.publish(bytes);
  const again = new SWF(bytes);
  expect([swf.compressionMethod, again.signature, again.compressionMethod]).toEqual(['zlib', 'CWS', 'zlib']);
  expect([again.sourceLength, again.fileLength, again._frames.length]).toEqual([bytes.length, 17, 1]);
});

test('events tell what happened, also when they are copied', () => {
  const events = [
    new SWFProgressEvent('progress', 3, 8),
    new SWFProgressEvent('complete'),
    new SWFErrorEvent('error', 'why'),
    new SWFWarningEvent('overflow', 4, { pos: 1, bytes: 2 }),
  ];
  expect(events.map(event => event.clone().toString())).toEqual([
    '[SWFProgressEvent] processed: 3, total: 8 (38%)',
    '[SWFProgressEvent] processed: 0, total: 0 (NaN%)',
    '[SWFErrorEvent] reason: why',
    '[SWFWarningEvent] index: 4',
  ]);
});

test('text form', () => {
  const label = tag(43, 0x61, 0);
  const swf = movieOf(label, SHOW, END);
  const head = `[SWF]
  Header:
    Version: 8
    Compression: None
    FileLength: 0
    FileLengthCompressed: 21`;
  expect(swf.toString()).toMatch(head);
  expect(swf.toString()).toMatch(/FrameRate: 21\n {4}FrameCount: 1\n {2}Tags:\n {4}\[43:FrameLabel\] Name: a\n/);
});

describe('the tag loop', () => {
  beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
  const warnings = (): unknown[] => vi.mocked(console.warn).mock.calls.flat();

  test('cuts the tags into frames', () => {
    const { _frames, frameIndexes } = movieOf(tag(43, 0x61, 0), SHOW, SHOW, tag(43, 0x62, 0), SHOW, SHOW.slice(), END);
    expect(
      _frames.map(({ frameNumber, tagIndexStart, tagIndexEnd }) => [frameNumber, tagIndexStart, tagIndexEnd]),
    ).toEqual([
      [0, 0, 1],
      [1, 2, 2],
      [2, 3, 4],
      [3, 5, 5],
    ]);
    expect(_frames.map(({ currentLabel }) => currentLabel)).toEqual([['a'], ['a'], ['b'], ['b']]);
    expect(_frames.map(({ currentFrameLabel }) => currentFrameLabel)).toEqual([['a'], undefined, ['b'], undefined]);
    expect({ ...frameIndexes }).toEqual({ a: 1, b: 3 });
  });

  test('labels stand in the order of their frames, numbers first', () => {
    const label = (name: string): number[] => tag(43, ...new TextEncoder().encode(name), 0);
    const swf = movieOf(label('constructor'), label('b'), label('10'), label('2'), SHOW, label('a'), SHOW, END);
    expect(swf.getCurrentLabels().map(({ name, frame }) => `${name} ${frame}`)).toEqual([
      '2 1',
      '10 1',
      'constructor 1',
      'b 1',
      'a 2',
    ]);
  });

  test('goes on behind a tag of the wrong length, and tells', () => {
    const swf = movieOf(tag(9, 1, 2, 3, 4, 5), SHOW, END);
    expect(swf._frames).toHaveLength(1);
    expect(warnings()).toEqual(['WARNING: excess bytes: -2, Tag: SetBackgroundColor, Index: 0']);
  });

  test('ends with the data; a clip ends with its tag, whatever follows', () => {
    const clip = tag(39, 5, 0, 1, 0, ...SHOW);
    const swf = movieOf(clip, clip.slice(), SHOW);
    expect([swf._tags.length, swf._frames.length, swf.eof]).toEqual([3, 1, true]);
    const sprite = swf.getDefinitionTag(5) as SWF;
    expect([sprite._tags.length, sprite._frames.length]).toEqual([1, 1]);
    expect(new Set(warnings())).toEqual(new Set(['WARNING: end of file encountered, no end tag.']));
  });

  test('files definitions: the last of a number counts, and 0 is the movie', () => {
    const swf = movieOf(
      tag(87, 5, 0, 0, 0, 0, 0, 1),
      tag(87, 5, 0, 0, 0, 0, 0, 2),
      tag(17, 5, 0, ...Array(8).fill(0)),
      END,
    );
    expect(swf.getDefinitionTag(5)).toBe(swf._tags[1]);
    expect(swf.getButtonSound(5)).toBe(swf._tags[2]);
    expect([swf.getDefinitionTag(0), swf.getDefinitionTag(6), swf.getButtonSound(0)]).toEqual([swf, null, null]);
  });

  test('puts the sound of a timeline together', () => {
    const head = tag(18, 0, 0x2e, 0, 0, 0, 0);
    const block = (samples: uint): number[] => tag(19, samples, 0, 0, 0, 7, 8);
    const { _soundStream: stream } = movieOf(block(9), head, SHOW, block(5), SHOW, block(0), SHOW, block(6), SHOW, END);
    expect(String(stream)).toBe('[SoundStream] StartFrame: 1, Frames: 3, Samples: 11, Bytes: 4');
    expect(movieOf(head.slice(), block(0), SHOW, END)._soundStream).toBe(null);
  });
});
