/**
 * WebGL hears of changes only. Here random work is done twice, with that filter and without, on a WebGL of which only the state
 * exists: each draw must find the same state.
 */
import { afterEach, expect, test } from 'vitest';
import * as enumerations from './constants';
import {
  WContext3DBlendFactor,
  WContext3DCompareMode,
  WContext3DProgramType,
  WContext3DTextureFormat,
  WContext3DTriangleFace,
  WContext3DVertexBufferFormat,
} from './constants';
import { recordContext } from './testing/recording';
import type { WContext3D } from './WContext3D';
import { WContext3DStateCache } from './WContext3DStateCache';
import { WGL10SamplerState, WGL20SamplerState } from './WSamplerState';

// The flag is static: a test that fails halfway would otherwise leave it on for the next one.
afterEach(() => void (WContext3DStateCache.disableCache = false));

/** Keeps what the calls set, as WebGL does, and writes it down at each draw and clear. */
class StateDevice {
  /**
   * One JSON text for each draw or clear, in order, so that two runs can be compared entry by
   * entry.
   */
  readonly draws: string[] = [];
  /**
   * The number counts objects of all kinds: the fifth object, if a texture, is `Texture4`.
   */
  private readonly names = new Map<unknown, string>();
  /**
   * State without a field of its own, by the name of its call or capability. Uniforms lie one
   * level deeper, under `program` and the program's name.
   */
  private readonly set: Record<string, unknown> = {};
  /**
   * The calls that filled an object. `bufferData` starts the list anew, while texture and sampler
   * calls add to it, so equal contents mean the same calls in the same order.
   */
  private readonly contents = new Map<unknown, unknown[]>();
  private readonly units: Record<string, unknown>[];
  private readonly attributes: Record<string, unknown>[] = Array.from({ length: 16 }, () => ({}));
  private readonly bound: Record<GLenum, unknown> = {};
  private unit = 0;

  constructor(private readonly gl: WebGL2RenderingContext) {
    // Both targets begin as null, as in WebGL. Without them, a unit never touched would differ
    // from one where null was bound.
    this.units = Array.from({ length: 8 }, () => ({ [gl.TEXTURE_2D]: null, [gl.TEXTURE_CUBE_MAP]: null }));
  }

  /** Objects differ between two runs; their order doesn't. */
  name(object: unknown, kind: string): void {
    this.names.set(object, `${kind}${this.names.size}`);
  }

  /**
   * Speaks of the active unit, for uploads as well as for the context's own questions about its
   * bindings.
   */
  binding(cube: boolean): unknown {
    return this.units[this.unit]![cube ? this.gl.TEXTURE_CUBE_MAP : this.gl.TEXTURE_2D];
  }

  /**
   * Sorts a call by its name. A call that no branch knows is kept under that name with its last
   * values, so it still takes part in the comparison.
   */
  call(name: string, values: any[]): void {
    const { gl, set, units, attributes, bound } = this;
    const [first, second] = values;
    // Any target but `TEXTURE_2D`, the six faces included, means the cube texture of the active
    // unit.
    const texture = (target: GLenum): unknown => this.binding(target !== gl.TEXTURE_2D);
    const fill = (object: unknown): void => {
      const content = this.contents.get(object) ?? [];
      this.contents.set(object, [...content, [name, ...values.slice(1)]]);
    };
    if (name === 'enable' || name === 'disable') set[first] = name;
    else if (name === 'activeTexture') this.unit = first - gl.TEXTURE0;
    else if (name === 'bindTexture') units[this.unit]![first] = second;
    else if (name === 'bindSampler') units[first]!.sampler = second;
    else if (name === 'bindBuffer') bound[first] = second;
    else if (name === 'bufferData') this.contents.set(bound[first], [values]);
    else if (/^(tex|compressedTex|generate)/.test(name)) fill(texture(first));
    else if (name.startsWith('samplerParameter')) fill(first);
    else if (name.startsWith('uniform')) (set[`program ${this.names.get(set.useProgram)}`] as any)[first] = values;
    else if (name === 'vertexAttribPointer')
      Object.assign(attributes[first]!, { buffer: bound[gl.ARRAY_BUFFER], pointer: values });
    else if (name.endsWith('VertexAttribArray')) attributes[first]!.enabled = name === 'enableVertexAttribArray';
    else if (name === 'deleteTexture') {
      // WebGL unbinds a deleted texture from all units, not just the active one.
      for (const unit of units) for (const key in unit) if (unit[key] === first) unit[key] = null;
    } else if (name === 'deleteBuffer') {
      // A deleted buffer leaves the attributes that read from it, too; their pointers and enabled
      // flags stay as they were.
      for (const slot of attributes) if (slot.buffer === first) slot.buffer = null;
      for (const target in bound) if (bound[target] === first) bound[target] = null;
    } else if (name === 'drawElements' || name === 'clear') this.draws.push(this.show([name, ...values]));
    else {
      // The last blend call of either kind holds.
      set[name.replace('Separate', '').replace(/2D$/, '')] = name === 'useProgram' ? first : values;
      // Uniforms belong to their program: selecting it again must find the earlier values, so an
      // existing record is kept.
      if (name === 'useProgram') set[`program ${this.names.get(first)}`] ??= {};
    }
  }

  private show(call: unknown[]): string {
    const { set, units, attributes, bound, gl } = this;
    const indices = bound[gl.ELEMENT_ARRAY_BUFFER];
    // The replacer sees an object before its fields, so a named one becomes its name and contents,
    // or 0 if it has none. The active unit and the bound `ARRAY_BUFFER` are left out: they steer
    // later calls, not this draw.
    return JSON.stringify({ call, set, units, attributes, indices }, (_, value: unknown) => {
      const name = this.names.get(value);
      return name ? [name, this.contents.get(value) ?? 0] : value;
    });
  }
}

function openDevice(version: 1 | 2): { context: WContext3D; device: StateDevice } {
  let device: StateDevice | undefined;
  const { context } = recordContext(version, {
    extensions: { EXT_blend_minmax: {} },
    // The first call heard makes the device, as `gl` isn't known earlier; the return below relies
    // on the context's set-up to have made such calls. Questions for a texture binding are
    // answered from the device, so the context sees what was really bound.
    listen: (gl, name, values, made) => {
      device ??= new StateDevice(gl);
      if (made) device.name(made, name);
      else if (name === 'getParameter') return device.binding(values[0] === gl.TEXTURE_BINDING_CUBE_MAP);
      else device.call(name, values);
      return undefined;
    },
  });
  return { context, device: device! };
}

/** The same work for the same seed. */
function work(version: 1 | 2, seed: int, steps: int): string[][] {
  // Each choice moves the one seed on. Both runs must therefore ask equally often and in the same
  // order: a choice that depended on the filter would lead them to different work.
  const random = (limit: int): int => {
    seed = (Math.imul(seed, 0x41c64e6d) + 0x3039) >>> 0;
    return Math.floor((seed / 0x100000000) * limit);
  };
  const any = <T>(values: readonly T[]): T => values[random(values.length)]!;
  const member = <T extends object>(enumeration: T): T[keyof T] => any(Object.values(enumeration)) as T[keyof T];
  const actions = enumerations.WContext3DStencilAction;
  // 64 bytes are 4 × 4 pixels of four bytes, all alike.
  const pixels = (): Uint8Array => new Uint8Array(64).fill(random(256));

  // Two contexts take turns at random, so state that one has set must not pass for state of the
  // other.
  const devices = [openDevice(version), openDevice(version)].map(({ context, device }) => {
    const makers = {
      texture: () => context.createTexture(4, 4, WContext3DTextureFormat.BGRA, false),
      vertices: () => context.createVertexBuffer(3, 4),
      indices: () => context.createIndexBuffer(3),
    };
    const cube = context.createCubeTexture(4, WContext3DTextureFormat.BGRA, false);
    const rectangle = context.createRectangleTexture(4, 4, WContext3DTextureFormat.BGRA, false);
    const textures = [makers.texture(), makers.texture()];
    const vertices = [makers.vertices(), makers.vertices()];
    const indices = [makers.indices(), makers.indices()];
    const sources = ['uniform sampler2D fs0;', 'uniform sampler2D fs0; uniform sampler2D fs1; uniform vec4 fc0;'];
    // The last two share their sources, yet their uniforms must stay apart.
    const programs = [0, 1, 1].map(source => {
      const program = context.createProgram();
      program.uploadFromGLSL('uniform vec4 vcPositionScale; uniform vec4 vc0;', sources[source]!);
      return program;
    });
    // The third program brings a sampler state of its own for its first sampler, unlike the
    // second. The WebGL 1 numbers are `NEAREST` for both filters and `REPEAT` for both directions.
    programs[2]!.__samplerStates[0] =
      version === 2 ? new WGL20SamplerState(0, 0, 2) : new WGL10SamplerState(0x2600, 0x2600, 0x2901, 0x2901);
    // Operations come in any order, and a uniform or a draw may be the first of them: it needs a
    // program.
    context.setProgram(programs[0]!);

    // Arguments are chosen when an operation runs, not here. Entries that stand more than once
    // come up more often, `drawTriangles` three times as often as `clear`.
    const operations: (() => void)[] = [
      () => context.setProgram(any(programs)),
      () => context.setProgram(any(programs)),
      () => {
        // Compiles the same sources again, half of the time after a disposal, which must not make
        // the filter believe that the new program's state is set.
        const program = any(programs);
        if (random(2)) program.dispose();
        program.uploadFromGLSL(program.__vertexSource, program.__fragmentSource);
        context.setProgram(program);
      },
      () => context.setTextureAt(random(2), any([...textures, ...textures, rectangle, cube, null])),
      () => context.setTextureAt(random(2), any(textures)),
      () =>
        context.setSamplerStateAt(
          random(2),
          member(enumerations.WContext3DWrapMode),
          member(enumerations.WContext3DTextureFilter),
          member(enumerations.WContext3DMipFilter),
        ),
      () => any(textures).uploadFromTypedArray(pixels()),
      () => any([...textures, rectangle]).fragmentUploadFromTypedArray(pixels(), 0, 0, 2, 2),
      () => rectangle.uploadFromTypedArray(pixels()),
      () => cube.uploadFromTypedArray(pixels(), random(6)),
      () => {
        // The texture may be the render target or set at either unit, so all of these are released
        // before it is disposed. Its successor takes its place in the list, and no later step
        // picks a disposed one.
        const i = random(2);
        context.setRenderToBackBuffer();
        for (let unit = 0; unit < 2; unit++) context.setTextureAt(unit, null);
        textures[i]!.dispose();
        textures[i] = makers.texture();
      },
      () => {
        // Here nothing is released first: the buffer may still be set for an attribute when it
        // goes, and both runs must agree on what that leaves.
        const i = random(2);
        vertices[i]!.dispose();
        vertices[i] = makers.vertices();
      },
      () => {
        const i = random(2);
        indices[i]!.dispose();
        indices[i] = makers.indices();
      },
      () => any(vertices).uploadFromTypedArray(new Float32Array(12).fill(random(100))),
      () => any(indices).uploadFromVector([random(9), 1, 2], 0, 3),
      () => context.setVertexBufferAt(random(3), any([...vertices, null]), random(3), (random(5) + 1) as never),
      () => context.setVertexBufferAt(0, any(vertices), 0, WContext3DVertexBufferFormat.FLOAT_2),
      () => context.setProgramConstantsFromVector(WContext3DProgramType.VERTEX, 0, [random(9), 0, 0, 0]),
      () => context.setProgramConstantsFromVector(WContext3DProgramType.FRAGMENT, 0, [random(9), 0, 0, 0]),
      () =>
        context.setBlendFactors(any([null, ...Object.values(WContext3DBlendFactor)]), member(WContext3DBlendFactor)),
      () =>
        context.setBlendFactorsSeparate(
          member(WContext3DBlendFactor),
          WContext3DBlendFactor.ONE,
          member(enumerations.WContext3DBlendEquation),
          any([0, WContext3DBlendFactor.ONE]),
          WContext3DBlendFactor.ZERO,
          any([0, enumerations.WContext3DBlendEquation.MAX]),
        ),
      () => context.setDepthTest(!random(2), member(WContext3DCompareMode)),
      () => context.setCulling(member(WContext3DTriangleFace)),
      () => context.setScissorRectangle(any([null, { x: random(9), y: 1, width: 5, height: 5 }])),
      () => context.setViewport(0, random(3), 32, 32),
      () => context.setRenderToTexture(any([...textures, rectangle, cube]), !random(2)),
      () => context.setRenderToBackBuffer(),
      () => context.setColorMask(!random(2), true, true, !random(2)),
      () => context.setStencilActions(undefined, member(WContext3DCompareMode), undefined, member(actions)),
      () => context.setStencilReferenceValue(random(3), 255, any([0, 255])),
      () => context.configureBackBuffer(64, 32 + random(2), 0, !random(2)),
      () => context.clear(0, 0, 0, 0, 1, 0, random(2) ? 0xffffffff : enumerations.WContext3DClearMask.COLOR),
      () => context.drawTriangles(any(indices)),
      () => context.drawTriangles(any(indices)),
      () => context.drawTriangles(any(indices)),
    ];
    return { device, operations };
  });
  // Picks a context, then one of its operations, then runs it.
  for (let step = 0; step < steps; step++) any(any(devices).operations)();
  return devices.map(({ device }) => device.draws);
}

test.each([2, 1] as const)(
  'WebGL %i draws with the same state whether it hears everything or changes only',
  version => {
    for (let seed = 1; seed <= 40; seed++) {
      WContext3DStateCache.disableCache = true;
      const all = work(version, seed, 400);
      WContext3DStateCache.disableCache = false;
      const changes = work(version, seed, 400);
      for (const i of [0, 1]) {
        // A draw that went missing would shift all later pairs, so the numbers are compared first.
        expect(changes[i]!.length).toBe(all[i]!.length);
        // Equal texts settle most cases cheaply. Where they differ, the parsed states are
        // compared, since keys stand in the order of their first calls and that order may differ
        // between the runs.
        for (const [draw, state] of all[i]!.entries())
          if (changes[i]![draw] !== state)
            expect(JSON.parse(changes[i]![draw]!), `seed ${seed}`).toEqual(JSON.parse(state));
      }
    }
  },
);
