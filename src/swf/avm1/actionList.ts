import type { Part } from '../layout';
import { listToEnd } from '../parts';
import { SWF_TEXT_FLAGS } from '../textFlags';
import { Action } from './Action';
import { ActionExecutionContext } from './ActionExecutionContext';
import type { IAction } from './IAction';

interface ActionList {
  _actions: IAction[];
  /** Branches that lead to an action of the list. */
  labelCount: uint;
}

const actions = listToEnd(
  '_actions',
  data => data.readACTIONRECORD(),
  (data, action: IAction) => data.writeACTIONRECORD(action),
);

/** Actions up to a zero, in `_actions`; `labelCount` comes from them and is not copied. */
export const actionList: Part<ActionList> = {
  ...(actions as Part<ActionList>),
  read(record, data, variant, version) {
    actions.read(record, data, variant, version);
    record.labelCount = Action.resolveOffsets(record._actions);
  },
};

const line = (blanks: uint, text: string): string => `\n${' '.repeat(blanks)}${text}`;

/** A line for each action, with its index. */
export const summaryLines = (actions: readonly (IAction | null)[], indent: uint): string =>
  actions.map((action, i) => (action ? line(indent, `[${i}] ${action.toString(indent)}`) : '')).join('');

/** A line for each instruction and label; `end` is where a label behind the last action stands. */
export function bytecodeLines(context: ActionExecutionContext, indent: uint, end: uint = indent): string {
  const { actions, endLabel } = context;
  const text = actions.map(action => (action ? line(indent, action.toBytecode(indent, context)) : '')).join('');
  return endLabel === null ? text : text + line(end, `${endLabel}:`);
}

/** The actions as lines: numbered records, or bytecode with labels where the flags ask for it. */
export function printActions(
  { _actions, labelCount }: ActionList,
  flags: uint,
  { indent, bytecode = indent, end = bytecode }: { indent: uint; bytecode?: uint; end?: uint },
): string {
  return flags & SWF_TEXT_FLAGS.AVM1_BYTECODE
    ? bytecodeLines(new ActionExecutionContext(_actions, [], labelCount), bytecode, end)
    : summaryLines(_actions, indent);
}
