import { WContext3DBlendEquation as Equation, WContext3DBlendFactor as Factor } from '../gpu/constants';
import { defineConstants } from '../kernel/constants';

/** Source factor, destination factor and equation, then the same for alpha; null: alpha blends like the colours. */
type Factors = readonly [Factor | null, Factor | null, Equation | null, Factor | null, Factor | null, Equation | null];

interface Row {
  /** The number by which movies and the renderers know the mode. */
  readonly code: int;
  /** What scripts call it. */
  readonly name?: string;
  /**
   * How the GPU blends it; like the normal mode if not given. Colours are multiplied by alpha, so a normal source counts in
   * full.
   */
  readonly factors?: Factors;
  /**
   * For modes that the GPU's own blending cannot compute: what a shader makes of the colour below, d, and the image's colour,
   * s. Neither is multiplied by its alpha.
   */
  readonly formula?: string;
  /** The mode works on the alpha of the layer around the object; outside a layer such an object is not drawn. */
  readonly needsLayer?: true;
}

const { ADD, REVERSE_SUBTRACT } = Equation;
const { ONE, ZERO, SOURCE_ALPHA, ONE_MINUS_SOURCE_ALPHA, DESTINATION_ALPHA } = Factor;
const { ONE_MINUS_DESTINATION_ALPHA, ONE_MINUS_DESTINATION_COLOR } = Factor;

const NORMAL: Factors = [ONE, ONE_MINUS_SOURCE_ALPHA, ADD, null, null, null];

/** Multiplies or screens each channel, as the one or the other colour says. */
const multiplyOrScreen = (decider: string): string =>
  `mix(2.0 * d.rgb * s.rgb, 2.0 * (d.rgb + s.rgb - d.rgb * s.rgb) - 1.0, above(${decider}))`;

/** All blend modes. Everything else that is said of them anywhere follows from here. */
export const blendModes = {
  NORMAL_0: { code: 0, name: 'normal' },
  NORMAL_1: { code: 1, name: 'normal' },
  LAYER: { code: 2, name: 'layer' },
  MULTIPLY: { code: 3, name: 'multiply', formula: 'd.rgb * s.rgb' },
  SCREEN: {
    code: 4,
    name: 'screen',
    factors: [ONE_MINUS_DESTINATION_COLOR, ONE, ADD, ONE, ONE_MINUS_SOURCE_ALPHA, ADD],
  },
  LIGHTEN: { code: 5, name: 'lighten', formula: 'max(d.rgb, s.rgb)' },
  DARKEN: { code: 6, name: 'darken', formula: 'min(d.rgb, s.rgb)' },
  DIFFERENCE: { code: 7, name: 'difference', formula: 'abs(d.rgb - s.rgb)' },
  ADD: { code: 8, name: 'add', factors: [ONE, ONE, ADD, null, null, null] },
  SUBTRACT: { code: 9, name: 'subtract', factors: [ONE, ONE, REVERSE_SUBTRACT, ONE, ONE, ADD] },
  // Takes only the image's shape: the shader makes it white.
  INVERT: { code: 10, name: 'invert', formula: '1.0 - d.rgb' },
  ALPHA: { code: 11, name: 'alpha', factors: [ZERO, SOURCE_ALPHA, ADD, null, null, null], needsLayer: true },
  ERASE: { code: 12, name: 'erase', factors: [ZERO, ONE_MINUS_SOURCE_ALPHA, ADD, null, null, null], needsLayer: true },
  OVERLAY: { code: 13, name: 'overlay', formula: multiplyOrScreen('d.rgb') },
  HARDLIGHT: { code: 14, name: 'hardlight', formula: multiplyOrScreen('s.rgb') },
  // Movies carry none of the codes below: they are the runtime's own.
  SHADER: { code: 15, name: 'shader' },
  DISABLED: { code: 16, name: 'disabled', factors: [null, null, null, null, null, null] },
  INTERSECT_INTERCHANGE: {
    code: 17,
    name: 'intersectInterchange',
    factors: [ONE_MINUS_DESTINATION_ALPHA, SOURCE_ALPHA, ADD, ZERO, ONE, ADD],
  },
  ALPHA_RGB: { code: 18, name: 'alphaRgb', factors: [ZERO, SOURCE_ALPHA, ADD, ONE, ONE, ADD] },
  ERASE_RGB: { code: 19, name: 'eraseRgb', factors: [ZERO, ONE_MINUS_SOURCE_ALPHA, ADD, ONE, ONE, ADD] },
  INTERSECT: { code: 20, factors: [DESTINATION_ALPHA, SOURCE_ALPHA, ADD, null, null, null] },
  XOR: {
    code: 21,
    name: 'xor',
    factors: [ONE_MINUS_DESTINATION_ALPHA, ONE_MINUS_SOURCE_ALPHA, ADD, null, null, null],
  },
} as const satisfies Record<string, Row>;

type Codes = { [Mode in keyof typeof blendModes]: (typeof blendModes)[Mode]['code'] };
const codes = Object.fromEntries(Object.entries(blendModes).map(([mode, { code }]) => [mode, code])) as Codes;

/** By their codes. */
const rows: Row[] = [];
for (const row of Object.values(blendModes)) rows[row.code] = row;
const named = rows.filter((row): row is Row & { name: string } => row.name !== undefined);

/** The public name of a code. */
const nameOf = (code: uint): string => BlendMode.PUBLIC.get(code) ?? 'unknown';

/** The numbers by which movies and the renderers know blend modes. */
export const BlendMode = Object.assign(defineConstants('flash.__native.format.swf.data.consts::BlendMode', codes), {
  /** Public name to code; "normal" is 1. */
  AMF: new Map<string, int>(named.map(({ name, code }) => [name, code])),
  /** Code to public name. */
  PUBLIC: new Map<int, string>(named.map(({ name, code }) => [code, name])),
  toString: nameOf as (code?: uint) => string,
});

/** The codes up to LAYER draw an image as it is. */
export const isNormal = (code: int): boolean => code <= BlendMode.LAYER;

export const needsLayer = (code: int): boolean => rows[code]?.needsLayer === true;

export const formulaOf = (code: int): string | undefined => rows[code]?.formula;

/** The modes that have a formula. */
export const modesWithFormula: readonly int[] = rows.filter(row => row.formula).map(row => row.code);

export const factorsOf = (code: int): Factors => rows[code]?.factors ?? NORMAL;
