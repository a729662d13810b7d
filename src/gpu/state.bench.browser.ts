/*
 * Measures frames of 100 draws that set the same state again and again, once with each call passed
 * on and once with repeated state filtered out. `makeFrame` creates the context and its resources
 * once and returns a closure with the calls of one frame. Both variants run that same closure, so
 * they differ only in the cache flag that is set before it.
 */
import { test } from 'vitest';
import { compare } from '../testing/bench';
import {
  WContext3DBlendFactor,
  WContext3DMipFilter,
  WContext3DTextureFilter,
  WContext3DTextureFormat,
  WContext3DVertexBufferFormat,
  WContext3DWrapMode,
} from './constants';
import { openContext } from './testing/contexts';
import { WContext3DStateCache } from './WContext3DStateCache';

const DRAWS = 100;

/** A frame of small draws that all set the state they need, as the 2D renderer does. */
function makeFrame(version: 1 | 2): () => void {
  const { context } = openContext(version, 64, 64, { alpha: true, optimizeUniforms: true });
  const program = context.createProgram();
  program.uploadFromGLSL(
    'attribute vec2 va0; attribute vec2 va1; uniform vec4 vcPositionScale; varying vec2 v0; void main() { v0 = va1; gl_Position = vec4(va0, 0., 1.) * vcPositionScale; }',
    'precision mediump float; uniform sampler2D fs0; varying vec2 v0; void main() { gl_FragColor = texture2D(fs0, v0); }',
  );
  // Four floats a vertex: `va0` reads the pair at offset 0, `va1` the pair at offset 2. All twelve
  // stay zero, so the triangle has no area and hardly any time goes into pixels.
  const vertices = context.createVertexBuffer(3, 4);
  vertices.uploadFromTypedArray(new Float32Array(12));
  const indices = context.createIndexBuffer(3);
  indices.uploadFromVector([0, 1, 2], 0, 3);
  const texture = context.createTexture(4, 4, WContext3DTextureFormat.BGRA, false);
  texture.init();
  return () => {
    for (let i = 0; i < DRAWS; i++) {
      context.setScissorRectangle(null);
      context.setProgram(program);
      context.setBlendFactors(WContext3DBlendFactor.ONE, WContext3DBlendFactor.ONE_MINUS_SOURCE_ALPHA);
      context.setSamplerStateAt(
        0,
        WContext3DWrapMode.CLAMP,
        WContext3DTextureFilter.LINEAR,
        WContext3DMipFilter.MIPNONE,
      );
      context.setTextureAt(0, texture);
      context.setVertexBufferAt(0, vertices, 0, WContext3DVertexBufferFormat.FLOAT_2);
      context.setVertexBufferAt(1, vertices, 2, WContext3DVertexBufferFormat.FLOAT_2);
      context.drawTriangles(indices);
    }
    context.finish();
  };
}

test.each([2, 1] as const)('state that repeats itself (WebGL %i)', version => {
  const frame = makeFrame(version);
  // The flag is static and shared by all contexts. Setting it in each run keeps the variants right
  // in whatever order they are run.
  const filtered = (disableCache: boolean) => () => {
    WContext3DStateCache.disableCache = disableCache;
    frame();
  };
  compare(`${DRAWS} draws on WebGL ${version}`, { 'all calls': filtered(true), 'changes only': filtered(false) });
  WContext3DStateCache.disableCache = false;
});
