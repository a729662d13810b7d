import { as3, register } from '../kernel/class';

/** Switches of the debugging views that the display tree and the renderer offer. */
export class debugFlags {
  static {
    as3(this, 'flash.debug::debugFlags');
  }

  /** Marks the bitmap caches of display objects whenever one is rebuilt. */
  static cacheDebug: boolean = false;
  /** Marks the rasterised caches of vector graphics. */
  static graphicsDebug: boolean = false;
  /** Tints vector graphics that are drawn as quads. */
  static simpleGraphicsDebug: boolean = false;

  /** Freezes the movie and consults the three views below. */
  static renderDebug: boolean = false;
  /** Shows the atlas in place of the scene. */
  static renderAtlas: boolean = false;
  /** Shows the first `renderDrawCnt` images of each frame. */
  static renderDraw: boolean = false;
  /** Shows the images up to batch number `renderBatchCnt`. */
  static renderBatch: boolean = false;
  static renderAtlasX: number = 0;
  static renderAtlasY: number = 0;
  /** 0: the next frame fits the atlas to the picture's height. */
  static renderAtlasScale: number = 0;
  static renderDrawCnt: number = 0;
  static renderBatchCnt: number = 0;

  /** Which atlas to show. */
  static renderAtlasIndex?: int;
  /** Written by the atlas view: the side of an atlas, how many there are, and whether one is being drawn. */
  static renderAtlasWH: number = 0;
  static renderAtlases: int = 0;
  static renderAtlasInProgress: boolean = false;
}

type Switch = 'cacheDebug' | 'graphicsDebug' | 'simpleGraphicsDebug' | 'renderDebug';
type View = 'renderAtlas' | 'renderDraw' | 'renderBatch';

const toggle = (name: Switch) => (): boolean => (debugFlags[name] = !debugFlags[name]);

/** Shows a view, or ends it when it is on show. Its counter starts again. */
const toggleView = (name: View, counter?: 'renderDrawCnt' | 'renderBatchCnt') => (): boolean => {
  if (counter) debugFlags[counter] = 0;
  return (debugFlags[name] = debugFlags.renderDebug = !(debugFlags.renderDebug && debugFlags[name]));
};

export const cacheDisplayObject = toggle('cacheDebug');
export const cacheGraphics = toggle('graphicsDebug');
export const noCacheGraphics = toggle('simpleGraphicsDebug');
export const renderDebug = toggle('renderDebug');
export const renderAtlas = toggleView('renderAtlas');
export const renderDraw = toggleView('renderDraw', 'renderDrawCnt');
export const renderBatch = toggleView('renderBatch', 'renderBatchCnt');

const functions = {
  cacheDisplayObject,
  cacheGraphics,
  noCacheGraphics,
  renderDebug,
  renderAtlas,
  renderDraw,
  renderBatch,
};
for (const [name, run] of Object.entries(functions)) register(run, `flash.debug::${name}`);
