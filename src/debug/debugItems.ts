import { definitionOf } from '../kernel/class';
import { compiler } from '../kernel/compiler';
import { current } from '../kernel/current';
import {
  cacheDisplayObject,
  cacheGraphics,
  debugFlags,
  noCacheGraphics,
  renderAtlas,
  renderBatch,
  renderDraw,
} from '../render2d/debugFlags';
import type { MemoryManager } from './MemoryManager';

interface DebugItem {
  caption: string;
  /** Without it the item is shown, but can't be chosen. */
  run?: () => unknown;
}

const visible = (isOn: boolean, what: string): string => `${isOn ? 'x Hide' : 'Show'} ${what}`;
const running = (isOn: boolean, what: string): string => `${isOn ? 'x Stop' : 'Start'} showing ${what}`;

/** {"player":"33.0"} as a line to read. */
const versions = (): string =>
  JSON.stringify(compiler.version).replace(/["{}]/g, '').replace(/,/g, ', ').replace(/:/g, ': ');

/** What the context menu offers in addition while the runtime is being debugged, as things stand now. */
export function debugItems(): DebugItem[] {
  const stats = current.stage?.__stats;
  const draws = debugFlags.renderDebug && debugFlags.renderDraw;
  const batches = debugFlags.renderDebug && debugFlags.renderBatch;
  return [
    { caption: visible(!!stats?.visible, 'fps monitor.'), run: () => stats && (stats.visible = !stats.visible) },
    { caption: running(debugFlags.cacheDebug, 'caches of effects and clipping.'), run: cacheDisplayObject },
    { caption: running(debugFlags.graphicsDebug, 'rasterized vector caches.'), run: cacheGraphics },
    { caption: running(debugFlags.simpleGraphicsDebug, 'vector objects drawn via WebGL.'), run: noCacheGraphics },
    {
      caption: visible(debugFlags.renderDebug && debugFlags.renderAtlas, 'current WebGL batch atlas.'),
      run: renderAtlas,
    },
    // One of these two at a time.
    {
      caption: visible(draws, 'current WebGL drawing frame (use arrows).'),
      run: batches ? undefined : renderDraw,
    },
    {
      caption: visible(batches, 'current WebGL drawing frame in batches (use arrows).'),
      run: draws ? undefined : renderBatch,
    },
    {
      caption: 'Print memory usage statistics.',
      // By its name: it knows the whole display tree, whose objects know their menus.
      run: () => definitionOf<typeof MemoryManager>('flash.__native.utils::MemoryManager')!.print(),
    },
    { caption: versions() },
  ];
}
