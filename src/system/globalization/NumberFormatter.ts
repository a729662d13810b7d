/*
 * Writes numbers by the rules of the actual locale and finds the first number in a text. The
 * format methods differ only in how they coerce their argument before the shared __format, which
 * lets Intl's errors through and leaves the status as it was. Parsing goes through __guard, so it
 * answers with NaN and a status instead of throwing.
 */
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { as } from '../../kernel/types';
import { AmountFormatter, findAmount } from './AmountFormatter';
import { supportedBy, tagsOf } from './LocaleBound';
import { NumberParseResult } from './NumberParseResult';
import { numberFormat } from './services';

/** Writes numbers as people of a locale do. */
export class NumberFormatter extends AmountFormatter {
  static {
    as3(this, 'flash.globalization::NumberFormatter', {
      final: true,
      lazy: { sSupportedLocales: () => supportedBy(Intl.NumberFormat) },
      meta: tagsOf('NumberFormatter'),
    });
    addAccessors(this, { prefix: '__' });
  }

  protected __negativeNumberFormat: uint = 1;

  declare negativeNumberFormat: Accessor<uint>;

  constructor(requestedLocaleIDName: string) {
    super(requestedLocaleIDName);
  }

  /** The first number in a text, without its sign. */
  parse(parseString: string): NumberParseResult {
    return this.__guard(
      () => {
        const { value, start, end } = findAmount(as(parseString, String));
        return new NumberParseResult(value, start, end);
      },
      () => new NumberParseResult(),
    );
  }

  /**
   * Changes lastOperationStatus just as parse does, and gives NaN on failure.
   */
  parseNumber(parseString: string): number {
    return this.parse(parseString).value;
  }

  formatInt(value: int): string {
    // Cuts the fraction off and wraps to 32 bits: -2.9 is written as -2.
    return this.__format(value | 0);
  }

  formatUint(value: uint): string {
    // Wraps into the unsigned range, so -1 becomes 4294967295.
    return this.__format(value >>> 0);
  }

  formatNumber(value: number): string {
    return this.__format(Number(value));
  }

  private __format(value: number): string {
    return numberFormat(this.__actualLocaleIDName, this.__getNativeOptions()).format(value);
  }
}
