/*
 * Checks the GPU layer without a GPU: a recording stands in for WebGL, and the tests compare the
 * calls that reach it with the expected ones, in order. Most follow one pattern, in which a
 * context is made, driven through its public methods and its record taken, which also empties it
 * for the next step. The main group runs for both WebGL versions. The last group fakes the canvas
 * instead, to see which kind of context is asked for and what happens when there is none or it is
 * lost.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { ByteArray } from '../core/utils/ByteArray';
import { project } from '../kernel/project';
import { pretendDevice } from '../kernel/testing/pretendDevice';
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
import { recordContext, Recording } from './testing/recording';
import { WContext3D } from './WContext3D';
import { WContext3DStateCache } from './WContext3DStateCache';

const { ZERO, ONE, ONE_MINUS_SOURCE_ALPHA } = WContext3DBlendFactor;
const { ADD, MAX } = WContext3DBlendEquation;
const { EQUAL } = WContext3DCompareMode;
const { KEEP, INCREMENT_SATURATE, INVERT } = WContext3DStencilAction;
const { VERTEX, FRAGMENT } = WContext3DProgramType;
const { BGRA } = WContext3DTextureFormat;
/**
 * This recording serves just for WebGL's constants by name; the tests make their own for the
 * calls.
 */
const { gl } = new Recording();
/**
 * WebGL 1 knows the equations MIN and MAX only through this extension, and the table below uses
 * MAX in both versions.
 */
const minMax = { extensions: { EXT_blend_minmax: {} } };

/**
 * Each row holds the full list of calls, so an extra one fails as well. For the scissor, 20 + 15 =
 * 35 is the lower edge from the top; on a target 48 high that is 13 from the bottom, and 10.5 is
 * cut to 10. In the stencil row the first action moves to the end, because WebGL takes stencil
 * failure, depth failure and pass in that order.
 */
const cases: [what: string, run: (context: WContext3D) => void, calls: unknown[][]][] = [
  [
    'one pair of blend factors serves colour and alpha',
    context => context.setBlendFactors(ONE, ONE_MINUS_SOURCE_ALPHA),
    [
      ['blendEquation', 0x8006],
      ['enable', gl.BLEND],
      ['blendFunc', 1, 0x303],
    ],
  ],
  [
    'alpha has factors of its own, zero included',
    context => context.setBlendFactorsSeparate(ONE, ONE, ADD, ZERO, ONE, MAX),
    [
      ['blendEquationSeparate', 0x8006, 0x8008],
      ['enable', gl.BLEND],
      ['blendFuncSeparate', 1, 1, 0, 1],
    ],
  ],
  [
    'no factors, no blending',
    context => context.setBlendFactorsSeparate(null, null, null, null, null, null),
    [['disable', gl.BLEND]],
  ],
  [
    'back faces are the front faces of WebGL',
    context => context.setCulling(WContext3DTriangleFace.BACK),
    [
      ['enable', gl.CULL_FACE],
      ['cullFace', gl.FRONT],
    ],
  ],
  [
    'stencil actions come in the order of WebGL',
    context =>
      context.setStencilActions(WContext3DTriangleFace.FRONT_AND_BACK, EQUAL, INCREMENT_SATURATE, KEEP, INVERT),
    [
      ['stencilOp', 0x1e00, 0x150a, 0x1e02],
      ['stencilFunc', 0x202, 0, 255],
    ],
  ],
  [
    'a scissor rectangle counts from the top, WebGL from the bottom',
    context => context.setScissorRectangle({ x: 10.5, y: 20, width: 30, height: 15 }),
    [
      ['enable', gl.SCISSOR_TEST],
      ['scissor', 10, 13, 30, 15],
    ],
  ],
  [
    'clearing the depth allows writing it',
    context => context.clear(0, 0, 0, 0, 0.5, 0, WContext3DClearMask.DEPTH),
    [
      ['depthMask', true],
      ['clearDepth', 0.5],
      ['clear', gl.DEPTH_BUFFER_BIT],
    ],
  ],
  ['clearing nothing', context => context.clear(0, 0, 0, 0, 1, 0, 0), [['clear', 0]]],
];

describe.each([2, 1] as const)('WebGL %i', version => {
  test.each(cases)('%s', (_, run, calls) => {
    const { context, recording } = recordContext(version, minMax);
    run(context);
    // The context is fresh, so even a value that WebGL starts with is sent, such as blending being
    // off.
    expect(recording.take()).toEqual(calls);
  });

  test('values outside the enumerations are refused', () => {
    const { context, recording } = recordContext(version);
    // A number that none of the enumerations contains; the cast gets it past the type checker.
    const bad = 12345 as never;
    // Twice: what was refused must not count as set.
    for (let time = 0; time < 2; time++) {
      // If the value were remembered before it is checked, the second call would look like a
      // repeat and pass in silence.
      expect(() => context.setBlendFactors(bad, ONE)).toThrow();
      expect(() => context.setCulling(bad)).toThrow();
    }
    expect(() => context.setDepthTest(true, bad)).toThrow();
    expect(() => context.setProgram(null as never)).toThrow();
    expect(() => context.setRenderToTexture(context.createVideoTexture())).toThrow('Invalid texture');
    expect(() => context.setVertexBufferAt(0, context.createVertexBuffer(1, 1), 0, bad)).toThrow();
    // Units run from 0 to 7, so these are the nearest ones outside on either side.
    for (const unit of [-1, 8]) expect(() => context.setSamplerStateAt(unit, 0, 0, 0)).toThrow('sampler out of range');
    // The refusal must come before WebGL is touched, not after half of the work.
    expect(recording.take('cullFace', 'bindFramebuffer', 'vertexAttribPointer')).toEqual([]);
    // Stencil values are the exception: they do not throw. An unknown comparison becomes EQUAL and
    // an unknown action becomes KEEP.
    context.setStencilActions(undefined, bad, bad);
    expect(recording.take()).toEqual([
      ['stencilOp', 0x1e00, 0x1e00, 0x1e00],
      ['stencilFunc', 0x202, 0, 255],
    ]);
  });

  test('a uniform gets what was written to its registers, once', () => {
    const { context, recording } = recordContext(version);
    const program = context.createProgram();
    // A name's number is its first register of four floats. `vc0` is a matrix and covers 0 to 3.
    // `fc4` starts at float 16 and its nine floats lie packed, 16 to 24, so it overlaps `fc6`,
    // which starts at float 24.
    program.uploadFromGLSL(
      'uniform mat4 vc0; uniform vec4 vc4; uniform vec4 vcPositionScale;',
      'uniform float fc4[9]; uniform vec2 fc6;',
    );
    const indices = context.createIndexBuffer(6);
    const numbers = Array.from({ length: 32 }, (_, i) => i);
    // Written before there is a program: registers belong to the context, and the program picks
    // them up when it draws.
    context.setProgramConstantsFromVector(FRAGMENT, 0, numbers);
    context.setProgram(program);
    context.drawTriangles(indices);
    // Taking the record empties it, so each call yields just the uniforms sent since the one
    // before.
    const sent = (): unknown[] => recording.take().filter(([name]) => name.startsWith('uniform'));
    // Vertex registers that nobody wrote go out as zeros, while the position scale comes from the
    // context itself.
    expect(sent()).toEqual([
      ['uniform4fv', 'vcPositionScale', new Float32Array([1, 1, 1, 1])],
      ['uniformMatrix4fv', 'vc0', false, new Float32Array(16)],
      ['uniform4fv', 'vc4', new Float32Array(4)],
      ['uniform1fv', 'fc4[0]', new Float32Array(numbers.slice(16, 25))],
      ['uniform2fv', 'fc6', new Float32Array([24, 25])],
    ]);

    // No register was written in between, so a second draw sends nothing.
    context.drawTriangles(indices);
    expect(sent()).toEqual([]);

    const bytes = new ByteArray();
    bytes.length = 64;
    new Float32Array(bytes.buffer).set([0, 1, 2, 3, 4, 5, 6, 7]);
    // The offset is in bytes: 16 skips four floats, so register 4 receives 4, 5, 6 and 7.
    context.setProgramConstantsFromByteArray(VERTEX, 4, 1, bytes, 16);
    // A count of 0 registers writes nothing, so the matrix must not be sent again.
    context.setProgramConstantsFromVector(VERTEX, 0, numbers, 0);
    context.drawTriangles(indices);
    expect(sent()).toEqual([['uniform4fv', 'vc4', new Float32Array([4, 5, 6, 7])]]);

    context.setProgramConstantsFromMatrix(VERTEX, 0, { rawData: numbers }, true);
    context.drawTriangles(indices);
    // The numbers are rearranged before the upload and WebGL's own transpose flag stays false,
    // since WebGL 1 accepts no other value.
    const columns = [0, 4, 8, 12, 1, 5, 9, 13, 2, 6, 10, 14, 3, 7, 11, 15];
    expect(sent()).toEqual([['uniformMatrix4fv', 'vc0', false, new Float32Array(columns)]]);
  });

  test('with stored constants a uniform gets the array of the write at its first register', () => {
    const { context, recording } = recordContext(version, {}, { optimizeUniforms: true });
    const program = context.createProgram();
    program.uploadFromGLSL('uniform mat4 vc0; uniform vec4 vc4;', '');
    context.setProgram(program);
    const matrix = Array.from({ length: 16 }, (_, i) => i);
    context.setProgramConstantsFromVector(VERTEX, 0, matrix);
    // Register 2 lies inside the matrix but is not its first, so this write must not show in what
    // is sent.
    context.setProgramConstantsFromVector(VERTEX, 2, [9, 9, 9, 9]);
    context.drawTriangles(context.createIndexBuffer(3));
    const [first, ...others] = recording.take('uniformMatrix4fv', 'uniform4fv');
    // Nothing was written for vc4.
    expect([first, others]).toEqual([['uniformMatrix4fv', 'vc0', false, new Float32Array(matrix)], []]);

    context.setProgramConstantsFromVector(
      VERTEX,
      0,
      matrix.map(value => -value),
    );
    context.drawTriangles(context.createIndexBuffer(3));
    const [again] = recording.take('uniformMatrix4fv');
    // Identity, not equality: the second write reuses the array of the first. The recording holds
    // that very array, which is why the numbers have to be compared before it is filled again.
    expect(again![3]).toBe(first![3]);
  });

  test('a batch begins at a byte of the index buffer', () => {
    const { context, recording } = recordContext(version);
    const program = context.createProgram();
    const indices = context.createIndexBuffer(6);
    // A program exists but is not set, so the draw is dropped without a single call to WebGL.
    context.drawTriangles(indices);
    expect(recording.take()).toEqual([]);
    program.uploadFromGLSL('', '');
    context.setProgram(program);
    // Byte 12 is index 6, as an index takes two bytes, and 10 triangles are 30 indices.
    context.drawTriangles(indices, 12, 10);
    // Without a start and a count the whole buffer is drawn: 6 indices from byte 0.
    context.drawTriangles(indices);
    expect(recording.take('drawElements')).toEqual([
      ['drawElements', gl.TRIANGLES, 30, gl.UNSIGNED_SHORT, 12],
      ['drawElements', gl.TRIANGLES, 6, gl.UNSIGNED_SHORT, 0],
    ]);
  });

  describe('a steady frame', () => {
    // The switch is static and would otherwise stay on for contexts of later tests.
    afterEach(() => void (WContext3DStateCache.disableCache = false));

    // Draws the same frame twice and returns the names of the calls that the second one made.
    function steadyFrame(): string[] {
      const { context, recording } = recordContext(version);
      const program = context.createProgram();
      program.uploadFromGLSL(
        'uniform mat4 vc0; uniform vec4 vcPositionScale;',
        'uniform sampler2D fs0; uniform sampler2D fs1;',
      );
      const vertices = context.createVertexBuffer(4, 4);
      const indices = context.createIndexBuffer(6);
      const textures = [context.createTexture(4, 4, BGRA, false), context.createTexture(4, 4, BGRA, false)];
      const frame = (): void => {
        context.setRenderToBackBuffer();
        context.setCulling(WContext3DTriangleFace.NONE);
        context.setDepthTest(false, WContext3DCompareMode.ALWAYS);
        for (let draw = 0; draw < 3; draw++) {
          // A new object with the same numbers each time, so the filter has to compare the values
          // and not the reference.
          context.setScissorRectangle({ x: 1, y: 2, width: 3, height: 4 });
          context.setColorMask(true, true, true, false);
          context.setStencilActions();
          context.setStencilReferenceValue(1);
          context.setProgram(program);
          context.setBlendFactors(ONE, ONE_MINUS_SOURCE_ALPHA);
          textures.forEach((texture, unit) => {
            const { LINEAR } = WContext3DTextureFilter;
            context.setSamplerStateAt(unit, WContext3DWrapMode.CLAMP, LINEAR, WContext3DMipFilter.MIPNONE);
            context.setTextureAt(unit, texture);
          });
          context.setVertexBufferAt(0, vertices, 0, WContext3DVertexBufferFormat.FLOAT_2);
          context.setVertexBufferAt(1, vertices, 2, WContext3DVertexBufferFormat.FLOAT_2);
          context.drawTriangles(indices);
        }
      };
      frame();
      // The first frame has to send its state; what it recorded is thrown away here.
      recording.take();
      frame();
      return recording.take().map(([name]) => name);
    }

    test('is nothing but draws', () => {
      // State is compared across draws and across frames, so even the first draw of the second
      // frame brings no other call.
      expect(steadyFrame()).toEqual(['drawElements', 'drawElements', 'drawElements']);
    });

    test('repeats its state when the filter is off', () => {
      WContext3DStateCache.disableCache = true;
      // One for each of the three draws, although the program stays the same.
      expect(steadyFrame().filter(name => name === 'useProgram')).toHaveLength(3);
    });
  });
});

test('WebGL 1 without the extension for maxima keeps its equation', () => {
  const { context, recording } = recordContext(1);
  // This context is made without the extension, so the equation is left alone while the factors
  // still go out.
  context.setBlendFactors(ONE, ONE, MAX);
  expect(recording.take()).toEqual([
    ['enable', gl.BLEND],
    ['blendFunc', 1, 1],
  ]);
});

test('one driver must be told twice to clear under a scissor test', () => {
  const { context, recording } = recordContext(2, {
    extensions: { WEBGL_debug_renderer_info: { UNMASKED_VENDOR_WEBGL: 1, UNMASKED_RENDERER_WEBGL: 2 } },
    parameters: { 2: 'Mesa HD Graphics 630' },
  });
  context.clear();
  expect(recording.take('clear')).toHaveLength(1);
  context.setScissorRectangle({ x: 0, y: 0, width: 1, height: 1 });
  context.clear();
  // The same call gave one clear without a scissor rectangle; with one it gives two.
  expect(recording.take('clear')).toHaveLength(2);
});

describe('making a context', () => {
  const page = (types: string[]): HTMLCanvasElement & { asked: string[]; lose: () => void } => {
    const asked: string[] = [];
    const listeners: (() => void)[] = [];
    return {
      asked,
      style: {},
      // Calls the listeners whatever event they were added for, so losing the context needs no
      // real event.
      lose: () => listeners.forEach(listener => listener()),
      addEventListener: (_: string, listener: () => void) => listeners.push(listener),
      getContext(type: string) {
        asked.push(type);
        if (!types.includes(type)) return null;
        return new Recording().gl;
      },
    } as never;
  };
  // The last column is the exact order of requests: asking stops at the first type that yields a
  // context. On iOS WebGL 2 is not even tried, though the canvas offers it, and a warning says so.
  for (const [what, platform, types, version, asked] of [
    ['WebGL 2 where there is one', 'AND', ['webgl2', 'webgl'], 2, ['webgl2']],
    ['WebGL 1 where there is no other', 'AND', ['experimental-webgl'], 1, ['webgl2', 'webgl', 'experimental-webgl']],
    ['WebGL 1 on iOS always', 'IOS', ['webgl2', 'webgl'], 1, ['webgl']],
  ] as const)
    test(what, () => {
      const warning = vi.spyOn(console, 'warn').mockReturnValue();
      vi.spyOn(console, 'log').mockReturnValue();
      const restore = pretendDevice({ platform });
      const canvas = page([...types]);
      const context = WContext3D.createContext(canvas);
      // The real device is back before the expectation, so a failure there does not leave the
      // pretended one in place.
      restore();
      expect([context.version, canvas.asked, warning.mock.calls.length]).toEqual([
        version,
        asked,
        platform === 'IOS' ? 1 : 0,
      ]);
    });

  test('Safari needs alpha, and black behind it', () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const restore = pretendDevice({ browser: 'Safari' });
    const canvas = page(['webgl']);
    const attributes = { alpha: false };
    WContext3D.createContext(canvas, attributes);
    restore();
    // The caller's own attributes object is changed: `alpha` was passed as false and is true
    // afterwards.
    expect([attributes.alpha, canvas.style.background]).toEqual([true, 'black']);
  });

  test('without WebGL there is an error that players understand', () =>
    expect(() => WContext3D.createContext(page([]))).toThrow(
      expect.objectContaining({ errorID: 3710, message: 'WebGL is not available. Please restart your browser.' }),
    ));

  test('3D content that loses its context is told to the player', () => {
    vi.spyOn(console, 'log').mockReturnValue();
    const shown = vi.spyOn(project, 'onerror').mockReturnValue();
    const canvas = page(['webgl2']);
    // The third argument marks the canvas as 3D content, whose loss goes to `project.onerror`.
    WContext3D.createContext(canvas, {}, { __updateTransform() {} });
    canvas.lose();
    expect(shown).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ errorID: 3710 }));
  });

  test('limits are what the device reports, within reason', () => {
    // The parameter carries WebGL's name so that the shorthand property gives the recording the
    // right key.
    const size = (MAX_TEXTURE_SIZE: int): int =>
      recordContext(2, { parameters: { MAX_TEXTURE_SIZE } }).context.maxTextureWidth;
    // 16384 is capped at 8192, 2048 is taken as it is, and a report of 0 falls back to 4096.
    expect([size(16384), size(2048), size(0)]).toEqual([8192, 2048, 4096]);
  });
});
