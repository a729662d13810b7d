import { as3 } from '../../kernel/class';
import { ActionUnknown } from '../avm1/ActionUnknown';
import type { IAction } from '../avm1/IAction';

export class SWFActionFactory {
  static {
    as3(this, 'flash.__native.format.swf.factories::SWFActionFactory');
  }

  static create(code: uint, length: uint, pos: uint): IAction {
    return new ActionUnknown(code, length, pos);
  }
}
