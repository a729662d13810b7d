/**
 * The enumerations of the GPU layer. Values that WebGL knows are WebGL's own, so that they need no translation on the way
 * to it.
 */
import type { Class } from '../kernel/class';
import { defineConstants } from '../kernel/constants';

/** Texture units, vertex attribute slots, and constant registers of a shader stage. */
export const MAX_SAMPLERS = 8;
export const MAX_ATTRIBUTES = 16;
export const MAX_PROGRAM_REGISTERS = 128;

type Member<T extends Class> = T[keyof T];

const name = <N extends string>(short: N) => `flash.__native.renderer3D.constants::${short}` as const;

/** Not WebGL's value for ZERO, which is 0: that marks a factor that is not given. */
export const WContext3DBlendFactor = defineConstants(name('WContext3DBlendFactor'), {
  ZERO: 0x10000,
  ONE: 1,
  SOURCE_COLOR: 0x300,
  ONE_MINUS_SOURCE_COLOR: 0x301,
  SOURCE_ALPHA: 0x302,
  ONE_MINUS_SOURCE_ALPHA: 0x303,
  DESTINATION_ALPHA: 0x304,
  ONE_MINUS_DESTINATION_ALPHA: 0x305,
  DESTINATION_COLOR: 0x306,
  ONE_MINUS_DESTINATION_COLOR: 0x307,
});
export type WContext3DBlendFactor = Member<typeof WContext3DBlendFactor>;

export const WContext3DBlendEquation = defineConstants(name('WContext3DBlendEquation'), {
  ADD: 0x8006,
  MIN: 0x8007,
  MAX: 0x8008,
  SUBTRACT: 0x800a,
  REVERSE_SUBTRACT: 0x800b,
});
export type WContext3DBlendEquation = Member<typeof WContext3DBlendEquation>;

export const WContext3DCompareMode = defineConstants(name('WContext3DCompareMode'), {
  NEVER: 0x200,
  LESS: 0x201,
  EQUAL: 0x202,
  LESS_EQUAL: 0x203,
  GREATER: 0x204,
  NOT_EQUAL: 0x205,
  GREATER_EQUAL: 0x206,
  ALWAYS: 0x207,
});
export type WContext3DCompareMode = Member<typeof WContext3DCompareMode>;

export const WContext3DStencilAction = defineConstants(name('WContext3DStencilAction'), {
  ZERO: 0,
  INVERT: 0x150a,
  KEEP: 0x1e00,
  SET: 0x1e01,
  INCREMENT_SATURATE: 0x1e02,
  DECREMENT_SATURATE: 0x1e03,
  INCREMENT_WRAP: 0x8507,
  DECREMENT_WRAP: 0x8508,
});
export type WContext3DStencilAction = Member<typeof WContext3DStencilAction>;

export const WContext3DTriangleFace = defineConstants(name('WContext3DTriangleFace'), {
  NONE: 0,
  FRONT: 0x404,
  BACK: 0x405,
  FRONT_AND_BACK: 0x408,
});
export type WContext3DTriangleFace = Member<typeof WContext3DTriangleFace>;

/** Bits; their union is what `clear` clears. */
export const WContext3DClearMask = defineConstants(name('WContext3DClearMask'), {
  DEPTH: 0x100,
  STENCIL: 0x400,
  COLOR: 0x4000,
});

export const WContext3DBufferUsage = defineConstants(name('WContext3DBufferUsage'), {
  STATIC_DRAW: 0x88e4,
  DYNAMIC_DRAW: 0x88e8,
});
export type WContext3DBufferUsage = Member<typeof WContext3DBufferUsage>;

export const WContext3DVertexBufferFormat = defineConstants(name('WContext3DVertexBufferFormat'), {
  FLOAT_1: 1,
  FLOAT_2: 2,
  FLOAT_3: 3,
  FLOAT_4: 4,
  BYTES_4: 5,
});
export type WContext3DVertexBufferFormat = Member<typeof WContext3DVertexBufferFormat>;

export const WContext3DProgramType = defineConstants(name('WContext3DProgramType'), { VERTEX: 1, FRAGMENT: 2 });
export type WContext3DProgramType = Member<typeof WContext3DProgramType>;

// The three values of a sampler state fit into four bits each: together they are its key.

export const WContext3DWrapMode = defineConstants(name('WContext3DWrapMode'), {
  CLAMP: 0,
  CLAMP_U_REPEAT_V: 1,
  REPEAT: 2,
  REPEAT_U_CLAMP_V: 3,
});
export type WContext3DWrapMode = Member<typeof WContext3DWrapMode>;

export const WContext3DTextureFilter = defineConstants(name('WContext3DTextureFilter'), {
  NEAREST: 0,
  LINEAR: 1,
  ANISOTROPIC2X: 2,
  ANISOTROPIC4X: 3,
  ANISOTROPIC8X: 4,
  ANISOTROPIC16X: 5,
});
export type WContext3DTextureFilter = Member<typeof WContext3DTextureFilter>;

export const WContext3DMipFilter = defineConstants(name('WContext3DMipFilter'), {
  MIPNONE: 0,
  MIPNEAREST: 1,
  MIPLINEAR: 2,
});
export type WContext3DMipFilter = Member<typeof WContext3DMipFilter>;

/** What callers may ask for; every texture stores 8-bit RGBA. */
export const WContext3DTextureFormat = defineConstants(name('WContext3DTextureFormat'), {
  BGRA: 0,
  RGBA_HALF_FLOAT: 1,
  COMPRESSED: 2,
  COMPRESSED_ALPHA: 3,
  BGR_PACKED: 4,
  BGRA_PACKED: 5,
});
export type WContext3DTextureFormat = Member<typeof WContext3DTextureFormat>;

export const WContext3DProfile = defineConstants(name('WContext3DProfile'), {
  BASELINE: 0,
  BASELINE_CONSTRAINED: 1,
  BASELINE_EXTENDED: 2,
  STANDARD: 3,
  STANDARD_CONSTRAINED: 4,
  STANDARD_EXTENDED: 5,
});
