import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { is } from '../../kernel/types';
import type { SWFData } from '../SWFData';
import type { ActionExecutionContext } from './ActionExecutionContext';
import { IAction, IActionBranch } from './IAction';

export class Action implements IAction {
  static {
    as3(this, 'flash.__native.format.swf.data.actions::Action', { implements: [IAction] });
  }

  lbl: string | null = null;
  protected _length: uint;

  constructor(
    readonly code: uint,
    length: uint,
    readonly pos: uint,
  ) {
    this._length = length;
  }

  get length(): uint {
    return this._length;
  }

  get lengthWithHeader(): uint {
    return this._length + (this.code >= 0x80 ? 3 : 1);
  }

  parse(data: SWFData): void {}

  publish(data: SWFData): void {
    this.write(data);
  }

  /** Writes the record; only codes from 0x80 on have a body. */
  protected write(data: SWFData, body: SWFData | null = null): void {
    data.writeUI8(this.code);
    this._length = this.code >= 0x80 && body ? body.length : 0;
    if (this.code < 0x80) return;
    if (!body || this._length === 0) throw new Error('Action body null or empty.');
    data.writeUI16(this._length);
    data.writeBytes(body);
  }

  clone(): IAction {
    return new Action(this.code, this._length, this.pos);
  }

  toString(indent: uint = 0): string {
    return `[Action] Code: ${this.code.toString(16)}, Length: ${this._length}`;
  }

  toBytecode(indent: uint, context: ActionExecutionContext): string {
    return `${this.toBytecodeLabel(indent)}unknown (0x${this.code.toString(16)})`;
  }

  /** A label stands on a line of its own, before that of its action. */
  toBytecodeLabel(indent: uint): string {
    return this.lbl === null ? '  ' : `${this.lbl}:\n${' '.repeat(indent + 2)}`;
  }

  /** Finds the targets of all branches, labels them and counts the branches that have one. */
  static resolveOffsets(actions: readonly IAction[]): uint {
    const indexes = new Map<uint, int>(actions.map((action, index) => [action.pos, index]));
    const last = actions[actions.length - 1];
    let count = 0;
    for (const action of actions) {
      if (!is(action, IActionBranch)) continue;
      const target = (action.pos + action.lengthWithHeader + action.branchOffset) >>> 0;
      const index = indexes.get(target);
      action.branchIndex = index ?? (target === last!.pos + last!.lengthWithHeader ? -1 : -2);
      if (index === undefined) continue;
      actions[index]!.lbl = 'L';
      count++;
    }
    let number = 0;
    for (const action of actions) if (action.lbl !== null) action.lbl = `L${++number}`;
    return count;
  }
}
