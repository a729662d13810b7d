/** Lists of actions within an action: the bodies of functions, With and Try. */
import { Error } from '../../kernel/errors';
import type { Member } from '../layout';
import { bufferLike } from '../parts';
import type { SWFData } from '../SWFData';
import { Action } from './Action';
import { ActionExecutionContext } from './ActionExecutionContext';
import { bytecodeLines } from './actionList';
import type { IAction } from './IAction';

/** A zero byte within a block ends nothing: it is an entry without an action. */
export type Block = (IAction | null)[];

/** The members of an action that hold a block and the number of branches to its actions. */
export interface BlockMembers<B extends string = string, L extends string = string> {
  readonly actions: B;
  readonly labelCount: L;
}
export type Blocks<M extends BlockMembers> = Record<M['actions'], Block> & Record<M['labelCount'], uint>;

export const blockMembers = ({ actions, labelCount }: BlockMembers): Member[] => [
  { name: actions, type: 'Array', make: () => [], copy: (block: Block) => block.map(item => item && item.clone()) },
  { name: labelCount, type: 'uint', initial: 0, copy: () => 0 },
];

/** Compilers nest a few; a small damaged movie could nest thousands, too many for the stack. */
const DEEPEST = 64;

// The blocks that are being read, each within the one before: how many, and where the innermost ends.
let depth = 0;
let innermostEnd = Infinity;

/** Fills the members from as many bytes, but not beyond the block around this one. */
export function readBlock(record: any, { actions, labelCount }: BlockMembers, data: SWFData, size: uint): void {
  if (depth === DEEPEST)
    throw new Error(`Byte ${data.position}: more than ${DEEPEST} blocks of actions in each other.`);
  const outerEnd = innermostEnd;
  const end = (innermostEnd = Math.min(data.position + size, outerEnd, data.tagEnd));
  const block: Block = [];
  depth++;
  try {
    while (data.position < end) block.push(data.readACTIONRECORD());
  } finally {
    depth--;
    innermostEnd = outerEnd;
  }
  record[actions] = block;
  record[labelCount] = Action.resolveOffsets(block);
}

/** A block's bytes, in a buffer of the same kind as `data`. */
export function blockBytes(data: SWFData, block: Block): SWFData {
  const bytes = bufferLike(data);
  for (const action of block)
    if (action) bytes.writeACTIONRECORD(action);
    else bytes.writeUI8(0);
  return bytes;
}

/** A block as bytecode, up to its closing brace. `context` is that of the list around it, whose constants it begins with. */
export function printBlock(
  record: any,
  { actions, labelCount }: BlockMembers,
  indent: uint,
  context: ActionExecutionContext,
): string {
  const own = new ActionExecutionContext(record[actions], context.cpool.slice(), record[labelCount]);
  return `${bytecodeLines(own, indent + 4)}\n${' '.repeat(indent + 2)}}`;
}
