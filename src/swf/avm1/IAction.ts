import { as3interface } from '../../kernel/class';
import type { SWFData } from '../SWFData';
import type { ActionExecutionContext } from './ActionExecutionContext';

/** An instruction of the old scripting machine. It is read, written, copied and printed, never run. */
export interface IAction {
  readonly code: uint;
  /** Bytes of the body. */
  readonly length: uint;
  readonly lengthWithHeader: uint;
  /** Where the action stood in the data that it was read from. */
  readonly pos: uint;
  /** "L1" …; null when no branch leads here. */
  lbl: string | null;
  parse(data: SWFData): void;
  publish(data: SWFData): void;
  clone(): IAction;
  toString(indent?: uint): string;
  toBytecode(indent: uint, context: ActionExecutionContext): string;
}
export const IAction = as3interface<IAction>('flash.__native.format.swf.data.actions::IAction');

/** An action that may go on elsewhere in its list. */
export interface IActionBranch extends IAction {
  /** Distance in bytes, from the end of this action. */
  branchOffset: int;
  /** Index of the target in the list; -1 for the list's end, -2 for neither. */
  branchIndex: int;
}
export const IActionBranch = as3interface<IActionBranch>(
  'flash.__native.format.swf.data.actions::IActionBranch',
  IAction,
);
