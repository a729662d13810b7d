/*
 * Draws half a canvas with each version of WebGL, then checks the pixels by their numbers and
 * against a stored picture.
 */
import { expect, test } from 'vitest';
import { expectPicture, pixelsOf } from './picture';

for (const version of ['webgl2', 'webgl'] as const) {
  test(`${version} draws, and its pixels can be read and compared`, async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 16, height: 8 });
    const gl = canvas.getContext(version) as WebGLRenderingContext;
    gl.enable(gl.SCISSOR_TEST);
    gl.clearColor(0.2, 0.4, 0.6, 1);
    // WebGL counts rows from the bottom, so this is the lower half: the last pixels, not the
    // first.
    gl.scissor(0, 0, 16, 4);
    gl.clear(gl.COLOR_BUFFER_BIT);
    const pixels = pixelsOf(canvas);
    expect([...pixels.data.slice(0, 4), ...pixels.data.slice(-4)]).toEqual([0, 0, 0, 0, 51, 102, 153, 255]);
    await expectPicture(pixels, 'src/testing/pictures/half');
    gl.getExtension('WEBGL_lose_context')!.loseContext();
  });
}
