/*
 * Checks trimming, escaping and the printf formatter. The formatter is driven by two tables: one
 * of formats that succeed, and one of faulty formats with the message they log and the text they
 * still return. A missing text value is the case that throws instead.
 */
import { expect, test, vi } from 'vitest';
import { TypeError } from '../../../kernel/errors';
import { StringUtils } from './StringUtils';

test('trimming and escaping', () => {
  expect(StringUtils.trim(' \ta b\n')).toBe('a b');
  expect([StringUtils.ltrim(null), StringUtils.rtrim('   '), StringUtils.rtrim(' a ')]).toEqual(['', '', ' a']);
  expect(StringUtils.simpleEscape('a\n\tb\\')).toBe('a\\n\\tb\\');
  expect([
    StringUtils.strictEscape(' a-b.c '),
    StringUtils.strictEscape(' a ', false),
    StringUtils.strictEscape("é!'"),
  ]).toEqual(['a%2Db%2Ec', '%20a%20', '%C3%A9%21%27']);
  expect([StringUtils.repeat(3), StringUtils.repeat(2, 'ab'), StringUtils.repeat(0)]).toEqual(['   ', 'abab', '']);
});

// A star takes the width from the values first, so 4 and 7 give 7 in four places. Precision cuts
// text, as abc to ab. With %x, a negative number in a string keeps its sign, while -1 under %X
// shows as unsigned 32 bits.
for (const [expected, format, ...values] of [
  ['0a', '%02x', 10],
  ['#336699(ff)', '#%06x(%02x)', 0x336699, 255],
  ['  -42|-42  |-0042', '%5d|%-5d|%05d', -42, -42, -42],
  ['+5  5', '%+d % d', 5, 5],
  ['3.14 2.000000 1234.500000 -0.50', '%.2f %f %e %.2f', 3.14159, 2, 1234.5, -0.5],
  ['0.0000001', '%.7f', 1e-7],
  ['b a', '%2$s %1$s', 'a', 'b'],
  ['   7', '%*d', 4, 7],
  ['ab|FFFFFFFF|17|4294967295|-1f', '%.2s|%X|%lo|%u|%x', 'abc', -1, 15, -1, '-31'],
  ['x100%', '%c100%', 'xyz'],
  ['%', '%%'],
] as const)
  test(`${format} gives ${expected}`, () => expect(StringUtils.printf(format, ...values)).toBe(expected));

// What was formatted before the fault is kept: in the first row the a and the blank stay, and the
// rest is dropped. Indexed and plain placeholders can't be mixed in either order.
for (const [message, expected, format, ...values] of [
  ['ERR: indexed placeholder expected', 'a ', '%1$s %s', 'a'],
  ['ERR: non-indexed placeholder expected', 'a ', '%s %1$s', 'a'],
  ['ERR value index out of bounds (2)', '1 ', '%d %d', 1],
  ['ERR unknown type: q', '', '%q'],
  ['ERR parsing index', '', '%0$s', 1],
  ['ERR parsing index', '', '%12'],
  ['ERR eof while parsing width', '', '%-12', 1],
  ['ERR NaN while parsing precision', '', '%.*f', 'x', 1],
  ['ERR index out of bounds while parsing width', '', '%*d'],
  ['ERR: indexed placeholder expected for width', '', '%1$*d', 1],
  ['ERR eof after length', '', '%l', 1],
] as const)
  test(`${format} reports "${message}"`, () => {
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    expect(StringUtils.printf(format, ...values)).toBe(expected);
    // Exactly one call with the message alone is expected, so formatting must stop at the first
    // fault.
    expect(log.mock.calls).toEqual([[message]]);
  });

test('a format that just ends is no fault; a text that is missing is', () => {
  expect(['a%-', 'a%.', 'a%*'].map(format => StringUtils.printf(format, 1))).toEqual(['a', 'a', 'a']);
  // The TypeError meant here is the one imported from the kernel, not the global one.
  expect(() => StringUtils.printf('%s', null)).toThrow(TypeError);
});
