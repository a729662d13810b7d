/*
 * Stores a list of actions behind a 16-bit size and prints it as an indented block. The shared
 * block functions do the work; the constant here only tells them which two fields to use.
 */
import { as3 } from '../../kernel/class';
import type { Part } from '../layout';
import { action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';
import { summaryLines } from './actionList';
import { blockBytes, blockMembers, printBlock, readBlock, type Blocks } from './blocks';

const body = { actions: 'withBody', labelCount: 'labelCount' } as const;

/** A block behind its size. Some compilers leave it out of the record's length. */
const sizedBlock: Part<Blocks<typeof body>> = {
  // The size is read before the block starts. One that reaches beyond the enclosing block is cut
  // to it: an inner size of 255 ends where the outer With ends.
  read: (record, data) => readBlock(record, body, data, data.readUI16()),
  write(record, data) {
    const bytes = blockBytes(data, record.withBody);
    data.writeUI16(bytes.length);
    data.writeBytes(bytes);
  },
  members: blockMembers(body),
};

export class ActionWith extends action([sizedBlock]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf5::ActionWith', { constants: { CODE: 0x94 } });
  }
  declare static readonly CODE: uint;

  override toString(indent: uint = 0): string {
    return `[ActionWith]${summaryLines(this.withBody, indent + 4)}`;
  }

  override toBytecode(indent: uint, context: ActionExecutionContext): string {
    return `${this.toBytecodeLabel(indent)}with {${printBlock(this, body, indent, context)}`;
  }
}
