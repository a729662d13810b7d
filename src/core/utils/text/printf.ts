/*
 * Builds a text from a format and a list of values in one pass from left to right. Text between
 * placeholders is copied; a placeholder is read piece by piece, its letter picks a conversion, and
 * the unpadded result gets its sign and padding last. The reading methods share one position in
 * the format, so their order is the grammar. A faulty placeholder throws a Stop, which ends the
 * pass with the text built so far, while errors raised by a conversion reach the caller.
 */
import { Error, TypeError } from '../../../kernel/errors';
import { trace } from '../../../kernel/log';

/** What a conversion letter makes of a value: the text without its sign, and for signed letters whether it is negative. */
interface Converted {
  text: string;
  signed?: boolean;
  negative?: boolean;
}
type Conversion = (value: any, precision: number | undefined) => Converted;

const textOf = (value: unknown): string =>
  value === null || value === undefined ? Error.throwError(TypeError, 1009) : String(value);

/**
 * Numbers wrap to 32 bits, parsed strings do not: 2147483648 prints as -2147483648, but
 * "2147483648" stays positive.
 */
const integer: Conversion = value => {
  const number = typeof value === 'number' ? value | 0 : parseInt(value);
  return { text: String(Math.abs(number)), signed: true, negative: number < 0 };
};

/**
 * Rounds the absolute value, so halves move away from zero: -2.5 with precision 0 gives "3" and
 * negative, printed as -3.
 */
const fixedPoint: Conversion = (value, precision = 6) => {
  const number = typeof value === 'number' ? value : parseFloat(value);
  const scale = 10 ** precision;
  const rounded = Math.round(Math.abs(number) * scale) / scale;
  // A large precision can overflow the scaling to Infinity or NaN; the unrounded number is used
  // then.
  let text = String(Number.isFinite(rounded) ? rounded : Math.abs(number));
  // Small results would print with an exponent: 1e-7 at precision 7 becomes "0.0000001" here.
  // `toFixed` takes at most 100 digits.
  if (text.includes('e-')) text = rounded.toFixed(Math.min(precision, 100));
  // Zeros are added to plain digits only; "1e+21", "Infinity" and "NaN" stay as they are.
  if (precision > 0 && /^[\d.]+$/.test(text)) {
    const [whole, fraction = ''] = text.split('.');
    text = `${whole}.${fraction.padEnd(precision, '0')}`;
  }
  return { text, signed: true, negative: number < 0 };
};

/**
 * Numbers are read as unsigned 32 bits, so -1 gives "ffffffff" in base 16.
 */
const radix =
  (base: number): Conversion =>
  value => ({ text: (typeof value === 'number' ? value >>> 0 : parseInt(value)).toString(base) });

const upperCase =
  (conversion: Conversion): Conversion =>
  (value, precision) => ({ text: conversion(value, precision).text.toUpperCase() });

const conversions = new Map<string, Conversion>([
  ['s', (value, precision) => ({ text: textOf(value).slice(0, precision) })],
  ['c', value => ({ text: textOf(value).charAt(0) })],
  ['d', integer],
  ['i', integer],
  ['u', value => ({ text: String((typeof value === 'number' ? value : parseInt(value)) >>> 0) })],
  ...'fFeEgG'.split('').map((letter): [string, Conversion] => [letter, fixedPoint]),
  ['x', radix(16)],
  ['X', upperCase(radix(16))],
  ['p', radix(16)],
  ['o', radix(8)],
  ['n', () => ({ text: '' })],
]);

/**
 * Longer alternatives come first: with "h" before "hh", the second "h" of "%hhd" would be taken
 * for the conversion letter.
 */
const LENGTHS = /hh|h|ll|l|L|z|j|t/y;

/** Ends the formatting early; what stands so far is the result. */
class Stop {
  /**
   * An empty message ends the formatting without a trace.
   */
  constructor(readonly message = '') {}
}

class Formatter {
  private result = '';
  private position = 0;
  /** True when the placeholders say which value they want, false when they take them in turn; the first one decides. */
  private indexed: boolean | undefined;
  private taken = 0;

  constructor(
    private readonly format: string,
    private readonly values: readonly unknown[],
  ) {}

  run(): string {
    try {
      for (;;) {
        const percent = this.format.indexOf('%', this.position);
        // A percent sign at the very end is plain text.
        if (percent < 0 || percent === this.format.length - 1) return this.result + this.format.slice(this.position);
        this.result += this.format.slice(this.position, percent);
        this.position = percent + 1;
        this.result += this.read(/%/y) || this.placeholder();
      }
    } catch (thrown) {
      if (!(thrown instanceof Stop)) throw thrown;
      if (thrown.message) trace(thrown.message);
      return this.result;
    }
  }

  private placeholder(): string {
    // This must come before flags and width, or the "2" of "%2$s" would be read as a width.
    const index = this.index('');
    const flags = this.read(/[-+# 0]*/y);
    this.expectMore();
    const width = this.number('width') ?? 0;
    let precision: number | undefined;
    if (this.read(/\./y)) {
      this.expectMore();
      precision = this.number('precision');
      if (precision !== undefined && precision < 0) precision = undefined;
    }
    if (this.read(LENGTHS)) this.expectMore('ERR eof after length');

    const letter = this.format.charAt(this.position++);
    const conversion = conversions.get(letter);
    if (!conversion) throw new Stop(`ERR unknown type: ${letter}`);
    // Counted after width and precision, whose "*" take their values first: "%*d" with 5 and 42
    // pads 42 to five characters.
    const number = index ?? ++this.taken;
    if (number > this.values.length) throw new Stop(`ERR value index out of bounds (${number})`);
    return pad(conversion(this.values[number - 1], precision), width, flags);
  }

  /** A width or precision: digits, or "*" for one of the values. */
  private number(what: string): number | undefined {
    if (this.read(/\*/y)) {
      this.expectMore();
      const index = this.index(` for ${what}`) ?? ++this.taken;
      if (index > this.values.length) throw new Stop(`ERR index out of bounds while parsing ${what}`);
      const number = parseInt(String(this.values[index - 1]));
      if (Number.isNaN(number)) throw new Stop(`ERR NaN while parsing ${what}`);
      return number;
    }
    const digits = this.read(/\d+/y);
    if (!digits) return undefined;
    this.expectMore(`ERR eof while parsing ${what}`);
    return +digits;
  }

  /** Which value is wanted, as in "%2$s", or undefined for the next one. */
  private index(purpose: string): number | undefined {
    // Digits that run up to the end of the format match too, so that a cut-off "%12" is reported
    // as a faulty index.
    const digits = this.read(/\d+(?=\$.|\$?$)/sy);
    if (digits && (this.position + 1 >= this.format.length || +digits === 0))
      throw new Stop(`ERR parsing index${purpose}`);
    this.indexed ??= digits !== '';
    if (this.indexed && !digits) throw new Stop(`ERR: indexed placeholder expected${purpose}`);
    if (!this.indexed && digits) throw new Stop(`ERR: non-indexed placeholder expected${purpose}`);
    if (!digits) return undefined;
    // Steps over the "$", which the pattern looked at but did not take.
    this.position++;
    return +digits;
  }

  /** The text that the pattern matches right here, or the empty one. */
  private read(pattern: RegExp): string {
    // Callers pass sticky patterns, which match at this position or not at all. Setting it on
    // every call also lets patterns be shared.
    pattern.lastIndex = this.position;
    const text = pattern.exec(this.format)?.[0] ?? '';
    this.position += text.length;
    return text;
  }

  private expectMore(message = ''): void {
    if (this.position >= this.format.length) throw new Stop(message);
  }
}

/**
 * A space wins over "+", and "-" over "0". Zeros go between sign and digits: -5 at width 4 becomes
 * "-005".
 */
function pad({ text, signed = false, negative = false }: Converted, width: number, flags: string): string {
  const plus = flags.includes(' ') ? ' ' : flags.includes('+') ? '+' : '';
  const sign = signed ? (negative ? '-' : plus) : '';
  if (flags.includes('-')) return (sign + text).padEnd(width);
  return flags.includes('0') ? sign + text.padStart(width - sign.length, '0') : (sign + text).padStart(width);
}

/** Formats as C's printf does. A faulty placeholder is reported and ends the text. */
export const printf = (format: string, values: readonly unknown[]): string => new Formatter(format, values).run();
