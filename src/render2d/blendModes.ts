import { defineConstants } from '../kernel/constants';

const codes = {
  NORMAL_0: 0,
  NORMAL_1: 1,
  LAYER: 2,
  MULTIPLY: 3,
  SCREEN: 4,
  LIGHTEN: 5,
  DARKEN: 6,
  DIFFERENCE: 7,
  ADD: 8,
  SUBTRACT: 9,
  INVERT: 10,
  ALPHA: 11,
  ERASE: 12,
  OVERLAY: 13,
  HARDLIGHT: 14,
  // Movies carry none of the codes below: they are the runtime's own.
  SHADER: 15,
  DISABLED: 16,
  INTERSECT_INTERCHANGE: 17,
  ALPHA_RGB: 18,
  ERASE_RGB: 19,
  INTERSECT: 20,
  XOR: 21,
} as const;

/** The public name of each code; 20 has none. */
const names = (
  'normal normal layer multiply screen lighten darken difference add subtract invert alpha erase overlay hardlight ' +
  'shader disabled intersectInterchange alphaRgb eraseRgb - xor'
).split(' ');
const named = names.map((name, code) => [name, code] as const).filter(([name]) => name !== '-');

/** The public name of a code. */
const nameOf = (code: uint): string => BlendMode.PUBLIC.get(code) ?? 'unknown';

/** The numbers by which movies and the renderers know blend modes. */
export const BlendMode = Object.assign(defineConstants('flash.__native.format.swf.data.consts::BlendMode', codes), {
  /** Public name to code; "normal" is 1. */
  AMF: new Map<string, int>(named),
  /** Code to public name. */
  PUBLIC: new Map<int, string>(named.map(([name, code]) => [code, name])),
  toString: nameOf as (code?: uint) => string,
});
