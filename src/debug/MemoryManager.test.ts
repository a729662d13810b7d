/*
 * Checks the printed lines and sums of MemoryManager and the counting of takeCensus. Each test
 * starts from a made-up context with fixed sizes, and what goes to console.log lands in lines, so
 * the expected text follows from the numbers set up here. The registry of cached objects and the
 * pool of system bitmaps are shared between tests, which makes their order and their tidying up
 * matter.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DisplayObject } from '../display/DisplayObject';
import { Shape } from '../display/Shape';
import { Sprite } from '../display/Sprite';
import { ASM } from '../kernel/codec/ASM';
import { current } from '../kernel/current';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import { takeCensus } from './memoryCensus';
import { MemoryManager } from './MemoryManager';

const MB = 1048576;
const lines: string[] = [];

beforeEach(() => {
  lines.length = 0;
  vi.spyOn(console, 'log').mockImplementation(line => void lines.push(line));
  vi.spyOn(ASM, 'heapSize').mockReturnValue(4 * MB);
  vi.spyOn(ASM, 'heapUsageSize').mockReturnValue(MB / 2);
  // The canvas takes 1024 x 512 x 4 bytes, which is 2 MB, and the atlas 512 x 512 x 4, which is 1
  // MB: together the 3 MB of the render line.
  current.context = {
    maxTextureWidth: 4096,
    maxTextureHeight: 4096,
    __canvas: { width: 1024, height: 512 },
    __backBufferBitmapData: null,
    __render2D: { __atlasWH: 512 },
    context: { __textureCache: { vramUsed: () => MB } },
  } as any;
});
afterEach(() => void (current.context = null));

/** An object that holds a cache. */
function cached(fields: object): DisplayObject {
  const shape = new Shape();
  // 512 x 256 x 4 bytes make 0.5 MB.
  const bitmap = new SystemBitmapData(SystemBitmapData.DISPLAY, 512, 256, true, 0);
  Object.assign(shape.__internal, { _cache: bitmap }, fields);
  DisplayObject.sCachedObjects.add(shape);
  return shape;
}

test('one line for each kind of memory, then the sum', () => {
  MemoryManager.print();
  expect(lines).toEqual([
    'Memory statistics:',
    '\trender: VRAM: 3.000 MB',
    '\tcanvases: VRAM: 0.000 MB',
    '\tcaches: VRAM: 0.000 MB, RAM: 0.000 MB',
    '\ttextures: VRAM: 0.000 MB, maxVRAM: 0.000 MB (with garbage collected)',
    '\tasm: RAM: 4.000 MB',
    '\ttextureCache: VRAM: 1.000 MB',
    '\tsystem bitmap datas: VRAM: 0.000 MB',
    'Total: VRAM: 4.000 MB, RAM: 4.000 MB',
  ]);
});

test('details: a cache counts under the first reason that there is for it', () => {
  const objects = [cached({ __filtersPure: [{}], __mask: {} }), cached({ __mask: {} }), cached({ _blendMode: 8 })];
  // This buffer takes 2 MB; with 3 for render, 1.5 for caches and 1 for the texture cache the
  // total is 7.5. Nothing here takes it out again, so a test that expects an empty pool must run
  // earlier.
  SystemBitmapData.__pushBuffer(new SystemBitmapData(SystemBitmapData.BUFFER, 1024, 512, true, 0));
  MemoryManager.print(true);
  for (const line of [
    '\t\tback buffer: 0x0 VRAM: 0.000 MB (for blending with custom shaders)',
    '\tcaches: 3',
    '\t\tfilters cache: VRAM: 0.500 MB, RAM: 0.000 MB (cnt: 1)',
    '\t\tblendMode cache: VRAM: 0.500 MB, RAM: 0.000 MB (cnt: 1)',
    '\t\tmasks cache: VRAM: 0.500 MB, RAM: 0.000 MB (cnt: 1)',
    '\t\ttotal: VRAM: 1.500 MB, RAM: 0.000 MB (cnt: 3)',
    '\t\theap usage size: RAM: 0.500 MB',
    '\t\t 1024x512: 1',
    'Total: VRAM: 7.500 MB, RAM: 4.000 MB',
  ])
    expect(lines).toContain(line);
  for (const object of objects) DisplayObject.sCachedObjects.remove(object);
});

test('the census finds what hangs on the display tree', () => {
  const root = new Sprite();
  const empty = takeCensus(root);
  let inner = root;
  // Thirty levels are more than MAX_DEPTH, which shows that the nesting of display objects isn't
  // limited by it.
  for (let i = 0; i < 30; i++) inner = inner.addChild(new Sprite()) as Sprite;
  const bytes = new Uint8Array(1000);
  // The same array hangs there twice, but its 1000 bytes must count once.
  Object.assign(inner, { data: new Map([['bytes', { bytes, again: bytes }]]) });
  const full = takeCensus(root);
  expect(full.ram - empty.ram).toBe(1000);
  expect(full.count).toBeGreaterThan(empty.count + 30);
});
