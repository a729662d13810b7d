/*
 * Adds up the memory held by the renderer, the pools, the caches and the codec heap, and prints it
 * to the log. The print method runs the functions in steps one after another; each traces its own
 * lines and returns bytes, which are summed for the last line. A step can print figures that it
 * leaves out of its answer, as textures does. Apart from that, _global_stats measures by walking
 * the object graph from the stage, and its figures don't enter the sum.
 */
import { DisplayObject } from '../display/DisplayObject';
import type { DisplayObjectInternal } from '../display/internal/DisplayObjectInternal';
import type { Stage } from '../display/Stage';
import { WTextureBase } from '../gpu/WTextureBase';
import { as3 } from '../kernel/class';
import { ASM } from '../kernel/codec/ASM';
import { current } from '../kernel/current';
import { trace } from '../kernel/log';
import type { BitmapData } from '../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../render2d/bitmap/SystemBitmapData';
import { BlendMode } from '../render2d/blendModes';
import { canvasPool } from '../render2d/vector/canvasPool';
import { drawingBoard } from '../render2d/vector/drawingBoard';
import { takeCensus } from './memoryCensus';

/** Bytes in the graphics card's memory and in the page's. */
interface Memory {
  vram: number;
  ram: number;
}

/** Prints what the renderer and its caches hold. The context menu of a debugging page calls it. */
export class MemoryManager {
  static {
    // debugItems looks the class up by this very name, so the two must change together.
    as3(this, 'flash.__native.utils::MemoryManager');
  }

  /** One line for each kind of memory, or its details too. */
  static print(full: boolean = false): void {
    trace('Memory statistics:');
    const total: Memory = { vram: 0, ram: 0 };
    for (const step of steps) {
      const { vram, ram } = step(full);
      total.vram += vram;
      total.ram += ram;
    }
    trace(`Total: VRAM: ${mb(total.vram)} MB, RAM: ${mb(total.ram)} MB`);
  }

  /** @internal Counts everything that can be reached from the stage. For the console. */
  static _global_stats(): void {
    // Without a stage the census visits nothing and every figure is 0.
    const { vram, ram, textures, count } = takeCensus(current.stage as Stage);
    trace(`Flash info: VRAM: ${mb(vram)} MB (cnt: ${textures}), RAM: ${mb(ram)} MB (cnt: ${count})`);
  }
}

const mb = (bytes: number): string => (bytes / 1048576).toFixed(3);
/**
 * Four bytes for each pixel: 512 by 256 makes 524288, half a megabyte.
 */
const areaBytes = (width: number, height: number): number => width * height * 4;
const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

/** Each prints its lines and answers what counts for the total. */
const steps: ((full: boolean) => Memory)[] = [render, canvases, caches, textures, codecs, textureCache, systemBitmaps];

function render(full: boolean): Memory {
  const { context } = current;
  // Without a context every size falls back to 0, so the step still prints its lines.
  const screen = context?.__canvas ?? { width: 0, height: 0 };
  const back = context?.__backBufferBitmapData;
  const [backWidth, backHeight] = back ? [back._systemWidth, back._systemHeight] : [0, 0];
  // Below 0 until the first batch.
  const side = Math.max(0, context?.__render2D.__atlasWH ?? 0);
  // The side has been kept from going below 0 because a square of -1 would come out as 4 bytes.
  const bytes = [areaBytes(screen.width, screen.height), areaBytes(backWidth, backHeight), areaBytes(side, side)];
  const [screenMB, backMB, atlasMB] = bytes.map(mb);
  const vram = sum(bytes);
  if (full) {
    trace('\trender: ');
    trace(`\t\tscreen canvas: ${screen.width}x${screen.height} VRAM: ${screenMB} MB`);
    trace(`\t\tback buffer: ${backWidth}x${backHeight} VRAM: ${backMB} MB (for blending with custom shaders)`);
    trace(`\t\tbatch atlas: ${side}x${side} VRAM: ${atlasMB} MB`);
    trace(`\t\ttotal: VRAM: ${mb(vram)} MB`);
  } else trace(`\trender: VRAM: ${mb(vram)} MB`);
  return { vram, ram: 0 };
}

interface Sized {
  width: number;
  height: number;
}

/** A pool whose lists hold things of one size each. */
function pooled(title: string, lists: Sized[][], full: boolean): Memory {
  // Empty lists go first, since the size is read from a list's first entry and stands for all of
  // them. Three canvases of 256x256 give 3 x 262144 bytes.
  const filled = lists.filter(list => list.length > 0);
  const vram = sum(filled.map(list => list.length * areaBytes(list[0]!.width, list[0]!.height)));
  if (full) {
    trace(`\t${title}:`);
    for (const list of filled) trace('\t\t', `${list[0]!.width}x${list[0]!.height}: ${list.length}`);
    trace(`\t\ttotal: VRAM: ${mb(vram)} MB`);
  } else trace(`\t${title}: VRAM: ${mb(vram)} MB`);
  return { vram, ram: 0 };
}

function canvases(full: boolean): Memory {
  // The drawing board joins as a list of one; without it the list is empty, and pooled drops it.
  const lists = [...canvasPool.values(), drawingBoard ? [drawingBoard] : []].map(list =>
    list.map(({ canvas }) => canvas),
  );
  return pooled('canvases', lists, full);
}

function systemBitmaps(full: boolean): Memory {
  const sizeOf = ({ _p2width: width, _p2height: height }: SystemBitmapData): Sized => ({ width, height });
  const lists = [...SystemBitmapData.sBufferCollection.values()].map(list => list.map(sizeOf));
  return pooled('system bitmap datas', lists, full);
}

const ownCache = (object: DisplayObjectInternal): (BitmapData | null)[] => [object._cache];

/** Why an object has a cache. The first reason that applies counts. */
const cacheKinds: [
  name: string,
  applies: (object: DisplayObjectInternal) => unknown,
  bitmaps: (object: DisplayObjectInternal) => (BitmapData | null)[],
][] = [
  ['filters cache', object => object.__filtersPure?.length, ownCache],
  ['blendMode cache', object => object._blendMode > BlendMode.NORMAL_1, ownCache],
  ['maskedObject cache', object => object.__maskedObject?.__internal._cacheAsBitmap && object._cacheAsBitmap, ownCache],
  ['scrollRect cache', object => object._scrollRect, ownCache],
  ['masks cache', object => object.__mask, ownCache],
  [
    'graphics cache',
    object => object._graphics,
    ({ _graphics }) => {
      // Only the first getSize() parts count, whatever else the array holds. No cache gives an
      // empty list, and the object is still counted in its row.
      const cache = _graphics!._cache;
      return cache ? cache._parts.slice(0, cache.getSize()).map(part => part.getCache()) : [];
    },
  ],
];

function caches(full: boolean): Memory {
  const objects = DisplayObject.sCachedObjects;
  // Rows stand in the order of cacheKinds, so an index found there picks the row too.
  const rows = cacheKinds.map(([name]) => ({ name, vram: 0, ram: 0, count: 0 }));
  for (let i = 0; i < objects.size; i++) {
    const object = objects.at(i).__internal;
    // An object with filters and a mask lands in the filters row alone, as findIndex stops at the
    // first match; counting it under both would add the same bitmap twice.
    const kind = cacheKinds.findIndex(([, applies]) => applies(object));
    // An object that no kind claims is left out of the rows, though the headline of the full print
    // includes it in objects.size.
    if (kind < 0) continue;
    const row = rows[kind]!;
    row.count++;
    for (const bitmap of cacheKinds[kind]![2](object)) {
      if (!bitmap) continue;
      // Uses || and not ??, because a size of 0 must fall back to _width or _height as well.
      row.vram += areaBytes(bitmap._systemWidth || bitmap._width, bitmap._systemHeight || bitmap._height);
      row.ram += bitmap._pixels?.byteLength ?? 0;
    }
  }
  const total = {
    name: 'total',
    vram: sum(rows.map(row => row.vram)),
    ram: sum(rows.map(row => row.ram)),
    count: sum(rows.map(row => row.count)),
  };
  if (full) {
    trace(`\tcaches: ${objects.size}`);
    for (const { name, vram, ram, count } of [...rows, total])
      trace(`\t\t${name}: VRAM: ${mb(vram)} MB, RAM: ${mb(ram)} MB (cnt: ${count})`);
  } else trace(`\tcaches: VRAM: ${mb(total.vram)} MB, RAM: ${mb(total.ram)} MB`);
  return total;
}

/** What the other steps count is in textures too, so these stay out of the total. */
function textures(full: boolean): Memory {
  const most = full ? '' : `, maxVRAM: ${mb(WTextureBase.__vramUsedMax)} MB`;
  trace(`\ttextures: VRAM: ${mb(WTextureBase.__vramUsed)} MB${most} (with garbage collected)`);
  return { vram: 0, ram: 0 };
}

function codecs(full: boolean): Memory {
  // The heap's size goes into the total; heapUsageSize is only printed.
  const ram = ASM.heapSize();
  if (full) {
    trace('\tasm: ');
    trace(`\t\theap size: RAM: ${mb(ram)} MB`);
    trace(`\t\theap usage size: RAM: ${mb(ASM.heapUsageSize())} MB`);
  } else trace(`\tasm: RAM: ${mb(ram)} MB`);
  return { vram: 0, ram };
}

function textureCache(): Memory {
  // Only a missing context is caught here and gives 0. The step has a single line, so it takes no
  // notice of full.
  const vram = current.context?.context.__textureCache.vramUsed() ?? 0;
  trace(`\ttextureCache: VRAM: ${mb(vram)} MB`);
  return { vram, ram: 0 };
}
