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

/** The actions as lines: numbered records, or bytecode with labels where the flags ask for it. */
export function printActions(
  { _actions, labelCount }: ActionList,
  flags: uint,
  { indent, bytecode = indent, end = bytecode }: { indent: uint; bytecode?: uint; end?: uint },
): string {
  const line = (blanks: uint, text: string): string => `\n${' '.repeat(blanks)}${text}`;
  if (!(flags & SWF_TEXT_FLAGS.AVM1_BYTECODE))
    return _actions.map((action, i) => line(indent, `[${i}] ${action.toString(indent)}`)).join('');
  const context = new ActionExecutionContext(_actions, [], labelCount);
  const text = _actions.map(action => line(bytecode, action.toBytecode(bytecode, context))).join('');
  return context.endLabel === null ? text : text + line(end, `${context.endLabel}:`);
}
