/*
 * Checks the translation of texts and mask bits, the refusal of a false context, and what
 * reflection reports of the classes. It runs without a GPU context, as none of the cases gets as
 * far as making one.
 */
import { expect, test } from 'vitest';
import { getClassInfo } from '../../kernel/classInfo';
import { WContext3DBlendFactor, WContext3DClearMask, WContext3DCompareMode } from '../constants';
import { Context3DBlendFactor, Context3DClearMask, Context3DCompareMode, Context3DTextureFormat } from './constants';
import { Context3D } from './Context3D';
import { Program3D } from './Program3D';

test('texts stand for the values of the GPU context, letter by letter', () => {
  expect(Context3DCompareMode.toNative('lessEqual')).toBe(WContext3DCompareMode.LESS_EQUAL);
  expect(Context3DBlendFactor.toNative(Context3DBlendFactor.ZERO)).toBe(WContext3DBlendFactor.ZERO);
  // ALL without DEPTH is 7 & ~2 = 5, which must come out as two native bits.
  expect(Context3DClearMask.toNative(Context3DClearMask.ALL & ~Context3DClearMask.DEPTH)).toBe(
    WContext3DClearMask.COLOR | WContext3DClearMask.STENCIL,
  );
  // Case matters, member names do not count as texts, and null and undefined throw as well.
  for (const wrong of ['LessEqual', 'LESS_EQUAL', '', null, undefined])
    expect(() => Context3DCompareMode.toNative(wrong as string)).toThrow();
  expect(() => Context3DTextureFormat.toNative('bgrPacked')).toThrow();
});

// The empty object fails in `strict`, before `createProgram` is looked up on it; 1034 is the error
// for a failed type conversion.
test('only the context of a slot makes buffers, textures and programs', () =>
  expect(() => new Program3D({} as Context3D)).toThrow(expect.objectContaining({ errorID: 1034 })));

test('reflection knows the classes as content does', () => {
  const program = getClassInfo('flash.display3D::Program3D')!;
  const { c, m, d } = program.fa!.tr!;
  expect([program.if, c, m!.map(method => method.n), d!.map(tag => tag.n)]).toEqual([
    1,
    [{ t: 'flash.display3D::Context3D' }],
    ['upload', 'dispose', '__setSamplerState'],
    ['native', 'API'],
  ]);
  const cube = getClassInfo('flash.display3D.textures::CubeTexture')!;
  // The base classes are listed from the nearest outwards.
  expect(cube.bs!.slice(0, 2)).toEqual(['flash.display3D.textures::TextureBase', 'flash.events::EventDispatcher']);
  // The third entry is the named format type, although the alias is just a string in TypeScript.
  expect(cube.fa!.tr!.c!.map(({ t }) => t)).toEqual([
    'flash.display3D::Context3D',
    'int',
    'flash.display3D::Context3DTextureFormat',
    'Boolean',
    'int',
  ]);
});
