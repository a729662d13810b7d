/*
 * Decides image by image what a debug view leaves out, and moves the view by keyboard. The
 * settings lie in `debugFlags`: `hidesImage` reads them, and `steerDebugView` changes them through
 * a table of steps for each view. The atlas view hides the images of the picture and paints an
 * atlas in their place. Both functions try the views in the same order, so the keys reach the view
 * that is shown.
 */
import type { KeyboardEvent } from '../events/input/KeyboardEvent';
import { Keyboard } from '../events/ui/Keyboard';
import { debugFlags } from './debugFlags';
import type { WGLRender2D } from './gl/WGLRender2D';
import type { WebGLContext2D } from './WebGLContext2D';

/**
 * The views that show how a frame is drawn: the atlas, the first so many images, or the images of the first so many batches.
 * True leaves the next image out.
 */
export function hidesImage(ctx: WebGLContext2D, renderer: WGLRender2D): boolean {
  // What is drawn on the way, into caches or the atlas, is no part of the picture.
  if (ctx.__renderToBitmapData !== (ctx.__needBackBuffer ? ctx.__backBufferBitmapData : null)) return false;
  // While `drawAtlas` is at work images pass, so that what it draws isn't hidden too.
  if (debugFlags.renderAtlas) {
    if (debugFlags.renderAtlasInProgress) return false;
    if (renderer.__drawImageCount === 0) drawAtlas(ctx, renderer);
    return true;
  }
  // With `renderDrawCnt` at 3, an image passes while `__drawImageCount` is 2, since 3 < 3 is
  // false, and is hidden at 3.
  if (debugFlags.renderDraw) return debugFlags.renderDrawCnt < renderer.__drawImageCount + 1;
  if (debugFlags.renderBatch) return debugFlags.renderBatchCnt < renderer.__drawBatchCount;
  return false;
}

function drawAtlas(ctx: WebGLContext2D, renderer: WGLRender2D): void {
  const { __atlases: atlases, __batchEnabled } = renderer;
  debugFlags.renderAtlasWH = Math.max(renderer.__atlasWH, 0);
  debugFlags.renderAtlases = atlases.length;
  // An index without an atlas falls back to the first one. With no atlas at all, the function
  // leaves before it has touched batching or the context.
  const bitmap = (atlases[debugFlags.renderAtlasIndex ?? 0] ?? atlases[0])?._sysBitmapData;
  if (!bitmap) return;
  const { __renderToBitmapData: target } = ctx;
  renderer.__batchEnabled = false;
  debugFlags.renderAtlasInProgress = true;
  ctx.saveAndReset().setRenderToBitmapData(target);
  if (target) ctx.clear();
  // Computed only while it is 0 or unset, so later zooming by keys stays. A height of 512 and an
  // atlas of 2048 start at 0.25.
  debugFlags.renderAtlasScale ||= ctx.contextScope.height / renderer.__atlasWH;
  ctx.translate(debugFlags.renderAtlasX, debugFlags.renderAtlasY);
  ctx.scale(debugFlags.renderAtlasScale, debugFlags.renderAtlasScale);
  renderer.drawSingleImage(bitmap, false, false, false, null, false, false);
  ctx.restore();
  debugFlags.renderAtlasInProgress = false;
  renderer.__batchEnabled = __batchEnabled;
}

type Steps = ReadonlyMap<uint, () => void>;

const atlasSteps: Steps = new Map([
  [Keyboard.LEFT, () => (debugFlags.renderAtlasX = (debugFlags.renderAtlasX - 10) | 0)],
  [Keyboard.RIGHT, () => (debugFlags.renderAtlasX = (debugFlags.renderAtlasX + 10) | 0)],
  [Keyboard.UP, () => (debugFlags.renderAtlasY = (debugFlags.renderAtlasY - 10) | 0)],
  [Keyboard.DOWN, () => (debugFlags.renderAtlasY = (debugFlags.renderAtlasY + 10) | 0)],
  [Keyboard.NUMPAD_ADD, () => (debugFlags.renderAtlasScale *= 1.1)],
  [Keyboard.NUMPAD_SUBTRACT, () => (debugFlags.renderAtlasScale *= 0.9)],
]);
const drawSteps: Steps = new Map([
  [Keyboard.LEFT, () => debugFlags.renderDrawCnt--],
  [Keyboard.RIGHT, () => debugFlags.renderDrawCnt++],
]);
const batchSteps: Steps = new Map([
  [Keyboard.LEFT, () => debugFlags.renderBatchCnt--],
  [Keyboard.RIGHT, () => debugFlags.renderBatchCnt++],
]);

/** True when a view that is on has used the key. */
export function steerDebugView({ keyCode }: KeyboardEvent): boolean {
  const views = [
    [debugFlags.renderAtlas, atlasSteps],
    [debugFlags.renderDraw, drawSteps],
    [debugFlags.renderBatch, batchSteps],
  ] as const;
  const step = views.find(([isOn, steps]) => isOn && steps.has(keyCode))?.[1].get(keyCode);
  step?.();
  return step !== undefined;
}
