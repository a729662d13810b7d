import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Bounds } from '../core/utils/Bounds';
import { CacheDisplayObject } from '../display/cache/CacheDisplayObject';
import { DisplayObject } from '../display/DisplayObject';
import { Shape } from '../display/Shape';
import { ASM } from '../kernel/codec/ASM';
import { debugFlags } from '../render2d/debugFlags';
import { Graphics } from '../render2d/vector/Graphics';
import {
  BEGIN_BITMAP_FILL as BITMAP,
  BEGIN_FILL as FILL,
  BEGIN_GRADIENT_FILL as GRADIENT,
} from '../render2d/vector/graphicsCommands';
import { MagicDebug } from './MagicDebug';

const gradient = (...alphas: number[]): unknown[] => [
  GRADIENT,
  'linear',
  alphas.map(() => 0),
  alphas,
  [],
  null,
  '',
  '',
  0,
];
const bitmap = [BITMAP, null, null, false, false];

const shapes: Shape[] = [];
/** A cached shape with a recorded drawing. */
function cached(commands: unknown[], width = 10): Shape {
  const shape = new Shape();
  const cache = new CacheDisplayObject(null, 1);
  Object.assign(cache.createFill(), { cache: { width, height: 10 }, systemTexture: 1 });
  shape.__internal._graphics = Object.assign(new Graphics(), {
    _commands: commands,
    _combinedBounds: new Bounds(0, 0, width + 0.7, 10),
    _cache: cache,
    __consumeSources() {},
    __modified: vi.fn(),
  });
  shapes.push(shape);
  DisplayObject.sCachedObjects.add(shape);
  return shape;
}

const errors = (): unknown[][] => vi.mocked(console.error).mock.calls;
beforeEach(() => {
  vi.spyOn(ASM, 'toString').mockReturnValue('codec memory');
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.mocked(console.error).mockImplementation(() => {});
});
afterEach(() => {
  MagicDebug.enabled = false;
  for (const shape of shapes.splice(0)) DisplayObject.sCachedObjects.remove(shape);
  vi.mocked(console.error).mockClear();
});

test('only drawings whose fills are all invisible are painted, and hidden again', () => {
  const rows: [commands: unknown[], isInvisible: boolean][] = [
    [[FILL, 1, 0.0039], true],
    [[FILL, 1, 0.004], false],
    [[FILL, 1, 0.003, ...bitmap], false],
    [[FILL, 1, 0, ...gradient(0, 0.001)], true],
    [gradient(0, 0.5), false],
    [[], false],
  ];
  const drawings = rows.map(([commands]) => cached([...commands]).__internal._graphics as any);
  MagicDebug.enabled = true;
  expect(drawings.map(drawing => drawing.__modified.mock.calls.length > 0)).toEqual(rows.map(row => row[1]));
  expect(drawings[3]._commands.slice(0, 7)).toEqual([
    FILL,
    0xff0000,
    0.3,
    GRADIENT,
    'linear',
    [0xff0000, 0xff0000],
    [0.3, 0.3],
  ]);
  expect(errors()).toContainEqual(['Transparent Graphics: 2']);
  expect(errors()).toContainEqual(['   vector size:', '["10x10","10x10"]']);
  MagicDebug.enabled = false;
  expect(drawings[0]._commands).toEqual([FILL, 0xff0000, 0]);
  expect(debugFlags.cacheDebug).toBe(false);
});

test('large caches are tinted, listeners off the stage listed', () => {
  const large = cached([FILL, 1, 1], 1025);
  const small = cached([FILL, 1, 1], 1024);
  // Its first reading makes the transform, without which an object is not tinted.
  expect(large.transform.colorTransform.blueOffset).toBe(0);
  const listener = new Shape();
  const onFrame = (): void => {};
  listener.addEventListener('enterFrame', onFrame);
  MagicDebug.enabled = true;
  expect([large, small].map(shape => shape.transform.colorTransform.blueOffset)).toEqual([122, 0]);
  expect(errors().map(([text]) => text)).toEqual(
    expect.arrayContaining(['%cToo big Graphics: 1', '%cNot staged listeners: 1(enterFrame) ']),
  );
  MagicDebug.enabled = false;
  expect(large.transform.colorTransform.blueOffset).toBe(0);
  listener.removeEventListener('enterFrame', onFrame);
});

test('with nothing to tell, the legend and the memory of the codecs are printed, once', () => {
  MagicDebug.enabled = true;
  MagicDebug.enabled = true;
  expect(errors().map(([text]) => text)).toEqual([
    '%cDisplayObject.cache ',
    '%cGraphics.cache      ',
    '%cGraphics.cache.empty',
    '%ccodec memory',
    '   object:',
    '   *:',
  ]);
});
