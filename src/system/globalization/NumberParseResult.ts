/*
 * Holds a parsed number with its span in the text, and makes sure that a result without a number
 * has no span either.
 */
import { as3 } from '../../kernel/class';
import { tagsOf } from './LocaleBound';

/**
 * The largest signed 32-bit integer, which passes through "| 0" unchanged.
 */
const NOWHERE = 0x7fffffff;

/** A number found in a text, and where it stands there. */
export class NumberParseResult {
  static {
    as3(this, 'flash.globalization::NumberParseResult', { final: true, meta: tagsOf('NumberParseResult') });
  }

  private readonly __value: number;
  private readonly __startIndex: int;
  private readonly __endIndex: int;

  constructor(value: number = NaN, startIndex: int = NOWHERE, endIndex: int = NOWHERE) {
    this.__value = Number(value);
    // Positions given along with NaN are dropped. Infinity does count as a number, so a run of
    // digits too long for a double keeps its span.
    const isNumber = !isNaN(this.__value);
    this.__startIndex = isNumber ? startIndex | 0 : NOWHERE;
    this.__endIndex = isNumber ? endIndex | 0 : NOWHERE;
  }

  get value(): number {
    return this.__value;
  }

  get startIndex(): int {
    return this.__startIndex;
  }

  /** Behind the last character. */
  get endIndex(): int {
    return this.__endIndex;
  }
}
