/*
 * Reads a flag byte that tells how a request is sent and what it loads into, and prints it in two
 * forms. Both forms get the method's name from one lookup, which throws for the one value without
 * a name, whereas reading and writing accept it.
 */
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { byte } from '../parts';
import { action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';

const methods = ['None', 'GET', 'POST'];

export class ActionGetURL2 extends action([
  byte({ loadTargetFlag: 0x02, loadVariablesFlag: 0x01 }, { sendVarsMethod: 0xc0, reserved: 0x3c }),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf4::ActionGetURL2', { constants: { CODE: 0x9a } });
  }
  declare static readonly CODE: uint;

  sendVarsMethodToString(): string {
    // The mask 0xc0 leaves two bits, so the index runs from 0 to 3. Byte 0xbe gives 2, which is
    // POST; 0xc0 gives 3, which is beyond the list.
    const method = methods[this.sendVarsMethod];
    if (method === undefined) throw new Error('sendVarsMethod is only defined for values of 0, 1, and 2.');
    return method;
  }

  override toString(indent: uint = 0): string {
    const { sendVarsMethod, reserved, loadTargetFlag, loadVariablesFlag } = this;
    return (
      `[ActionGetURL2] SendVarsMethod: ${sendVarsMethod} (${this.sendVarsMethodToString()}), Reserved: ${reserved}, ` +
      `LoadTargetFlag: ${loadTargetFlag}, LoadVariablesFlag: ${loadVariablesFlag}`
    );
  }

  override toBytecode(indent: uint, context: ActionExecutionContext): string {
    const target = this.loadTargetFlag ? 'sprite' : 'window';
    const variables = this.loadVariablesFlag ? 'yes' : 'no';
    const method = this.sendVarsMethodToString();
    return `${this.toBytecodeLabel(indent)}getUrl2 (method: ${method}, target: ${target}, variables: ${variables})`;
  }
}
