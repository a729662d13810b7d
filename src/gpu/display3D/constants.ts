/** The values by which content names what the GPU context can do. `toNative` gives the context's own. */
import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { defineConstants } from '../../kernel/constants';
import {
  WContext3DBlendEquation,
  WContext3DBlendFactor,
  WContext3DBufferUsage,
  WContext3DClearMask,
  WContext3DCompareMode,
  WContext3DMipFilter,
  WContext3DProfile,
  WContext3DProgramType,
  WContext3DStencilAction,
  WContext3DTextureFilter,
  WContext3DTextureFormat,
  WContext3DTriangleFace,
  WContext3DVertexBufferFormat,
  WContext3DWrapMode,
} from '../constants';

/** Both sides have the same members; `native` is the context's enumeration. */
function define<const V extends Readonly<Record<string, string>>, N extends Record<keyof V, int>>(
  name: `flash.display3D::${string}`,
  native: N,
  values: V,
) {
  // Keyed by the text, not by the member name: 'lessEqual' finds the native LESS_EQUAL, while
  // 'LESS_EQUAL' finds nothing. A `Map` also has no inherited keys, so a text like 'toString' is
  // unknown too.
  const members = new Map<string, N[keyof V]>();
  for (const member in values) members.set(values[member]!, native[member]);
  // Adds `toNative` to the very object that `defineConstants` returns, so constants and
  // translation share one name. That object must still be extensible, as `Object.assign` throws on
  // a frozen one.
  return Object.assign(defineConstants(name, values), {
    toNative(value: string): N[keyof V] {
      const member = members.get(value);
      // Compares with undefined and does not test for truth, because a native value of 0 is a
      // valid result.
      if (member === undefined) throw new IllegalOperationError();
      return member;
    },
  });
}

export const Context3DBlendFactor = define('flash.display3D::Context3DBlendFactor', WContext3DBlendFactor, {
  ONE: 'one',
  ZERO: 'zero',
  SOURCE_ALPHA: 'sourceAlpha',
  SOURCE_COLOR: 'sourceColor',
  ONE_MINUS_SOURCE_ALPHA: 'oneMinusSourceAlpha',
  ONE_MINUS_SOURCE_COLOR: 'oneMinusSourceColor',
  DESTINATION_ALPHA: 'destinationAlpha',
  DESTINATION_COLOR: 'destinationColor',
  ONE_MINUS_DESTINATION_ALPHA: 'oneMinusDestinationAlpha',
  ONE_MINUS_DESTINATION_COLOR: 'oneMinusDestinationColor',
});

export const Context3DBlendEquation = define('flash.display3D::Context3DBlendEquation', WContext3DBlendEquation, {
  ADD: 'add',
  SUBTRACT: 'subtract',
  REVERSE_SUBTRACT: 'reverseSubtract',
  MIN: 'min',
  MAX: 'max',
});

export const Context3DCompareMode = define('flash.display3D::Context3DCompareMode', WContext3DCompareMode, {
  ALWAYS: 'always',
  NEVER: 'never',
  LESS: 'less',
  LESS_EQUAL: 'lessEqual',
  EQUAL: 'equal',
  GREATER_EQUAL: 'greaterEqual',
  GREATER: 'greater',
  NOT_EQUAL: 'notEqual',
});

export const Context3DStencilAction = define('flash.display3D::Context3DStencilAction', WContext3DStencilAction, {
  KEEP: 'keep',
  ZERO: 'zero',
  INCREMENT_SATURATE: 'incrementSaturate',
  DECREMENT_SATURATE: 'decrementSaturate',
  INVERT: 'invert',
  INCREMENT_WRAP: 'incrementWrap',
  DECREMENT_WRAP: 'decrementWrap',
  SET: 'set',
});

/**
 * Serves both `setCulling` and `setStencilActions`, so a change of the members affects the two.
 */
export const Context3DTriangleFace = define('flash.display3D::Context3DTriangleFace', WContext3DTriangleFace, {
  BACK: 'back',
  FRONT: 'front',
  FRONT_AND_BACK: 'frontAndBack',
  NONE: 'none',
});

/**
 * The anisotropic degrees are values of the same setting as 'nearest' and 'linear', so a sampler
 * has exactly one of the six.
 */
export const Context3DTextureFilter = define('flash.display3D::Context3DTextureFilter', WContext3DTextureFilter, {
  NEAREST: 'nearest',
  LINEAR: 'linear',
  ANISOTROPIC2X: 'anisotropic2x',
  ANISOTROPIC4X: 'anisotropic4x',
  ANISOTROPIC8X: 'anisotropic8x',
  ANISOTROPIC16X: 'anisotropic16x',
});

export const Context3DMipFilter = define('flash.display3D::Context3DMipFilter', WContext3DMipFilter, {
  MIPLINEAR: 'miplinear',
  MIPNEAREST: 'mipnearest',
  MIPNONE: 'mipnone',
});

/**
 * U runs along the width and V along the height: 'clamp_u_repeat_v' repeats the picture in height
 * only. These texts keep their underscores, unlike the camel case of the other enumerations.
 */
export const Context3DWrapMode = define('flash.display3D::Context3DWrapMode', WContext3DWrapMode, {
  CLAMP: 'clamp',
  CLAMP_U_REPEAT_V: 'clamp_u_repeat_v',
  REPEAT: 'repeat',
  REPEAT_U_CLAMP_V: 'repeat_u_clamp_v',
});

/**
 * The digits in the packed texts are the bits of the channels, 5 + 6 + 5 and 4 × 4, which makes 16
 * bits a pixel. The member names lack them, so the text cannot be derived from the name.
 */
export const Context3DTextureFormat = define('flash.display3D::Context3DTextureFormat', WContext3DTextureFormat, {
  BGRA: 'bgra',
  RGBA_HALF_FLOAT: 'rgbaHalfFloat',
  COMPRESSED: 'compressed',
  COMPRESSED_ALPHA: 'compressedAlpha',
  BGR_PACKED: 'bgrPacked565',
  BGRA_PACKED: 'bgraPacked4444',
});
/**
 * Has the name of the constant above, which TypeScript allows because types and values are
 * separate. To the compiler it is a plain string and accepts any text; the check happens in
 * `toNative`.
 */
export type Context3DTextureFormat = string;

export const Context3DProfile = define('flash.display3D::Context3DProfile', WContext3DProfile, {
  BASELINE: 'baseline',
  BASELINE_CONSTRAINED: 'baselineConstrained',
  BASELINE_EXTENDED: 'baselineExtended',
  STANDARD: 'standard',
  STANDARD_CONSTRAINED: 'standardConstrained',
  STANDARD_EXTENDED: 'standardExtended',
});

export const Context3DProgramType = define('flash.display3D::Context3DProgramType', WContext3DProgramType, {
  FRAGMENT: 'fragment',
  VERTEX: 'vertex',
});

export const Context3DBufferUsage = define('flash.display3D::Context3DBufferUsage', WContext3DBufferUsage, {
  DYNAMIC_DRAW: 'dynamicDraw',
  STATIC_DRAW: 'staticDraw',
});

/**
 * Each text gives type and count: 'float3' takes 12 bytes of a vertex, while 'bytes4' packs four
 * values into the 4 bytes of one 'float1'.
 */
export const Context3DVertexBufferFormat = define(
  'flash.display3D::Context3DVertexBufferFormat',
  WContext3DVertexBufferFormat,
  { BYTES_4: 'bytes4', FLOAT_1: 'float1', FLOAT_2: 'float2', FLOAT_3: 'float3', FLOAT_4: 'float4' },
);

/**
 * Each value is a bit of its own, so they can be combined with `|`; ALL is 1 + 2 + 4.
 */
const maskBits = { COLOR: 1, DEPTH: 2, STENCIL: 4 } as const;

/** Bits, unlike the others. */
export const Context3DClearMask = Object.assign(
  defineConstants('flash.display3D::Context3DClearMask', { ...maskBits, ALL: 7 }),
  {
    // Maps bit by bit, since the native bits need not have the same values. A mask of 5 has the
    // bits 1 and 4 and gives the native COLOR and STENCIL. Higher bits are ignored and 0 gives 0,
    // so unlike the other `toNative` this one does not throw on unknown input.
    toNative: (mask: uint): uint =>
      (mask & maskBits.COLOR ? WContext3DClearMask.COLOR : 0) |
      (mask & maskBits.DEPTH ? WContext3DClearMask.DEPTH : 0) |
      (mask & maskBits.STENCIL ? WContext3DClearMask.STENCIL : 0),
  },
);
