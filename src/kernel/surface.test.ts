/*
 * Checks at run time and at type level what a class built from a table of members does. One class
 * with several kinds of members is defined when the module loads; the first test creates an
 * instance and reads, writes and calls those members, and the second looks the class up by its
 * qualified name through reflection.
 */
import { expect, expectTypeOf, test } from 'vitest';
import { getClassInfo } from './classInfo';
import { defineConstants } from './constants';
import { TypeError } from './errors';
import { defineSurface } from './surface';
import type { TypeName } from './types';

const File = defineConstants('test.io::File', { separator: '/' });
const Process = defineSurface(
  'test.io::Process',
  Array,
  {
    methods: { start: ['void', 'test.io::File', 'int?'], canStart: ['Boolean'], name: ['String'] },
    accessors: { isOpen: 'readonly Boolean', size: 'int', icon: 'Array' },
    empty: { running: 'Boolean' },
    missing: { closeInput: ['void'] },
    static: { accessors: { isSupported: true } },
  },
  { final: true },
);

test('members answer by their kind', () => {
  const process = new Process();
  expectTypeOf<'number'>().not.toExtend<TypeName>();
  expectTypeOf(process.canStart()).toEqualTypeOf<boolean>();
  expect([process.canStart(), process.name(), process.isOpen, process.size, process.icon, process.running]).toEqual(
    [false, null, false, 0, null, undefined], // prettier-ignore
  );
  // Neither write is kept: size converts the 5 and drops it, so it still reads 0 below.
  process.size = 5;
  process.running = true;
  process.start(null);
  expect([process.size, process.running, Process.isSupported]).toEqual([0, undefined, true]);
  expect(() => process.start('x')).toThrow(new TypeError('Type Coercion failed: cannot convert x to test.io::File.'));
  expect(() => {
    (process as any).icon = 5;
  }).toThrow(TypeError);
  // The getter itself throws, so reading closeInput fails before any call.
  expect(() => (process as any).closeInput).toThrow('test.io::Process does not implement closeInput.');
  expect([process instanceof Array, String(File)]).toEqual([true, '[class File]']);
});

test('the class is reflected like any other', () => {
  // closeInput comes fourth, after the three entries of methods, because reflection keeps the
  // table's order.
  expect(getClassInfo('test.io::Process')).toMatchObject({
    if: 1,
    fa: { tr: { m: [{ n: 'start', p: [{ t: 'test.io::File' }, { t: 'int', o: 1 }] }, {}, {}, { n: 'closeInput' }] } },
    tr: { a: [{ n: 'isSupported', t: 'Boolean', a: 'readonly' }] },
  });
});
