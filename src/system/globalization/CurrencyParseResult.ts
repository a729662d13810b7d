/*
 * Holds the outcome of CurrencyFormatter.parse, set once by the constructor and read through
 * getters.
 */
import { as3 } from '../../kernel/class';
import { as } from '../../kernel/types';
import { tagsOf } from './LocaleBound';

/** An amount found in a text, and the code of its currency. */
export class CurrencyParseResult {
  static {
    as3(this, 'flash.globalization::CurrencyParseResult', { final: true, meta: tagsOf('CurrencyParseResult') });
  }

  private readonly __value: number;
  private readonly __symbol: string | null;

  /**
   * The defaults stand for failure: parse calls this without arguments when it finds no usable
   * amount, which gives NaN and an empty code.
   */
  constructor(value: number = NaN, symbol: string = '') {
    this.__value = Number(value);
    this.__symbol = as(symbol, String);
  }

  get value(): number {
    return this.__value;
  }

  get currencyString(): string | null {
    return this.__symbol;
  }
}
