import { expect, test } from 'vitest';
import { isXMLName } from './isXMLName';
import { Namespace } from './Namespace';
import { QName } from './QName';

test('names of elements', () => {
  const good = ['_x.1-', 'é', 'a', 'aヽ', 'a٣', '丂'];
  const bad = ['a:b', '1a', '-a', '', null, undefined, 5, 'a b', 'a\n', '𝒳', '٣'];
  expect(good.filter(name => !isXMLName(name))).toEqual([]);
  expect(bad.filter(name => isXMLName(name))).toEqual([]);
});

test('namespaces by what they are made from', () => {
  const parts = (...values: any[]): unknown[] => {
    const { prefix, uri } = new Namespace(...(values as []));
    return [prefix, uri];
  };
  expect(parts()).toEqual(['', '']);
  expect(parts('')).toEqual(['', '']);
  expect(parts('abc')).toEqual(['abc', 'abc']);
  expect(parts('urn:x')).toEqual([undefined, 'urn:x']);
  expect(parts('p', 'urn:x')).toEqual(['p', 'urn:x']);
  expect(parts('1p', 'urn:x')).toEqual([undefined, 'urn:x']);
  expect(parts('p', null)).toEqual(['p', 'null']);
  expect(parts(new Namespace('urn:x'))).toEqual([null, 'urn:x']);
  expect(parts('p', new QName('urn:x', 'a'))).toEqual(['p', 'urn:x']);
  expect(String(new Namespace('p', 'urn:x'))).toBe('urn:x');
});

test('qualified names by what they are made from', () => {
  const x = new QName('urn:x', 'a');
  const texts = [new QName('a'), new QName(), new QName(undefined), new QName(null), x, new QName(x)].map(String);
  expect(texts).toEqual(['a', '', '', 'null', 'urn:x::a', 'a']);
  expect([new QName(null, 'a'), new QName(undefined, 'a'), new QName(x, 'b')].map(String)).toEqual([
    '*::a',
    'a',
    'urn:x::b',
  ]);
  expect(new QName(new Namespace('p', 'urn:x'), 'a').prefix).toBe('p');
});

test('wildcards match, but equal nothing else', () => {
  const [a, any, otherAny, anywhere] = [
    new QName('u', 'a'),
    new QName('u', '*'),
    new QName('v', '*'),
    new QName('*', 'a'),
  ];
  expect([a.__matches(any, false), a.__matches(otherAny, false), a.__matches(otherAny, true)]).toEqual([
    true,
    false,
    true,
  ]);
  expect([anywhere.__matches(a, false), anywhere.__matches(new QName('v', 'b'), false)]).toEqual([true, false]);
  expect([
    a.__equals(any, true),
    a.__equals(new QName('v', 'a'), true),
    a.__equals(new QName('v', 'a'), false),
  ]).toEqual([false, true, false]);
});

test('a name finds its namespace among the declared ones', () => {
  const [first, second] = [new Namespace('p', 'urn:x'), new Namespace('q', 'urn:x')];
  expect(new QName(first, 'a').__getNamespace([first, second])).toBe(first);
  expect(new QName('urn:x', 'a').__getNamespace([first, second])).toBe(second);
  expect(new QName('urn:y', 'a').__getNamespace([first])).toMatchObject({ prefix: undefined, uri: 'urn:y' });
});
