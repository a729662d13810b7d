import { as3 } from '../../kernel/class';
import { is } from '../../kernel/types';
import { IActionBranch, type IAction } from './IAction';

/** What is known while a list of actions is printed. */
export class ActionExecutionContext {
  static {
    as3(this, 'flash.__native.format.swf.data.actions::ActionExecutionContext');
  }

  /** The label behind the last action; null when no branch leads there. */
  endLabel: string | null;

  constructor(
    readonly actions: readonly (IAction | null)[],
    /** The constants in force. Actions that define constants refill it. */
    readonly cpool: string[],
    public labelCount: uint,
  ) {
    const leadsToEnd = actions.some(action => is(action, IActionBranch) && action.branchIndex === -1);
    this.endLabel = leadsToEnd ? `L${labelCount + 1}` : null;
  }
}
