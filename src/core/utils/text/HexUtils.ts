/*
 * Prints a range of a byte array as a hex dump, one line for every sixteen bytes, with unprintable
 * bytes shown as dots.
 */
import { as3 } from '../../../kernel/class';
import { RangeError } from '../../../kernel/errors';
import type { ByteArray } from '../ByteArray';

const BYTES_PER_LINE = 16;
/**
 * A full line without prefix fills this exactly: 8 index digits, 2 blanks, 32 value digits and 20
 * blanks between and after the values. Shorter lines are padded to it, so the characters line up.
 */
const TEXT_COLUMN = 62;

const hex = (value: number, digits: number): string => value.toString(16).padStart(digits, '0');

export class HexUtils {
  static {
    as3(this, 'flash.__native.utils::HexUtils');
  }

  static useUpperCase = false;

  /** Bytes [start, end) in lines of sixteen: index, values, characters. */
  static dumpByteArray(bytes: ByteArray, start: uint = 0, end: int = -1, prefix: string = ''): string {
    const length = bytes.length;
    if (end === -1) end = length;
    // A start equal to the length is allowed and gives an empty dump.
    if (start < 0 || start > length) throw new RangeError('Start Index Is Out of Bounds');
    if (end < start || end > length) throw new RangeError('End Index Is Out of Bounds');
    let dump = '';
    for (let at = start; at < end; at += BYTES_PER_LINE) {
      const line = Array.from(bytes.__data(at, Math.min(at + BYTES_PER_LINE, end)));
      const values = line.map((byte, column) => hex(byte, 2) + (column % 4 === 3 ? '  ' : ' ')).join('');
      const text = line.map(byte => (byte >= 32 && byte <= 126 ? String.fromCharCode(byte) : '.')).join('');
      dump += `${`${prefix}${hex(at, 8)}  ${values}`.padEnd(TEXT_COLUMN)}${text}\n`;
    }
    return HexUtils.useUpperCase ? dump.toUpperCase() : dump;
  }
}
