/*
 * Checks what parsing makes of kernel texts, and how the hash of a ShaderFilter follows its
 * shader. Texts come from `kernelText`, mostly with one part replaced, and `shaderOf` parses them.
 * Refusals are seen in two ways: the fault that is logged, and data that isn't ready.
 */
import { expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import { ShaderFilter } from '../ShaderFilter';
import { Shader } from './Shader';
import { kernelText, shaderOf } from './testing';

/**
 * Only values with "int" in them are read from between brackets. `float2(1.0, 2.0)` goes to
 * `Number` whole, which is why NaN is expected below.
 */
const parameter = 'parameter float amount <minValue: 0.5; maxValue: float2(1.0, 2.0); defaultValue: 7.5;>;';
/**
 * `int(7)` gives 7. `count` has a description without a minimum, hence `[undefined]`, while `body`
 * has no description and so gets no lists at all.
 */
const rest =
  'parameter int count <defaultValue: int(7); maxValue: ;>; parameter float4 body; input image4 src; output pixel4 dst;';

test('a kernel tells its metadata, parameters and inputs', () => {
  const { data } = shaderOf(kernelText({ declarations: parameter + rest }));
  expect(data).toMatchObject({ __ready: true, name: 'Copy', namespace: 'thorns', vendor: 'Thornwatch', version: '2' });
  const { amount, count, body, src } = data as any;
  expect(data!._params).toEqual([amount, count, body]);
  expect(amount).toMatchObject({
    type: 'float',
    index: 0,
    minValue: [0.5],
    maxValue: [NaN],
    defValue: [7.5],
    value: [7.5],
  });
  expect(count).toMatchObject({ type: 'int', index: 1, minValue: [undefined], maxValue: [0], value: [7] });
  expect([body.value, 'defValue' in body]).toEqual([[], false]);
  expect(src).toMatchObject({ channels: 4, index: 0, input: null, width: 0 });
});

const metadata = 'shader has incorrect metadata';
const format = 'shader has incorrect format';
// Delimiters decide these cases. A version without its ";" is no item, a second colon spoils a
// pair, and two blanks in a row make a fourth word. Names such as `_params` are refused because
// the object has them already. In the last text the "<" is never closed, so " output" is taken for
// an item and has no colon.
test.each([
  ['', 'shader data is empty'],
  ['<', metadata],
  [kernelText({ language: 'languageVersion : 1.1;' }), metadata],
  [kernelText({ language: 'languageVersion : 1.0' }), metadata],
  [kernelText({ header: 'evaluator Copy' }), metadata],
  [kernelText({ metadata: 'vendor : "http://thorns";' }), metadata],
  [kernelText({ metadata: '__proto__ : "x";' }), metadata],
  [kernelText({ metadata: '_params : "x";' }), metadata],
  [kernelText({ declarations: 'input image4 src;' }).replace('dst', ''), format],
  [kernelText({ declarations: 'input  image4 src; output pixel4 dst;' }), format],
  [kernelText({ declarations: '// Hello\n input image4 src; output pixel4 dst;' }), format],
  [kernelText({ declarations: 'parameter float _inputs; output pixel4 dst;' }), format],
  [kernelText({ declarations: 'parameter float a <maxValue: 1:2;>; output pixel4 dst;' }), format],
  ['<languageVersion : 1.0;> kernel A <> { output', format],
  ['<languageVersion : 1.0;> kernel A <> { parameter float a < output;', format],
])('%j is refused: %s', (text, fault) => {
  // Faults are traced to the console, so the spy both catches them and keeps the test's output
  // quiet.
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const shader = shaderOf(text);
  // The length can only be compared while `_inputs` is still the array, so this fails if a
  // parameter of that name has replaced it.
  expect([log.mock.calls.flat(), shader.data!.__ready, shader.data!._inputs.length >= 0]).toEqual([
    [fault],
    false,
    true,
  ]);
  expect(new ShaderFilter(shader).__getHash()).toBe('');
});

test('compiled kernels are refused', () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const code = new ByteArray();
  // Written high byte first, this gives 0xa5 and 0x01, the two bytes that `__isHeadPBJ` looks for.
  code.writeShort(0xa501);
  expect(new Shader(code).data!.__ready).toBe(false);
  expect(log).toHaveBeenCalledWith("shader data in '.pbj' format, '.pbk' is expected!");
});

test('a filter with another kernel, value or picture has another hash', () => {
  const declarations = 'parameter float amount <defaultValue: 0.5;>; input image4 src; output pixel4 dst;';
  const shader = shaderOf(kernelText({ declarations }));
  const filter = new ShaderFilter(shader);
  const hash = filter.__getHash();
  expect(hash).toMatch(/^0,0,0,0,0\.5/);
  expect(filter.clone().__getHash()).toBe(hash);
  // Equal text isn't enough: parsing it again makes another ShaderData, which has its own
  // `__serial`.
  expect(new ShaderFilter(shaderOf(kernelText({ declarations }))).__getHash()).not.toBe(hash);
  // The filter exists already, so its hash has to come from the parameter's present value and not
  // from one taken at construction.
  shader.data!._params[0]!.value = [0.75];
  expect(filter.__getHash()).not.toBe(hash);
});
