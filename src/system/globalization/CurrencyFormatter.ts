/*
 * Turns amounts into text with a currency and reads such text back. The constructor derives a code
 * from the region of the actual locale and asks Intl for its symbol; setCurrency replaces both.
 * Formatting lays the current code over the options of the base class and lets errors out to the
 * caller. Parsing runs inside __guard instead, so trouble there ends in an empty result and a
 * changed status.
 */
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { as } from '../../kernel/types';
import { AmountFormatter, findAmount, partOf } from './AmountFormatter';
import { currencyOf, isCurrency } from './currencies';
import { CurrencyParseResult } from './CurrencyParseResult';
import { supportedBy, tagsOf } from './LocaleBound';
import { numberFormat } from './services';

/** Writes amounts of money as people of a locale do, at first in the currency of its region. */
export class CurrencyFormatter extends AmountFormatter {
  static {
    as3(this, 'flash.globalization::CurrencyFormatter', {
      final: true,
      lazy: { sSupportedLocales: () => supportedBy(Intl.NumberFormat) },
      meta: tagsOf('CurrencyFormatter'),
    });
    addAccessors(this, { prefix: '__' });
  }

  protected __positiveCurrencyFormat: uint = 0;
  protected __negativeCurrencyFormat: uint = 0;

  /**
   * With declare no field is emitted, so nothing on the instance can hide an accessor of the same
   * name.
   */
  declare negativeCurrencyFormat: Accessor<uint>;
  declare positiveCurrencyFormat: Accessor<uint>;

  private __currencyISOCode: string | null;
  private __currencySymbol: string | null;

  constructor(requestedLocaleIDName: string) {
    super(requestedLocaleIDName);
    const currency = CurrencyFormatter.__getCurrencyISOCode(this.__actualLocaleIDName);
    this.__currencyISOCode = currency;
    const parts = numberFormat(this.__actualLocaleIDName, { style: 'currency', currency }).formatToParts(0);
    // Dots, commas, digits and blanks are dropped from the symbol, so a Danish "kr." is kept as
    // "kr".
    this.__currencySymbol = partOf(parts, 'currency').replace(/[\d.,\s]/g, '');
  }

  get currencyISOCode(): string | null {
    return this.__currencyISOCode;
  }

  get currencySymbol(): string | null {
    return this.__currencySymbol;
  }

  /**
   * The code decides what format writes, while the symbol is merely handed back by currencySymbol.
   * After setCurrency('EUR', 'euros') an en-US formatter still writes €5.00.
   */
  setCurrency(currencyISOCode: string, currencySymbol: string): void {
    this.__currencyISOCode = as(currencyISOCode, String);
    this.__currencySymbol = as(currencySymbol, String);
  }

  /** With the currency's code, or with the symbol that the locale has for it. */
  format(value: number, withCurrencySymbol: boolean = false): string {
    const options = { ...this.__getNativeOptions(), currencyDisplay: withCurrencySymbol ? 'symbol' : 'code' } as const;
    return numberFormat(this.__actualLocaleIDName, options).format(Number(value));
  }

  formattingWithCurrencySymbolIsSafe(requestedISOCode: string): boolean {
    const code = as(requestedISOCode, String);
    return this.parse(code!).currencyString === code;
  }

  /** The first amount in a text, with the code before or behind it. */
  parse(inputString: string): CurrencyParseResult {
    const text = as(inputString, String);
    return this.__guard(
      () => {
        const { value, start, end } = findAmount(text);
        // In "1,234.56 USD" the amount ends after 1,234, which leaves ".56USD" behind it. That is
        // no code, so the whole parse fails.
        const [before, behind] = [text!.slice(0, start), text!.slice(end)].map(part => part.replace(/\s/g, ''));
        // Text before the amount wins, and what stands behind it is then ignored. With nothing on
        // either side the currency is '' and skips the check.
        const currency = before! || behind!;
        // Caught by __guard, so the caller sees NaN and a status, not this error.
        if (currency && !isCurrency(currency)) throw new Error(`"${currency}" is no currency's code.`);
        return new CurrencyParseResult(value, currency);
      },
      () => new CurrencyParseResult(),
    );
  }

  /** @internal */
  override __getNativeOptions(): Intl.NumberFormatOptions {
    // The base options are spread first so that style and currency win over them.
    return { ...super.__getNativeOptions(), style: 'currency', currency: this.__currencyISOCode! };
  }

  /** @internal */
  static __getCurrencyISOCode(locale: string): string {
    // "en-US" gives "US". Without a hyphen indexOf is -1, and the whole id is looked up.
    return currencyOf(locale.slice(locale.indexOf('-') + 1));
  }
}
