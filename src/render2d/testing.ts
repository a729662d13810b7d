/** Helpers for tests that draw: drawing contexts of both WebGL versions, and small bitmaps with known pixels. */
import { onTestFinished } from 'vitest';
import { hideWebGL2 } from '../gpu/testing/contexts';
import { current } from '../kernel/current';
import { BitmapData } from './bitmap/BitmapData';
import { writePixel } from './bitmap/pixels';
import { SystemBitmapData } from './bitmap/SystemBitmapData';
import { frame } from './frame';
import { WebGLContext2D } from './WebGLContext2D';

export interface TestContext {
  ctx: WebGLContext2D;
  canvas: HTMLCanvasElement;
  /** A frame on a background, as the stage draws it. */
  draw: (scene: () => void, options?: { needBackBuffer?: boolean; background?: uint }) => void;
  /** For tests that open several. A page keeps 16 contexts. */
  close: () => void;
}

/**
 * Becomes the current context, so that bitmaps made from here on belong to it. It closes with the test, unless it `isKept` for those
 * that follow.
 */
export function openDrawing(
  version: 1 | 2,
  width: int,
  height: int,
  { batchLevel = 0, isKept = false } = {},
): TestContext {
  const canvas = document.createElement('canvas');
  if (version === 1) hideWebGL2(canvas);
  let isClosing = false;
  canvas.addEventListener('webglcontextlost', event => isClosing && event.stopImmediatePropagation());
  const ctx = (current.context = new WebGLContext2D(canvas));
  ctx.__render2D.batchLevel(batchLevel);
  ctx.configureBackBuffer(width, height);
  ctx.frameNumber(frame.number + 1);
  const close = (): void => {
    if (isClosing) return;
    isClosing = true;
    current.stage = current.context = null;
    SystemBitmapData.sBufferCollection.clear();
    ctx.context.__gl.getExtension('WEBGL_lose_context')!.loseContext();
  };
  if (!isKept) onTestFinished(close);
  return {
    ctx,
    canvas,
    draw(scene, { needBackBuffer = false, background = 0xffffffff } = {}) {
      ctx.batchStart();
      ctx.frameNumber(frame.number + 1);
      ctx.enter(needBackBuffer);
      ctx.save().fill(background);
      scene();
      ctx.restore();
      ctx.batchStop();
      ctx.present();
    },
    close,
  };
}

/**
 * While `isWatched` is false, the context draws only what it keeps for later frames, and nothing on the screen. Where no graphics card draws,
 * pictures that nobody looks at would take most of a test's time.
 */
export function watchScreen(gl: WebGLRenderingContext): { isWatched: boolean } {
  const screen = { isWatched: true };
  const drawElements = gl.drawElements.bind(gl);
  gl.drawElements = (...values) => {
    if (screen.isWatched || gl.getParameter(gl.FRAMEBUFFER_BINDING)) drawElements(...values);
  };
  return screen;
}

/** A bitmap whose pixels are painted one by one, in ARGB. */
export function paint(width: int, height: int, colorAt: (x: int, y: int) => uint, transparent = true): BitmapData {
  const bitmap = new BitmapData(width, height, transparent, 0);
  const pixels = bitmap.__beginModifyPixels()!;
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) writePixel(pixels, 4 * (y * width + x), colorAt(x, y));
  bitmap.__endModifyPixels();
  return bitmap;
}
