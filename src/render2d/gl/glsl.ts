/**
 * What the shaders of both WebGL versions are written with: each text is written once, and a dialect fills in the words in
 * which GLSL ES 3.00 and 1.00 differ.
 */
export interface Dialect {
  /** Opens every shader. */
  readonly version: string;
  readonly attribute: (index: int, type: string) => string;
  /** Declares a value on its way from the vertex to the fragment shader. */
  readonly output: string;
  readonly input: string;
  readonly texture: string;
  readonly declareResult: string;
  readonly result: string;
}

export const GLSL300: Dialect = {
  version: '#version 300 es\n',
  attribute: (index, type) => `layout(location = ${index}) in ${type} va${index};`,
  output: 'out',
  input: 'in',
  texture: 'texture',
  declareResult: 'out vec4 fragColor;',
  result: 'fragColor',
};

export const GLSL100: Dialect = {
  version: '',
  attribute: (index, type) => `attribute ${type} va${index};`,
  output: 'varying',
  input: 'varying',
  texture: 'texture2D',
  declareResult: '',
  result: 'gl_FragColor',
};

/** Which parts of a colour transform a program applies. */
export interface ColorFlags {
  alphaOnly: boolean;
  multiplier: boolean;
  offset: boolean;
}

export const colorKey = ({ alphaOnly, multiplier, offset }: ColorFlags): int =>
  +alphaOnly * 4 + +multiplier * 2 + +offset;

/** Applies the transform to `s`, a colour that is not multiplied by its alpha. */
export const transformColor = (flags: ColorFlags, multiplier: string, offset: string): string =>
  [
    flags.alphaOnly && `s.a *= ${multiplier}.a;`,
    flags.multiplier && `s *= ${multiplier};`,
    flags.offset && `s += ${offset};`,
    colorKey(flags) && 's = clamp(s, 0.0, 1.0);',
  ]
    .filter(Boolean)
    .join('\n    ');

/** Applies it to the premultiplied colour `s`. Fully transparent pixels stay as they are, whatever the offsets. */
export const transformPremultiplied = (flags: ColorFlags, multiplier: string, offset: string): string =>
  colorKey(flags) === 0
    ? ''
    : `if (s.a > 0.0) {
    s.rgb /= s.a;
    ${transformColor(flags, multiplier, offset)}
    s.rgb *= s.a;
  }`;

/** How an image fills a quad: once, repeated, or with its edge pixels going on outward. */
export interface FillFlags {
  repeat: boolean;
  clamp: boolean;
}

/** Declares what `sampleImage` needs. */
export const declareImage = ({ repeat, clamp }: FillFlags): string =>
  `uniform sampler2D fs0;${repeat || clamp ? '\nuniform mat4 fc2;' : ''}${clamp && !repeat ? '\nuniform vec2 fc6;' : ''}`;

/** The image's colour at `uv`, which counts in copies of the pattern for repeated and clamped images. */
export const sampleImage = ({ texture }: Dialect, { repeat, clamp }: FillFlags, uv: string): string => {
  if (repeat) return `${texture}(fs0, (fc2 * vec4(fract(${uv}), 0.0, 1.0)).xy)`;
  // Half a texel inside the edge, so that smoothing doesn't reach beyond it.
  if (clamp) return `${texture}(fs0, (fc2 * vec4(clamp(${uv}, fc6, 1.0 - fc6), 0.0, 1.0)).xy)`;
  return `${texture}(fs0, ${uv})`;
};

export const declareColors = (flags: ColorFlags): string =>
  `${flags.alphaOnly || flags.multiplier ? 'uniform vec4 fc0;' : ''}${flags.offset ? '\nuniform vec4 fc1;' : ''}`;

/**
 * The vertex shader that places the unit square, and the picture on it as `vUV`. `vBelow` is the same place on a copy of what lies below
 * the picture, for shaders that read one.
 */
export const placeSquare = ({ version, attribute, output }: Dialect, readsBelow = false): string => `${version}
${attribute(0, 'vec2')}
${attribute(1, 'vec2')}
uniform mat4 vc0;
uniform mat4 vc4;
uniform vec4 vcPositionScale;
${output} vec2 vUV;
${readsBelow ? `uniform mat4 vc8;\n${output} vec2 vBelow;` : ''}
void main() {
  vUV = (vc4 * vec4(va1, 0.0, 1.0)).xy;
  ${readsBelow ? 'vBelow = (vc8 * vec4(va1, 0.0, 1.0)).xy;' : ''}
  gl_Position = (vc0 * vec4(va0, 0.0, 1.0)) * vcPositionScale;
}`;
