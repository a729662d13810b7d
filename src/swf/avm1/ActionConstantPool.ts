/*
 * Holds the numbered texts of a script and prints them, one line each, behind either the class
 * name or the instruction. Printing as bytecode also changes shared state: the context's cpool
 * gets these texts, so pushes printed later look their numbers up here.
 */
import { StringUtils } from '../../core/utils/text/StringUtils';
import { as3 } from '../../kernel/class';
import { text, ui16 } from '../codecs';
import { list } from '../parts';
import { action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';

/** Texts that the values behind it name by number. */
export class ActionConstantPool extends action([list('constants', ui16, text)]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf5::ActionConstantPool', { constants: { CODE: 0x88 } });
  }
  declare static readonly CODE: uint;

  private lines(indent: uint): string {
    const line = (constant: string | null, i: int): string =>
      `\n${' '.repeat(indent + 4)}${i}: ${StringUtils.simpleEscape(constant ?? '')}`;
    return this.constants.map(line).join('');
  }

  override toString(indent: uint = 0): string {
    return `[ActionConstantPool] Values: ${this.constants.length}${this.lines(indent)}`;
  }

  /** From here on the context has these constants. */
  override toBytecode(indent: uint, { cpool }: ActionExecutionContext): string {
    // Emptied in place, because the context's cpool cannot be replaced. After a pool of a and b,
    // one of only c leaves index 1 without a text.
    cpool.length = 0;
    for (const constant of this.constants) cpool.push(constant ?? '');
    return `${this.toBytecodeLabel(indent)}constantPool${this.lines(indent)}`;
  }
}
