/** What each instruction of the published bytecode does, in GLSL. */
export interface Operation {
  sources: 0 | 1 | 2;
  /**
   * Components that are read of each source where these aren't the ones that are written. The result then has four, of which
   * the written ones are taken.
   */
  reads?: int;
  /** Registers that the second source spans. */
  rows?: 3 | 4;
  /** A statement of its own; the instruction writes no register. */
  statement?: boolean;
  glsl(a: string, ...b: string[]): string;
}

const one = (glsl: Operation['glsl']): Operation => ({ sources: 1, glsl });
const two = (glsl: Operation['glsl']): Operation => ({ sources: 2, glsl });
const branch = (comparison: string): Operation => ({
  sources: 2,
  reads: 1,
  statement: true,
  glsl: (a, b) => `if (${a} ${comparison} ${b}) {`,
});
const matrix = (reads: int, rows: 3 | 4): Operation => ({
  sources: 2,
  reads,
  rows,
  glsl: (a, ...b) => `vec4(${b.map(row => `dot(${a}, ${row})`).join(', ')}${rows === 3 ? ', 1.' : ''})`,
});

const XYZ = 7;
const XYZW = 15;

/** Reads its second source as a sampler. */
export const TEX = 0x28;
export const DDX = 0x1a;
export const DDY = 0x1b;

export const operations: Readonly<Record<int, Operation>> = {
  0x00: one(a => a), // mov
  0x01: two((a, b) => `${a} + ${b}`), // add
  0x02: two((a, b) => `${a} - ${b}`), // sub
  0x03: two((a, b) => `${a} * ${b}`), // mul
  0x04: two((a, b) => `${a} / ${b}`), // div
  0x05: one(a => `1. / ${a}`), // rcp
  0x06: two((a, b) => `min(${a}, ${b})`), // min
  0x07: two((a, b) => `max(${a}, ${b})`), // max
  0x08: one(a => `fract(${a})`), // frc
  0x09: one(a => `sqrt(${a})`), // sqt
  0x0a: one(a => `inversesqrt(${a})`), // rsq
  0x0b: two((a, b) => `pow(${a}, ${b})`), // pow
  0x0c: one(a => `log2(${a})`), // log
  0x0d: one(a => `exp2(${a})`), // exp
  0x0e: { sources: 1, reads: XYZ, glsl: a => `vec4(normalize(${a}), 1.)` }, // nrm
  0x0f: one(a => `sin(${a})`), // sin
  0x10: one(a => `cos(${a})`), // cos
  0x11: { sources: 2, reads: XYZ, glsl: (a, b) => `vec4(cross(${a}, ${b}), 1.)` }, // crs
  0x12: { sources: 2, reads: XYZ, glsl: (a, b) => `vec4(dot(${a}, ${b}))` }, // dp3
  0x13: { sources: 2, reads: XYZW, glsl: (a, b) => `vec4(dot(${a}, ${b}))` }, // dp4
  0x14: one(a => `abs(${a})`), // abs
  0x15: one(a => `-${a}`), // neg
  0x16: one(a => `clamp(${a}, 0., 1.)`), // sat
  0x17: matrix(XYZ, 3), // m33
  0x18: matrix(XYZW, 4), // m44
  0x19: matrix(XYZW, 3), // m34
  [DDX]: one(a => `dFdx(${a})`),
  [DDY]: one(a => `dFdy(${a})`),
  0x1c: branch('=='), // ife
  0x1d: branch('!='), // ine
  0x1e: branch('>'), // ifg
  0x1f: branch('<'), // ifl
  0x20: { sources: 0, statement: true, glsl: () => '} else {' }, // els
  0x21: { sources: 0, statement: true, glsl: () => '}' }, // eif
  0x27: { sources: 1, reads: 1, statement: true, glsl: a => `if (${a} < 0.) discard;` }, // kil
  // `step` compares single numbers and vectors alike.
  0x29: two((a, b) => `step(${b}, ${a})`), // sge
  0x2a: two((a, b) => `1. - step(${b}, ${a})`), // slt
  0x2b: one(a => `sign(${a})`), // sgn
  0x2c: two((a, b) => `step(${a}, ${b}) * step(${b}, ${a})`), // seq
  0x2d: two((a, b) => `1. - step(${a}, ${b}) * step(${b}, ${a})`), // sne
};
