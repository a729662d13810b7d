import type { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { is } from '../../kernel/types';
import { describe, Described, type DescribedClass, type Part } from '../layout';
import { bufferLike } from '../parts';
import type { SWFData } from '../SWFData';
import type { ActionExecutionContext } from './ActionExecutionContext';
import { IAction, IActionBranch } from './IAction';

/** What the length of a record can tell. */
const LONGEST_BODY = 0xffff;

/** The base of all actions. Those with a body describe it: `class ActionPush extends action([…])`. */
export class Action extends Described implements IAction {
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
    super();
    this._length = length;
  }

  get length(): uint {
    return this._length;
  }

  get lengthWithHeader(): uint {
    return this._length + (this.code >= 0x80 ? 3 : 1);
  }

  parse(data: SWFData): void {
    this.__read(data, 1, 0);
  }

  publish(data: SWFData): void {
    if (!this.__parts.length) {
      this.write(data);
      return;
    }
    const body = bufferLike(data);
    this.__write(body, 1, 0);
    this.write(data, body);
  }

  /** Writes the record whole or not at all; only codes from 0x80 on have a body. */
  protected write(data: SWFData, body: ByteArray | null = null): void {
    const length = this.code >= 0x80 && body ? body.length : 0;
    if (length > LONGEST_BODY)
      throw new Error(`Action 0x${this.code.toString(16)}: a body of ${length} bytes; at most ${LONGEST_BODY} fit.`);
    this._length = length;
    data.writeUI8(this.code);
    if (this.code < 0x80) return;
    data.writeUI16(length);
    if (length) data.writeBytes(body!);
  }

  /** Without a label. The copy of an action without a body only knows its code. */
  override clone(): this {
    const cls = this.__parts.length ? (this.constructor as typeof Action) : Action;
    return this.__copyTo(new cls(this.code, this._length, this.pos) as this);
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

  /**
   * Finds the targets of all branches, labels them and counts the branches that have one. Blocks within actions can hold
   * empty entries.
   */
  static resolveOffsets(actions: readonly (IAction | null)[]): uint {
    const indexes = new Map<uint, int>();
    let end = 0;
    let lastIndex = -1;
    actions.forEach((action, index) => {
      if (!action) return;
      indexes.set(action.pos, index);
      end = action.pos + action.lengthWithHeader;
      lastIndex = index;
    });
    // Each of the empty entries behind the last action is a byte, from which nothing but the end follows.
    const lastEnd = end + actions.length - 1 - lastIndex;
    let count = 0;
    for (const action of actions) {
      if (!is(action, IActionBranch)) continue;
      const target = (action.pos + action.lengthWithHeader + action.branchOffset) >>> 0;
      const index = indexes.get(target);
      action.branchIndex = index ?? (target >= end && target <= lastEnd ? -1 : -2);
      if (index === undefined) continue;
      actions[index]!.lbl = 'L';
      count++;
    }
    let number = 0;
    for (const action of actions) if (action && action.lbl !== null) action.lbl = `L${++number}`;
    return count;
  }
}

/** A class of actions to extend, whose body these parts describe. */
export const action = <const P extends readonly Part<any>[]>(parts: P): DescribedClass<typeof Action, P> =>
  describe(Action, parts);
