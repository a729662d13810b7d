import { expect, expectTypeOf, test } from 'vitest';
import { definitionOf } from './class';
import { defineConstants } from './constants';

test('a constant class is registered and keeps the literal types of its values', () => {
  const Speed = defineConstants('test::Speed', { SLOW: 'slow', FAST: 'fast', LIMIT: 40 });
  expectTypeOf(Speed.SLOW).toEqualTypeOf<'slow'>();
  expect(Speed.LIMIT).toBe(40);
  expect(definitionOf('test.Speed')).toBe(Speed);
  expect(String(Speed)).toBe('[class Speed]');
  expect(Object.keys(Speed)).toEqual(['SLOW', 'FAST', 'LIMIT']);
});
