/*
 * Checks the GLSL and the sampler states that `convertAGAL` produces, without a graphics context.
 * Short assembly texts become bytecode through `assemble`, are converted, and are compared as
 * statements and declarations; the last tests feed in programs that must be refused.
 */
import { expect, test } from 'vitest';
import { WContext3DMipFilter, WContext3DTextureFilter, WContext3DWrapMode } from '../constants';
import { assemble } from '../testing/assemble';
import { WGL10SamplerState, WGL20SamplerState, type WSamplerState } from '../WSamplerState';
import { convertAGAL } from './convert';

/**
 * Enough of a context here: the converter calls only `getExtension` on it, and that only for
 * derivatives in version 1.
 */
const noExtensions = { getExtension: () => null } as unknown as WebGLRenderingContext;

/** The statements of a program and its declarations, without what all programs have. */
function convert(stage: 'vertex' | 'fragment', text: string): { declared: string[]; body: string[] } {
  const glsl = convertAGAL(noExtensions, 1, assemble(stage, text));
  // Temporaries are declared inside `main`, so they turn up in `body` and not in `declared`.
  const [head = '', main = ''] = glsl.split('void main() {\n');
  const lines = (part: string): string[] =>
    part.split('\n').filter(line => line && line !== '}' && !line.startsWith('#'));
  return {
    declared: lines(head).filter(line => !/precision|vcPositionScale/.test(line)),
    body: lines(main).map(line => line.trim()),
  };
}

// In the second row the mask `xz` picks lanes 0 and 2 of the swizzle `zwzw`, and both are `z`.
// `m44` spreads its second operand over `vc5` to `vc8`.
for (const [instruction, statement] of [
  ['mov vt3, va0', 'vt3 = va0;'],
  ['mov vt3.xz, va0.zwzw', 'vt3.xz = va0.zz;'],
  ['mov vt3.x, va0', 'vt3.x = va0.x;'],
  ['mov vt3, va0.x', 'vt3 = va0.xxxx;'],
  ['mul vt3.xy, va0, vc5.zw', 'vt3.xy = va0.xy * vc5.zw;'],
  ['dp3 vt3.x, va0, vc5', 'vt3.x = vec4(dot(va0.xyz, vc5.xyz)).x;'],
  ['m44 vt3, va0, vc5', 'vt3 = vec4(dot(va0, vc5), dot(va0, vc6), dot(va0, vc7), dot(va0, vc8));'],
  ['mov vt3, vc[va2.y]', 'vt3 = vc0[int(va2.y)];'],
  ['mov vt3, vc[va2.y+4]', 'vt3 = vc0[int(va2.y)+4];'],
] as const)
  test(`${instruction} is ${statement}`, () => expect(convert('vertex', instruction).body).toContain(statement));

test('a program declares just what it reads and writes, in one order', () =>
  expect(convert('vertex', 'mov vt1, vc4\nmov v0, va1\nadd op, vt1, va0').declared).toEqual([
    'attribute vec4 va0;',
    'attribute vec4 va1;',
    'uniform vec4 vc4;',
    'varying vec4 v0;',
  ]));

test('an index turns all constants into one array', () => {
  const { declared, body } = convert('vertex', 'mov vt0, vc[va0.x+4]\nadd vt0, vt0, vc3');
  // The index is unknown until the shader runs, so the array gets 127 elements and not just the 5
  // that the offset 4 would suggest.
  expect(declared).toEqual(['attribute vec4 va0;', 'uniform vec4 vc0[127];']);
  expect(body).toContain('vt0 = vt0 + vc0[3];');
});

test('samplers bring their states, each under its own number', () => {
  const program = assemble('fragment', 'tex oc, v0, fs1 <2d,linear,repeat,miplinear,2>');
  const [two, one]: WSamplerState[][] = [[], []];
  convertAGAL(noExtensions, 2, program, two);
  expect(convertAGAL(noExtensions, 1, program, one)).toContain('gl_FragColor = texture2D(sampler1, v0.xy, 2.000);');
  // Only unit 1 is sampled, so the list has length 2 with a hole at 0.
  expect([two!.length, 0 in two!]).toEqual([2, false]);
  expect(two![1]).toEqual(
    new WGL20SamplerState(WContext3DTextureFilter.LINEAR, WContext3DMipFilter.MIPLINEAR, WContext3DWrapMode.REPEAT),
  );
  expect(one![1]).toEqual(new WGL10SamplerState(0x2703, 0x2601, 0x2901, 0x2901, 2));
});

// The first case fails while sampler states are built, which happens only because a list is
// passed; the second fails when `RegisterMap` meets `sampler0` with another usage.
for (const [what, stage, text, message] of [
  ['anisotropic sampling', 'fragment', 'tex oc, v0, fs0 <2d,anisotropic2x>', ''],
  [
    'one sampler for a cube and a picture',
    'fragment',
    'tex ft0, v0, fs0 <2d>\ntex oc, v0, fs0 <cube>',
    'multiple ways',
  ],
] as const)
  test(`${what} is refused`, () =>
    expect(() => convertAGAL(noExtensions, 2, assemble(stage, text), [])).toThrow(message));

test('a damaged program is refused', () => {
  const program = assemble('vertex', 'mov op, va0');
  program.length -= 1;
  expect(() => convertAGAL(noExtensions, 2, program)).toThrow('End of file');
  // The first byte is checked before any instruction is read, so this error comes first although
  // the end is still cut off.
  program.__bytes[0] = 0x50;
  expect(() => convertAGAL(noExtensions, 2, program)).toThrow('0x50');
});
