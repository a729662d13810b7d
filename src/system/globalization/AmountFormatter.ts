import type { Accessor } from '../../kernel/class';
import { NationalDigitsType } from './constants';
import { LocaleBound } from './LocaleBound';
import { numberFormat } from './services';

/**
 * What formatters of numbers and currencies share. How a number looks is up to the locale: beside `fractionalDigits` and
 * `useGrouping`, the settings are only kept for those who read them.
 */
export abstract class AmountFormatter extends LocaleBound {
  protected __decimalSeparator: string | null;
  protected __digitsType: uint = NationalDigitsType.EUROPEAN;
  protected __fractionalDigits: int = 2;
  protected __groupingPattern: string | null = '3;*';
  protected __groupingSeparator: string | null = '\u00a0';
  protected __leadingZero: boolean = true;
  protected __negativeSymbol: string | null = '-';
  protected __trailingZeros: boolean = true;
  protected __useGrouping: boolean = true;

  declare fractionalDigits: Accessor<int>;
  declare useGrouping: Accessor<boolean>;
  declare groupingPattern: Accessor<string | null>;
  declare digitsType: Accessor<uint>;
  declare decimalSeparator: Accessor<string | null>;
  declare groupingSeparator: Accessor<string | null>;
  declare negativeSymbol: Accessor<string | null>;
  declare leadingZero: Accessor<boolean>;
  declare trailingZeros: Accessor<boolean>;

  constructor(requestedLocaleIDName: string | null) {
    super(requestedLocaleIDName);
    this.__decimalSeparator = partOf(numberFormat(this.__actualLocaleIDName, {}).formatToParts(0.5), 'decimal');
  }

  /** @internal */
  __getNativeOptions(): Intl.NumberFormatOptions {
    const { fractionalDigits, useGrouping } = this;
    return { minimumFractionDigits: fractionalDigits, maximumFractionDigits: fractionalDigits, useGrouping };
  }
}

export const partOf = (parts: readonly Intl.NumberFormatPart[], type: string): string =>
  parts.find(part => part.type === type)?.value ?? '';

export interface Amount {
  value: number;
  start: int;
  end: int;
}

/** The first amount in a text: digits, perhaps a separator, perhaps more digits. Throws where there is none. */
export function findAmount(text: string | null): Amount {
  const found = /\d+(?:[.,\s]\d*)?/.exec(text!)!;
  const [amount] = found;
  const value = Number(amount.replace(/\s/, '').replace(',', '.'));
  return { value, start: found.index, end: found.index + amount.length };
}
