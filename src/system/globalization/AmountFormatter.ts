import { hidden, type Accessor } from '../../kernel/class';
import type { MemberRecord } from '../../kernel/record';
import { NationalDigitsType } from './constants';
import { LocaleBound, sharedMembers } from './LocaleBound';
import { numberFormat } from './services';
import { addSettings, type Settings } from './settings';

const NO_BREAK_SPACE = '\u00a0';
const settings = {
  fractionalDigits: ['int', 2],
  useGrouping: ['Boolean', true],
  groupingPattern: ['String', '3;*'],
  digitsType: ['uint', NationalDigitsType.EUROPEAN],
  decimalSeparator: ['String'],
  groupingSeparator: ['String', NO_BREAK_SPACE],
  negativeSymbol: ['String', '-'],
  leadingZero: ['Boolean', true],
  trailingZeros: ['Boolean', true],
} satisfies Settings;

/**
 * What formatters of numbers and currencies share. How a number looks is up to the locale: beside `fractionalDigits` and
 * `useGrouping`, the settings are only kept for those who read them.
 */
export abstract class AmountFormatter extends LocaleBound {
  static {
    addSettings(this, settings);
    const accessors = Object.fromEntries(Object.entries(settings).map(([name, [type]]) => [name, type]));
    const declared = { ...sharedMembers, accessors: { ...sharedMembers.accessors, ...accessors } };
    hidden(this, '__declares', declared satisfies MemberRecord);
  }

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
    this.decimalSeparator = partOf(numberFormat(this.__actualLocaleIDName, {}).formatToParts(0.5), 'decimal');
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
