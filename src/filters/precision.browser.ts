/*
 * Draws the same scene twice in a browser and demands identical pixels: first with WebGL as it is,
 * then with the context prototype patched so that fragment shaders can't use high precision. The
 * scene goes through several drawing paths, so a shader that fails to compile shows up as a
 * difference. The plain drawing has to come first, because the patch sits on the shared prototype
 * and affects the contexts that are used after it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ColorTransform } from '../core/geom/ColorTransform';
import { Matrix } from '../core/geom/Matrix';
import { current } from '../kernel/current';
import { BlendMode } from '../render2d/blendModes';
import { openDrawing, paint } from '../render2d/testing';
import { BlurFilter } from './BlurFilter';

afterEach(() => void (current.context = null));

/** The page's fragment shaders are as poor as on cheap phones: one that insists on high precision doesn't compile. */
function takePrecision(): void {
  const gl = WebGLRenderingContext.prototype;
  // oxlint-disable-next-line typescript/unbound-method -- it is called on the context that was asked
  const { shaderSource } = gl;
  // Zero ranges and zero precision are how WebGL reports a format that isn't supported, so code
  // that asks before it writes `highp` is told no.
  vi.spyOn(gl, 'getShaderPrecisionFormat').mockReturnValue({ rangeMin: 0, rangeMax: 0, precision: 0 });
  vi.spyOn(gl, 'shaderSource').mockImplementation(function (this: WebGLRenderingContext, shader, source) {
    const isFragment = this.getShaderParameter(shader, this.SHADER_TYPE) === this.FRAGMENT_SHADER;
    // Leaves the `#else` branch alone, as a preprocessor does where the macro isn't defined. A
    // block with another "#" inside a branch doesn't match and stays whole.
    const text = source.replace(/#ifdef GL_FRAGMENT_PRECISION_HIGH\n[^#]*#else\n([^#]*)#endif/g, '$1');
    // A `highp` that is still there in a fragment shader, even in a comment, turns the source into
    // an `#error`. Vertex shaders may keep theirs.
    shaderSource.call(this, shader, isFragment && text.includes('highp') ? '#error No high precision' : text);
  });
}

/** An image in the atlas, a tinted, a repeated, a blended and a blurred one. */
function draw(): number[] {
  const { ctx, close } = openDrawing(1, 64, 64, { batchLevel: 1 });
  // Red and green reach 20 * 11 = 220 and stay within their bytes. The shift by zero makes the
  // signed result of `|` an unsigned colour.
  const image = paint(12, 12, (x, y) => (0xff000000 | ((20 * x) << 16) | ((20 * y) << 8) | 0x40) >>> 0);
  // Blue grows from 128 to 128 + 126 = 254 at x = 63, so nothing is carried into green.
  const target = paint(64, 64, x => (0xff808080 + 2 * x) >>> 0);
  ctx.batchStart();
  ctx.saveAndReset().setRenderToBitmapData(target);
  ctx.setTransform(1, 0, 0, 1, 2, 2).drawImage(image, false, false);
  ctx
    .setTransform(1, 0.2, 0, 1, 18, 2)
    .colorTransform(new ColorTransform(0.5, 1, 1, 0.5, 40))
    .drawImage(image, false, true);
  ctx.restore();
  ctx.batchStop();
  ctx.saveAndReset().setRenderToBitmapData(target);
  ctx.drawRepeat(image, false, false, new Matrix(6, 0, 0, 6, 34, 2), new Matrix(20, 0, 0, 12, 34, 2));
  ctx.setTransform(1, 0, 0, 1, 2, 20).blendMode(BlendMode.OVERLAY).drawImage(image, false, false);
  ctx.restore();
  const blurred = paint(24, 24, (x, y) => (x > 8 && y > 8 ? 0xffff0000 : 0));
  blurred.applyFilter(blurred, blurred.rect, { x: 0, y: 0 } as never, new BlurFilter(6, 6, 2));
  target.__drawWithQuality(blurred, new Matrix(1, 0, 0, 1, 30, 30));
  // Copied into a plain array before the drawing is closed, so that two runs can be compared by
  // value.
  const pixels = [...target.__getPixels()];
  close();
  return pixels;
}

test('everything is drawn where fragment shaders have no high precision', () => {
  const expected = draw();
  takePrecision();
  expect(draw()).toEqual(expected);
});
