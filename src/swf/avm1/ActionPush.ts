/*
 * Reads typed values one after another until the record's length is used up, as no count is
 * stored, and writes them back the same way. Each value knows its own type and text; constants are
 * looked up in the context's pool while bytecode is printed, so the order of printing matters.
 */
import { as3 } from '../../kernel/class';
import type { Part } from '../layout';
import { action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';
import type { SWFActionValue } from './SWFActionValue';

/** Values that fill the record. */
const values: Part<{ values: SWFActionValue[] }> = {
  read(record, data) {
    const outerEnd = data.enterTag(record.length);
    const end = data.tagEnd;
    const found: SWFActionValue[] = [];
    try {
      while (data.position < end) found.push(data.readACTIONVALUE());
    } finally {
      // Also restored when a value throws, so that the limit of this record does not stay in force
      // for the data around it.
      data.tagEnd = outerEnd;
    }
    // The last value of a damaged record can reach into the next one.
    data.position = end;
    record.values = found;
  },
  write(record, data) {
    for (const value of record.values) data.writeACTIONVALUE(value);
  },
  members: [
    { name: 'values', type: 'Array', make: () => [], copy: (list: SWFActionValue[]) => list.map(item => item.clone()) },
  ],
};

export class ActionPush extends action([values]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf4::ActionPush', { constants: { CODE: 0x96 } });
  }
  declare static readonly CODE: uint;

  override toString(indent: uint = 0): string {
    return `[ActionPush] ${this.values.join(', ')}`;
  }

  override toBytecode(indent: uint, { cpool }: ActionExecutionContext): string {
    const lines = this.values.map(value => `push ${value.toBytecodeString(cpool)}`);
    return this.toBytecodeLabel(indent) + lines.join(`\n${' '.repeat(indent + 2)}`);
  }
}
