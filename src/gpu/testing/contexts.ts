/** Helpers for tests that draw: contexts of both versions on canvases of their own. */
import { onTestFinished } from 'vitest';
import type { ByteArray } from '../../core/utils/ByteArray';
import type { PixelSink, PixelSource } from '../bitmaps';
import { WContext3D, type ContextAttributes } from '../WContext3D';

/** Leaves the page without WebGL 2 on this canvas. */
export function hideWebGL2(canvas: HTMLCanvasElement): void {
  const getContext = canvas.getContext.bind(canvas) as (type: string, attributes?: unknown) => unknown;
  canvas.getContext = ((type: string, attributes?: unknown) =>
    type === 'webgl2' ? null : getContext(type, attributes)) as typeof canvas.getContext;
}

/** A context with a back buffer of the size, until the test ends: a page keeps 16 contexts. */
export function openContext(
  version: 1 | 2,
  width: int,
  height: int,
  attributes: ContextAttributes = { alpha: true, depth: true, stencil: true, premultipliedAlpha: true },
): { context: WContext3D; canvas: HTMLCanvasElement } {
  const canvas = document.createElement('canvas');
  if (version === 1) hideWebGL2(canvas);
  // Closing is no accident: nobody shall report it.
  let closing = false;
  canvas.addEventListener('webglcontextlost', event => closing && event.stopImmediatePropagation());
  const context = WContext3D.createContext(canvas, attributes);
  context.configureBackBuffer(width, height, 0, !!attributes.depth);
  context.setRenderToBackBuffer();
  onTestFinished(() => {
    closing = true;
    context.__gl.getExtension('WEBGL_lose_context')!.loseContext();
  });
  return { context, canvas };
}

/** A bitmap that is nothing but its pixels, for uploads and for reading back. */
export class TestBitmap implements PixelSource, PixelSink {
  pixels: Uint8Array;

  constructor(
    readonly _width: int,
    readonly _height: int,
    paint: (x: int, y: int) => readonly number[] = () => [0, 0, 0, 0],
  ) {
    this.pixels = new Uint8Array(4 * _width * _height);
    for (let y = 0; y < _height; y++)
      for (let x = 0; x < _width; x++) this.pixels.set(paint(x, y), 4 * (y * _width + x));
  }

  /** RGBA of a pixel, rows counted from the top. */
  at(x: int, y: int): number[] {
    const start = 4 * (y * this._width + x);
    return [...this.pixels.subarray(start, start + 4)];
  }

  __getPixels(): Uint8Array {
    return this.pixels;
  }

  __allocPixels(): Uint8Array {
    return this.pixels;
  }

  __fromPixels(pixels: Uint8Array, width: int, height: int, flip: boolean): void {
    const rows = Array.from({ length: height }, (_, row) => pixels.slice(4 * row * width, 4 * (row + 1) * width));
    if (flip) rows.reverse();
    rows.forEach((row, y) => this.pixels.set(row, 4 * y * width));
  }

  __updatePixelsPostProcessing(pixels: Uint8Array, width: int, height: int, flip: boolean): void {
    this.__fromPixels(pixels, width, height, flip);
  }
}

/** Fills a byte array. */
export function fill<B extends ByteArray>(bytes: B, values: Iterable<number>): B {
  for (const value of values) bytes.writeByte(value);
  bytes.position = 0;
  return bytes;
}
