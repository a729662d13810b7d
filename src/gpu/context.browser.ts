/*
 * Runs the GPU layer on real WebGL contexts and judges it by the pixels and events that come out.
 * A small painter turns rectangles in pixels into shader constants and draws one shared kind of
 * quad. One long scene goes through blending, stencil, culling, depth, scissor, mipmaps and cube
 * textures, and its picture must match between WebGL 2 and WebGL 1. The scene depends on its
 * order, because a state that one square sets stays on for the next until it is reset. Shorter
 * tests cover orientation, depth buffers, context loss and video.
 */
import { expect, test, vi } from 'vitest';
import { showError } from '../app/errorPage';
import { Event } from '../events/Event';
import { current } from '../kernel/current';
import { project } from '../kernel/project';
import { scheduler } from '../kernel/scheduler';
import { expectPicture, pixelsOf } from '../testing/picture';
import {
  WContext3DBlendEquation,
  WContext3DBlendFactor,
  WContext3DClearMask,
  WContext3DCompareMode,
  WContext3DMipFilter,
  WContext3DProgramType,
  WContext3DStencilAction,
  WContext3DTextureFilter,
  WContext3DTextureFormat,
  WContext3DTriangleFace,
  WContext3DVertexBufferFormat,
  WContext3DWrapMode,
} from './constants';
import { openContext, TestBitmap } from './testing/contexts';
import { WContext3D } from './WContext3D';
import type { WProgram3D } from './WProgram3D';
import type { WTextureBase } from './WTextureBase';

const { BGRA } = WContext3DTextureFormat;
const { VERTEX, FRAGMENT } = WContext3DProgramType;
const { ZERO, ONE, ONE_MINUS_SOURCE_ALPHA } = WContext3DBlendFactor;
const { ALWAYS, EQUAL, LESS } = WContext3DCompareMode;
const { CLAMP, REPEAT } = WContext3DWrapMode;
const { NEAREST, LINEAR } = WContext3DTextureFilter;
const { MIPNONE, MIPLINEAR } = WContext3DMipFilter;
const { NONE, FRONT, BACK, FRONT_AND_BACK } = WContext3DTriangleFace;

const red = [255, 0, 0, 255];
const green = [0, 255, 0, 255];
const blue = [0, 0, 255, 255];
const white = [255, 255, 255, 255];
const black = [0, 0, 0, 255];

/** Draws squares of the canvas's pixels; their colour is the texture's times a factor. */
class Painter {
  private readonly plain: WProgram3D;
  private readonly cube: WProgram3D;
  private readonly quad;

  constructor(
    readonly context: WContext3D,
    private readonly width: int,
    private readonly height: int,
  ) {
    this.plain = this.program('sampler2D', 'texture2D(fs0, v0)');
    // With `v0` between 0 and 1 the first two components stay within half a unit, so the constant
    // -.5 is the longest axis and the lookup stays on the negative Z face.
    this.cube = this.program('samplerCube', 'textureCube(fs0, vec3(v0.x - .5, .5 - v0.y, -.5))');
    const vertices = context.createVertexBuffer(4, 2);
    vertices.uploadFromTypedArray(new Float32Array([0, 0, 1, 0, 1, 1, 0, 1]));
    // Bound here and not in `draw`, so the painter made last supplies the vertices for the others
    // too. That works because the four corners are the same numbers in each painter.
    context.setVertexBufferAt(0, vertices, 0, WContext3DVertexBufferFormat.FLOAT_2);
    this.quad = context.createIndexBuffer(6);
    this.quad.uploadFromVector([0, 1, 2, 0, 2, 3], 0, 6);
  }

  private program(sampler: string, sample: string): WProgram3D {
    // WebGL 2 gets GLSL ES 3.00, where `attribute`, `varying`, `texture2D` and `gl_FragColor` are
    // gone; the macros map one shader text to both dialects. `#version` has to open the source, so
    // nothing may be put before it in the template.
    const isNew = this.context.version === 2;
    const program = this.context.createProgram();
    program.uploadFromGLSL(
      `${isNew ? '#version 300 es\n#define attribute in\n#define varying out' : ''}
      attribute vec2 va0;
      varying vec2 v0;
      uniform vec4 vc0, vcPositionScale;
      uniform float vc1;
      void main() { v0 = va0; gl_Position = vec4(vc0.xy + va0 * vc0.zw, vc1, 1.) * vcPositionScale; }`,
      `${isNew ? '#version 300 es\n#define varying in\n#define texture2D texture\n#define textureCube texture' : ''}
      precision mediump float;
      ${isNew ? 'out vec4 color;' : '#define color gl_FragColor'}
      varying vec2 v0;
      uniform ${sampler} fs0;
      uniform vec4 fc0;
      void main() { color = ${sample} * fc0; }`,
    );
    return program;
  }

  draw(
    texture: WTextureBase,
    x: int,
    y: int,
    width: int,
    height: int,
    factor: readonly number[] = [1, 1, 1, 1],
    z = 0,
  ): void {
    const { context } = this;
    const right = 2 / this.width;
    const up = 2 / this.height;
    context.setTextureAt(0, texture);
    // Cube textures are told apart by having a `__size` property, so a flat texture with such a
    // property would get the wrong sampler type.
    context.setProgram('__size' in texture ? this.cube : this.plain);
    // Clip space is 2 wide and 2 high with y upwards, hence the negative height. On a 64 by 16
    // surface, a square of 8 at (8, 0) gets the offset (-0.75, 1) and the scale (0.25, -1).
    context.setProgramConstantsFromVector(VERTEX, 0, [x * right - 1, 1 - y * up, width * right, -height * up]);
    // A register takes four numbers, though the shader reads just the first of them as `vc1`.
    context.setProgramConstantsFromVector(VERTEX, 1, [z, 0, 0, 0]);
    context.setProgramConstantsFromVector(FRAGMENT, 0, factor);
    context.drawTriangles(this.quad, 0, 2);
  }

  texture(size: int, paint: (x: int, y: int) => readonly number[]): WTextureBase {
    const texture = this.context.createTexture(size, size, BGRA, false);
    texture.uploadFromBitmapData(new TestBitmap(size, size, paint));
    return texture;
  }

  read(width: int, height: int): TestBitmap {
    const bitmap = new TestBitmap(width, height);
    // Reads from whatever is the render target at that moment, so call it before switching back
    // from a texture.
    this.context.drawToBitmapData(bitmap);
    return bitmap;
  }
}

/** Something of everything, in squares of 8 pixels. */
function paint(context: WContext3D): void {
  const painter = new Painter(context, 64, 16);
  // One white texel makes the factor passed to `draw` the colour of the whole square.
  const plain = painter.texture(1, () => white);
  // Red on top and green at the left: a picture without symmetry, so that a flip or a mirroring
  // shows.
  const flag = painter.texture(8, (x, y) => (y < 2 ? red : x < 2 ? green : white));
  const mask = WContext3DClearMask;
  context.clear(0.5, 0.5, 0.5);
  context.setDepthTest(false, ALWAYS);
  context.setSamplerStateAt(0, CLAMP, NEAREST, MIPNONE);

  painter.draw(flag, 0, 0, 8, 8);
  context.setBlendFactors(ONE, ONE_MINUS_SOURCE_ALPHA);
  // The factor halves colour and alpha alike, as premultiplied blending wants. Red over the grey
  // gives 0.5 + 0.5 * 0.5 = 0.75 in red and 0.25 in green and blue.
  painter.draw(flag, 8, 0, 8, 8, [0.5, 0.5, 0.5, 0.5]);
  // The maximum of red and grey is (1, 0.5, 0.5). Alpha is 0 times the source plus 1 times what is
  // there, so the source alpha of 0 leaves no hole.
  context.setBlendFactorsSeparate(ONE, ONE, WContext3DBlendEquation.MAX, ZERO, ONE, WContext3DBlendEquation.ADD);
  painter.draw(plain, 16, 0, 8, 8, [1, 0, 0, 0]);
  context.setBlendFactorsSeparate(null, null, null, null, null, null);

  // A hole in the shape of a smaller square.
  context.setStencilActions(FRONT_AND_BACK, ALWAYS, WContext3DStencilAction.SET);
  context.setStencilReferenceValue(1);
  // The small square must leave its mark in the stencil buffer without showing, so colour writes
  // are off for this one draw.
  context.setColorMask(false, false, false, false);
  painter.draw(plain, 26, 2, 4, 4);
  context.setColorMask(true, true, true, true);
  context.setStencilActions(FRONT_AND_BACK, EQUAL);
  // The inner 4 by 4 pixels now hold 1 and fail the comparison with 0: blue fills a frame 2 pixels
  // wide, and the grey stays visible inside.
  context.setStencilReferenceValue(0);
  painter.draw(plain, 24, 0, 8, 8, [0, 0, 1, 1]);
  context.setStencilActions();

  // The square's winding on the screen is that of WebGL's back faces, here and in textures.
  context.setCulling(BACK);
  painter.draw(plain, 32, 0, 8, 8, [1, 1, 0, 1]);
  context.setCulling(FRONT);
  // Same square, opposite culling: this one must vanish and leave the background, while the one
  // before it stays.
  painter.draw(plain, 40, 0, 8, 8, [1, 1, 0, 1]);
  const target = context.createTexture(8, 8, BGRA, true);
  // Depth is asked for here because the depth test further down draws into this same target.
  context.setRenderToTexture(target, true);
  context.clear(0, 0, 0);
  // The painter divides by the size of its surface, so an 8 by 8 target needs one of its own.
  const inside = new Painter(context, 8, 8);
  // Culling is still FRONT, so nothing may appear. Were the winding mirrored in textures, this
  // yellow would fill the target and the next square would be missing.
  inside.draw(plain, 0, 0, 8, 8, [1, 1, 0, 1]);
  context.setCulling(BACK);
  inside.draw(plain, 4, 0, 4, 4, [0, 1, 1, 1]);
  context.setCulling(NONE);

  // What is nearer covers, whatever comes first.
  context.setDepthTest(true, LESS);
  inside.draw(flag, 0, 4, 4, 4, undefined, 0);
  // Farther away than the flag and drawn after it, so magenta remains just where the flag is not:
  // the right half of these two rows.
  inside.draw(plain, 0, 4, 8, 2, [1, 0, 1, 1], 0.5);
  context.setRenderToBackBuffer();
  context.setDepthTest(false, ALWAYS);
  const outside = new Painter(context, 64, 16);
  outside.draw(target, 48, 0, 8, 8);

  context.setScissorRectangle({ x: 56, y: 0, width: 8, height: 3 });
  context.clear(0, 1, 0, 1, 1, 0, mask.COLOR);
  // Left on, the rectangle would cut away the squares that follow, as they lie in the lower row.
  context.setScissorRectangle(null);

  // A fine chequer from afar is grey.
  const chequer = painter.texture(32, (x, y) => ((x + y) & 1 ? white : black));
  // 32 texels on 8 pixels are 4 for each pixel, which is mip level 2. A texel there stands for 16
  // of the chequer, half of them white.
  context.setSamplerStateAt(0, REPEAT, LINEAR, MIPLINEAR);
  outside.draw(chequer, 0, 8, 8, 8);
  // Without mipmaps a pixel takes a single texel, so no grey can come about.
  context.setSamplerStateAt(0, CLAMP, NEAREST, MIPNONE);
  outside.draw(chequer, 8, 8, 8, 8);

  const cube = context.createCubeTexture(8, BGRA, true);
  context.setRenderToTexture(cube);
  context.clear(0, 0, 0);
  inside.draw(flag, 0, 0, 8, 8);
  context.setRenderToBackBuffer();
  outside.draw(cube, 16, 8, 8, 8);
}

test('a drawing is the same on WebGL 2 and WebGL 1', async () => {
  const pictures = [];
  for (const version of [2, 1] as const) {
    const { context, canvas } = openContext(version, 64, 16);
    paint(context);
    expect(context.__gl.getError()).toBe(0);
    const pixels = pixelsOf(canvas);
    pictures.push(pixels.data);
    await expectPicture(pixels, 'src/gpu/pictures/everything', { channel: 2 });
  }
  // Besides matching the stored picture, the two versions must agree with each other byte for
  // byte.
  expect(pictures[0]).toEqual(pictures[1]);
});

for (const version of [2, 1] as const) {
  test(`WebGL ${version} keeps textures the right way up`, () => {
    const { context } = openContext(version, 32, 16);
    const painter = new Painter(context, 4, 4);
    const picture = (x: int, y: int): number[] => (y === 0 ? red : x === 0 ? green : white);
    const source = painter.texture(4, picture);
    const target = context.createTexture(4, 4, BGRA, true);
    // The picture passes through an upload, a draw into a texture and a read. A single vertical
    // flip on the way would bring the red row out last.
    context.setRenderToTexture(target);
    painter.draw(source, 0, 0, 4, 4);
    expect(painter.read(4, 4).pixels).toEqual(new TestBitmap(4, 4, picture).pixels);
  });

  // The smaller depth buffer used to stay attached: nothing, or only a corner, was drawn.
  test(`WebGL ${version} draws into a texture after a smaller one that had depth`, () => {
    const { context } = openContext(version, 8, 8);
    const painter = new Painter(context, 64, 64);
    const plain = painter.texture(1, () => white);
    // The order matters: the small target with depth comes first, then the large one without.
    context.setRenderToTexture(context.createTexture(8, 8, BGRA, true), true);
    context.setRenderToTexture(context.createTexture(64, 64, BGRA, true), false);
    context.clear(0, 0, 1);
    painter.draw(plain, 32, 0, 32, 64, [1, 0, 0, 1]);
    const drawn = painter.read(64, 64);
    // Both points lie beyond the first 8 columns, so drawing confined to the small target's size
    // would miss them.
    expect([drawn.at(20, 60), drawn.at(60, 60)]).toEqual([blue, red]);
  });
}

test('3D content that loses its context stops the game, and the player is told', async () => {
  const page = document.createElement('div');
  vi.spyOn(project, 'onerror').mockImplementation(error => showError(error, page));
  const told = vi.spyOn(window, 'dispatchEvent').mockReturnValue(true);
  const stop = vi.fn();
  current.stage = { __stop: stop } as never;
  const canvas = document.createElement('canvas');
  const context = WContext3D.createContext(canvas, {}, { __updateTransform() {} });
  // Added after `createContext`, so a listener that the context put on the canvas for this event
  // has run by the time the promise resolves.
  const lost = new Promise(resolve => canvas.addEventListener('webglcontextlost', resolve));
  context.__gl.getExtension('WEBGL_lose_context')!.loseContext();
  await lost;
  // Taken away before the expectations, so that a failing one does not leave the stub to later
  // tests.
  current.stage = null;
  expect(stop).toHaveBeenCalledOnce();
  expect(page.textContent).toContain('WebGL is not available. Please restart your browser.');
  expect(told).toHaveBeenCalledOnce();
  vi.mocked(console.error).mockClear();
});

test.each([2, 1] as const)('WebGL %i shows the frame of a video', async version => {
  const screen = Object.assign(document.createElement('canvas'), { width: 32, height: 16 });
  const pen = screen.getContext('2d')!;
  pen.fillStyle = '#f00';
  pen.fillRect(0, 0, 32, 16);
  // Muted, because browsers may refuse to play a video with sound without a user's gesture.
  const video = Object.assign(document.createElement('video'), { muted: true, srcObject: screen.captureStream() });
  const { context } = openContext(version, 8, 8);
  const painter = new Painter(context, 8, 8);
  const texture = context.createVideoTexture();
  // Listens before the stream is attached, so the event cannot be missed.
  const ready = new Promise(resolve => texture.addEventListener(Event.TEXTURE_READY, resolve));
  scheduler.__start();
  texture.attachNetStream({ __video: video });
  await video.play();
  await ready;
  expect([texture.videoWidth, texture.videoHeight]).toEqual([32, 16]);
  context.setSamplerStateAt(0, CLAMP, LINEAR, MIPNONE);
  painter.draw(texture, 0, 0, 8, 8);
  const [r = 0, g = 0] = painter.read(8, 8).at(4, 4);
  // Bounds instead of exact values, since colours may shift a little on their way through a video.
  expect([r > 200, g < 50]).toEqual([true, true]);
});
