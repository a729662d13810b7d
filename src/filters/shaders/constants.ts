/*
 * Defines the words for the types of kernel parameters and for the precision of shaders, as
 * constants that content can look up.
 */
import { defineConstants } from '../../kernel/constants';
import { version } from '../../kernel/metaTags';

const options = { final: true, tags: [version('10')] };

/**
 * The values are spelled as in a kernel's text: `parameter float2 a` gives a parameter whose
 * `type` equals FLOAT2.
 */
export const ShaderParameterType = defineConstants(
  'flash.display::ShaderParameterType',
  {
    FLOAT: 'float',
    FLOAT2: 'float2',
    FLOAT3: 'float3',
    FLOAT4: 'float4',
    INT: 'int',
    INT2: 'int2',
    INT3: 'int3',
    INT4: 'int4',
    BOOL: 'bool',
    BOOL2: 'bool2',
    BOOL3: 'bool3',
    BOOL4: 'bool4',
    MATRIX2X2: 'matrix2x2',
    MATRIX3X3: 'matrix3x3',
    MATRIX4X4: 'matrix4x4',
  },
  options,
);

export const ShaderPrecision = defineConstants(
  'flash.display::ShaderPrecision',
  { FULL: 'full', FAST: 'fast' },
  options,
);
