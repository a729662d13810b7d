/** A rendering context for tests without a browser: it writes down what it is asked for. */
import { Error } from '../../kernel/errors';
import { WGL10Context3D, WGL20Context3D, type ContextAttributes, type WContext3D } from '../WContext3D';

/** WebGL's numbers, as far as the GPU layer uses them by name. */
const constants: Readonly<Record<string, GLenum>> = {
  TRIANGLES: 4,
  DEPTH_BUFFER_BIT: 0x100,
  STENCIL_BUFFER_BIT: 0x400,
  FRONT: 0x404,
  BACK: 0x405,
  FRONT_AND_BACK: 0x408,
  CW: 0x900,
  CCW: 0x901,
  CULL_FACE: 0xb44,
  DEPTH_TEST: 0xb71,
  STENCIL_TEST: 0xb90,
  BLEND: 0xbe2,
  SCISSOR_TEST: 0xc11,
  MAX_TEXTURE_SIZE: 0xd33,
  MAX_VIEWPORT_DIMS: 0xd3a,
  TEXTURE_2D: 0xde1,
  UNSIGNED_BYTE: 0x1401,
  UNSIGNED_SHORT: 0x1403,
  FLOAT: 0x1406,
  RGBA: 0x1908,
  VENDOR: 0x1f00,
  RENDERER: 0x1f01,
  VERSION: 0x1f02,
  NEAREST: 0x2600,
  LINEAR: 0x2601,
  TEXTURE_MAG_FILTER: 0x2800,
  TEXTURE_MIN_FILTER: 0x2801,
  TEXTURE_WRAP_S: 0x2802,
  TEXTURE_WRAP_T: 0x2803,
  REPEAT: 0x2901,
  COLOR_BUFFER_BIT: 0x4000,
  RGBA8: 0x8058,
  TEXTURE_BINDING_2D: 0x8069,
  CLAMP_TO_EDGE: 0x812f,
  DEPTH_STENCIL_ATTACHMENT: 0x821a,
  TEXTURE0: 0x84c0,
  DEPTH_STENCIL: 0x84f9,
  TEXTURE_CUBE_MAP: 0x8513,
  TEXTURE_BINDING_CUBE_MAP: 0x8514,
  TEXTURE_CUBE_MAP_POSITIVE_X: 0x8515,
  TEXTURE_CUBE_MAP_NEGATIVE_Z: 0x851a,
  ARRAY_BUFFER: 0x8892,
  ELEMENT_ARRAY_BUFFER: 0x8893,
  FRAGMENT_SHADER: 0x8b30,
  VERTEX_SHADER: 0x8b31,
  COMPILE_STATUS: 0x8b81,
  LINK_STATUS: 0x8b82,
  ACTIVE_UNIFORMS: 0x8b86,
  SHADING_LANGUAGE_VERSION: 0x8b8c,
  FRAMEBUFFER_COMPLETE: 0x8cd5,
  COLOR_ATTACHMENT0: 0x8ce0,
  FRAMEBUFFER: 0x8d40,
  RENDERBUFFER: 0x8d41,
  UNPACK_PREMULTIPLY_ALPHA_WEBGL: 0x9241,
};
const uniformTypes: Readonly<Record<string, GLenum>> = {
  float: 0x1406,
  vec2: 0x8b50,
  vec3: 0x8b51,
  vec4: 0x8b52,
  mat2: 0x8b5a,
  mat3: 0x8b5b,
  mat4: 0x8b5c,
  sampler2D: 0x8b5e,
  samplerCube: 0x8b60,
};

/**
 * With a listener, these two parameters are answered by it instead of the table.
 */
const bindings = [constants.TEXTURE_BINDING_2D, constants.TEXTURE_BINDING_CUBE_MAP];

type Call = [name: string, ...values: any[]];

export interface Device {
  /** Extensions that it has; others are absent. */
  extensions?: Readonly<Record<string, object>>;
  /** Parameters that differ from a plain device's. */
  parameters?: Readonly<Record<string, unknown>>;
  /**
   * Hears every call in place of the record, and of every object that is made. Its answers are those to `getParameter`, where it
   * is asked for a texture binding.
   */
  listen?: (gl: WebGL2RenderingContext, name: string, values: any[], made?: object) => unknown;
}

/** Calls that only ask something or make an object are answered and not written down. */
export class Recording {
  /**
   * A proxy: constants and answers come from a table, and other names become functions that record
   * or report their call.
   */
  readonly gl: WebGL2RenderingContext;
  calls: Call[] = [];

  constructor({ extensions = {}, parameters = {}, listen }: Device = {}) {
    // Later entries win, so a device's parameters replace the defaults. They may be given by a
    // name from `constants` or by number.
    const values = new Map<unknown, unknown>([
      [constants.MAX_TEXTURE_SIZE, 4096],
      [constants.MAX_VIEWPORT_DIMS, [8192, 8192]],
      ...Object.entries(parameters).map(([name, value]) => [constants[name] ?? +name, value] as const),
    ]);
    const answers: Record<string, (...values: any[]) => unknown> = {
      getExtension: (name: string) => extensions[name] ?? null,
      getParameter: (parameter: GLenum) =>
        listen && bindings.includes(parameter)
          ? listen(this.gl, 'getParameter', [parameter])
          : (values.get(parameter) ?? null),
      getShaderParameter: () => true,
      // Linking succeeds at all times; any other question is taken for the number of uniforms.
      getProgramParameter: (program: Program, name: GLenum) =>
        name === constants.LINK_STATUS || program.uniforms.length,
      getActiveUniform: (program: Program, i: int) => program.uniforms[i],
      // The name serves as the location, so recorded uniform calls can be read and looked up by
      // name.
      getUniformLocation: (program: Program, name: string) => name,
      createShader: () => ({ source: '' }),
      shaderSource: (shader: { source: string }, source: string) => void (shader.source = source),
      compileShader: () => {},
      // Programs need a list of uniforms, so they don't come from the general `create` branch
      // below and have to tell the listener themselves.
      createProgram: () => {
        const program = { uniforms: [] };
        listen?.(this.gl, 'Program', [], program);
        return program;
      },
      // Uniforms are read from the source on attaching, so `shaderSource` must come before.
      attachShader: (program: Program, { source }: { source: string }) =>
        void program.uniforms.push(...uniforms(source)),
      linkProgram: () => {},
      checkFramebufferStatus: () => constants.FRAMEBUFFER_COMPLETE,
    };
    const target = { ...constants, ...answers };
    this.gl = new Proxy(target, {
      get: (_, name: string) => {
        if (name in target) return target[name as keyof typeof target];
        // Without this, a missing constant would come back as a function and pass unnoticed as a
        // number.
        if (name === name.toUpperCase()) throw new Error(`recording.ts knows no number for ${name}`);
        // The kind is the rest of the name: `createTexture` makes a `Texture`. Each call gives a
        // new object, so identity tells them apart.
        if (name.startsWith('create'))
          return () => {
            const object = { made: name.slice(6) };
            listen?.(this.gl, object.made, [], object);
            return object;
          };
        // With a listener nothing is recorded, and `take` finds an empty list. Either way the
        // caller gets undefined.
        return (...values: any[]) => {
          if (listen) listen(this.gl, name, values);
          else this.calls.push([name, ...values]);
        };
      },
    }) as unknown as WebGL2RenderingContext;
  }

  /** What was called since the last question, if only these names count then of them. */
  take(...names: string[]): Call[] {
    // The record is emptied in full: calls that the names leave out are gone as well.
    const { calls } = this;
    this.calls = [];
    return names.length ? calls.filter(([name]) => names.includes(name)) : calls;
  }
}

interface Program {
  uniforms: { name: string; type: GLenum; size: int }[];
}

/**
 * An array is reported as WebGL does it: `uniform vec4 vc[8];` becomes `vc[0]` with size 8. A
 * declaration must have just a type and one name, with single spaces; others are passed over.
 */
const uniforms = (source: string): Program['uniforms'] =>
  [...source.matchAll(/uniform (\w+) (\w+)(?:\[(\d+)\])?;/g)].map(([, type, name, size]) => ({
    name: size ? `${name}[0]` : name!,
    type: uniformTypes[type!]!,
    size: +(size ?? 1),
  }));

/** A context over a recording, with a back buffer of 64 × 48. */
export function recordContext(
  version: 1 | 2,
  device?: Device,
  attributes: ContextAttributes = {},
): { context: WContext3D; recording: Recording; canvas: HTMLCanvasElement } {
  // The context is constructed directly over the recording, so the canvas needs no `getContext`.
  // The calls of its set-up are taken out at the end, and a test's first `take` begins with the
  // test's own.
  const recording = new Recording(device);
  const canvas = { width: 0, height: 0, addEventListener() {} } as unknown as HTMLCanvasElement;
  const context = new (version === 2 ? WGL20Context3D : WGL10Context3D)(canvas, attributes, recording.gl);
  context.configureBackBuffer(64, 48, 0);
  context.setRenderToBackBuffer();
  recording.take();
  return { context, recording, canvas };
}
