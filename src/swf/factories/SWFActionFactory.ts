/*
 * Picks the class for an action by its code from a map that is built once, when the module loads.
 */
import { as3 } from '../../kernel/class';
import { ActionConstantPool } from '../avm1/ActionConstantPool';
import { ActionGetURL2 } from '../avm1/ActionGetURL2';
import { ActionPush } from '../avm1/ActionPush';
import { actionTable, type ActionClass } from '../avm1/actionTable';
import { ActionTry } from '../avm1/ActionTry';
import { ActionUnknown } from '../avm1/ActionUnknown';
import { ActionWith } from '../avm1/ActionWith';
import { ActionDefineFunction, ActionDefineFunction2 } from '../avm1/functionActions';
import type { IAction } from '../avm1/IAction';

const classes: readonly ActionClass[] = [
  ...actionTable,
  ActionConstantPool,
  ActionDefineFunction,
  ActionDefineFunction2,
  ActionGetURL2,
  ActionPush,
  ActionTry,
  ActionWith,
];
/**
 * If two classes had the same `CODE`, the later one in the list would win.
 */
const byCode = new Map(classes.map(cls => [cls.CODE, cls]));

export class SWFActionFactory {
  static {
    as3(this, 'flash.__native.format.swf.factories::SWFActionFactory');
  }

  static create(code: uint, length: uint, pos: uint): IAction {
    // A code without a class still yields an action. The code is passed on in each case, so an
    // `ActionUnknown` is told which one it stands for.
    return new (byCode.get(code) ?? ActionUnknown)(code, length, pos);
  }
}
