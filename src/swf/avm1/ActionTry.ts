/*
 * Stores up to three blocks of actions, with a register or a name for what is caught, and prints
 * the blocks that have actions. The flag byte is read first, since its register flag decides which
 * form the target has; then come three sizes, the target and the blocks. One table of field names
 * drives reading, writing and printing.
 */
import { as3 } from '../../kernel/class';
import { text, ui8 } from '../codecs';
import type { Part } from '../layout';
import { byte, group, when } from '../parts';
import { action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';
import { summaryLines } from './actionList';
import { blockBytes, blockMembers, printBlock, readBlock, type Blocks } from './blocks';

/** In the order in which they are stored and printed. */
const blocks = [
  { name: 'Try', actions: 'tryBody', labelCount: 'labelCountTry' },
  { name: 'Catch', actions: 'catchBody', labelCount: 'labelCountCatch' },
  { name: 'Finally', actions: 'finallyBody', labelCount: 'labelCountFinally' },
] as const;

/** Where the caught value goes. */
const target = group(
  when(({ catchInRegisterFlag }) => catchInRegisterFlag, ui8('catchRegister')),
  when(({ catchInRegisterFlag }) => !catchInRegisterFlag, text('catchName')),
);

/** The sizes of the blocks, the target, the blocks. */
const targetAndBlocks: Part<Blocks<(typeof blocks)[number]> & { catchRegister: number; catchName: string | null }> = {
  read(record, data, variant, version) {
    // All three sizes are taken even when a block is empty or its flag is clear; they stand ahead
    // of the target and so must be kept until the blocks are reached.
    const sizes = blocks.map(() => data.readUI16());
    target.read(record, data, variant, version);
    blocks.forEach((block, i) => readBlock(record, block, data, sizes[i]!));
  },
  write(record, data, variant, version) {
    // Each block becomes bytes before this part writes anything, because its size goes ahead of it
    // and is not known sooner.
    const bytes = blocks.map(({ actions }) => blockBytes(data, record[actions]));
    for (const { length } of bytes) data.writeUI16(length);
    target.write(record, data, variant, version);
    for (const block of bytes) data.writeBytes(block);
  },
  members: [...target.members, ...blocks.flatMap(blockMembers)],
};

export class ActionTry extends action([
  byte({ catchInRegisterFlag: 0x04, finallyBlockFlag: 0x02, catchBlockFlag: 0x01 }),
  targetAndBlocks,
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf7::ActionTry', { constants: { CODE: 0x8f } });
  }
  declare static readonly CODE: uint;

  override toString(indent: uint = 0): string {
    const target = this.catchInRegisterFlag ? `Register: ${this.catchRegister}` : `Name: ${this.catchName}`;
    // Goes by the actions, not by the flags: a block with its flag set but nothing in it is left
    // out, here and in the bytecode.
    const texts = blocks
      .filter(({ actions }) => this[actions].length)
      .map(({ name, actions }) => `\n${' '.repeat(indent + 2)}${name}:${summaryLines(this[actions], indent + 4)}`);
    return `[ActionTry] ${target}${texts.join('')}`;
  }

  override toBytecode(indent: uint, context: ActionExecutionContext): string {
    const target = this.catchInRegisterFlag ? `$${this.catchRegister}` : this.catchName;
    const openers = { Try: 'try {', Catch: `catch(${target}) {`, Finally: 'finally {' };
    const texts = blocks
      .filter(({ actions }) => this[actions].length)
      .map(block => openers[block.name] + printBlock(this, block, indent, context));
    return this.toBytecodeLabel(indent) + texts.join(`\n${' '.repeat(indent + 2)}`);
  }
}
