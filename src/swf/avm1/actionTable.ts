/** The actions that differ only in values: a name, a code, fields and texts. */
import { as3, type Interface } from '../../kernel/class';
import { si16, text, ui16, ui8 } from '../codecs';
import type { Members, Part } from '../layout';
import { byte, when } from '../parts';
import { action, type Action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';
import { IActionBranch } from './IAction';

/**
 * What each row below becomes: a class that is built from the code, length and position of a
 * record and also carries its code itself, so that it can be matched to a code without an
 * instance.
 */
export interface ActionClass {
  new (code: uint, length: uint, pos: uint): Action;
  readonly CODE: uint;
}

/** The texts behind the name and in place of the instruction's; without a body both follow from the name. */
interface Texts<A> {
  /**
   * Printed behind the name in brackets, so it need not repeat the name.
   */
  readonly summary: (action: A) => string;
  /**
   * Has to begin with the instruction's name itself, which may differ from the derived one, such
   * as store for ActionStoreRegister.
   */
  readonly bytecode: (action: A, context: ActionExecutionContext) => string;
}

/** "ActionMBCharToAscii" is the instruction mbCharToAscii. */
const instructionOf = (name: string): string =>
  name.replace(/^Action(MB|.)/, (_, capitals: string) => capitals.toLowerCase());

/**
 * Filled by the calls below as the module loads, so it is complete only when the module has run to
 * its end.
 */
export const actionTable: ActionClass[] = [];

/** A class of its own for each row: movies' reflection and the printed names tell them apart. */
function defineAction<const P extends readonly Part<any>[]>(
  version: uint,
  name: string,
  code: uint,
  parts: P,
  texts?: Texts<Action & Members<P>>,
  type?: Interface,
): void {
  // ActionPlay gives play and ActionBitURShift gives bitURShift: only the first letter, or a
  // leading MB, is lowered.
  const instruction = instructionOf(name);
  // The methods see the name, texts and instruction of this call through the closure. The parts
  // are typed loosely here, which is why the texts get this as any; their own types were checked
  // against the parts at the call.
  const cls = class extends action<readonly Part[]>(parts) {
    override toString(indent: uint = 0): string {
      return texts ? `[${name}] ${texts.summary(this as any)}` : `[${name}]`;
    }
    override toBytecode(indent: uint, context: ActionExecutionContext): string {
      // The label comes first, so that it stands ahead of the instruction that a branch leads to.
      return this.toBytecodeLabel(indent) + (texts ? texts.bytecode(this as any, context) : instruction);
    }
  };
  // Adds CODE and the interface at run time. Only the two branches pass an interface, and
  // ActionExecutionContext tells them by it when it looks for one that leads to the end.
  as3(cls, `flash.__native.format.swf.data.actions.swf${version}::${name}`, {
    implements: type && [type],
    constants: { CODE: code },
  });
  actionTable.push(cls as unknown as ActionClass);
}

/** The operators: records of a single byte. Call is the one with a length, which is 0. */
const operators: Readonly<Record<uint, Readonly<Record<string, uint>>>> = {
  3: {
    ActionNextFrame: 0x04,
    ActionPreviousFrame: 0x05,
    ActionPlay: 0x06,
    ActionStop: 0x07,
    ActionToggleQuality: 0x08,
    ActionStopSounds: 0x09,
  },
  4: {
    ActionAdd: 0x0a,
    ActionSubtract: 0x0b,
    ActionMultiply: 0x0c,
    ActionDivide: 0x0d,
    ActionEquals: 0x0e,
    ActionLess: 0x0f,
    ActionAnd: 0x10,
    ActionOr: 0x11,
    ActionNot: 0x12,
    ActionStringEquals: 0x13,
    ActionStringLength: 0x14,
    ActionStringExtract: 0x15,
    ActionPop: 0x17,
    ActionToInteger: 0x18,
    ActionGetVariable: 0x1c,
    ActionSetVariable: 0x1d,
    ActionSetTarget2: 0x20,
    ActionStringAdd: 0x21,
    ActionGetProperty: 0x22,
    ActionSetProperty: 0x23,
    ActionCloneSprite: 0x24,
    ActionRemoveSprite: 0x25,
    ActionTrace: 0x26,
    ActionStartDrag: 0x27,
    ActionEndDrag: 0x28,
    ActionStringLess: 0x29,
    ActionRandomNumber: 0x30,
    ActionMBStringLength: 0x31,
    ActionCharToAscii: 0x32,
    ActionAsciiToChar: 0x33,
    ActionGetTime: 0x34,
    ActionMBStringExtract: 0x35,
    ActionMBCharToAscii: 0x36,
    ActionMBAsciiToChar: 0x37,
    ActionCall: 0x9e,
  },
  5: {
    ActionDelete: 0x3a,
    ActionDelete2: 0x3b,
    ActionDefineLocal: 0x3c,
    ActionCallFunction: 0x3d,
    ActionReturn: 0x3e,
    ActionModulo: 0x3f,
    ActionNewObject: 0x40,
    ActionDefineLocal2: 0x41,
    ActionInitArray: 0x42,
    ActionInitObject: 0x43,
    ActionTypeOf: 0x44,
    ActionTargetPath: 0x45,
    ActionEnumerate: 0x46,
    ActionAdd2: 0x47,
    ActionLess2: 0x48,
    ActionEquals2: 0x49,
    ActionToNumber: 0x4a,
    ActionToString: 0x4b,
    ActionPushDuplicate: 0x4c,
    ActionStackSwap: 0x4d,
    ActionGetMember: 0x4e,
    ActionSetMember: 0x4f,
    ActionIncrement: 0x50,
    ActionDecrement: 0x51,
    ActionCallMethod: 0x52,
    ActionNewMethod: 0x53,
    ActionBitAnd: 0x60,
    ActionBitOr: 0x61,
    ActionBitXor: 0x62,
    ActionBitLShift: 0x63,
    ActionBitRShift: 0x64,
    ActionBitURShift: 0x65,
  },
  6: {
    ActionInstanceOf: 0x54,
    ActionEnumerate2: 0x55,
    ActionStrictEquals: 0x66,
    ActionGreater: 0x67,
    ActionStringGreater: 0x68,
  },
  7: { ActionThrow: 0x2a, ActionCastOp: 0x2b, ActionImplementsOp: 0x2c, ActionExtends: 0x69 },
};
// Object.entries gives the version as text, hence Number. With no parts and no texts, 0x06 under 3
// becomes swf3::ActionPlay, printed as [ActionPlay] or play.
for (const [version, codes] of Object.entries(operators))
  for (const [name, code] of Object.entries(codes)) defineAction(Number(version), name, code, []);

defineAction(3, 'ActionGotoFrame', 0x81, [ui16('frame')], {
  summary: ({ frame }) => `Frame: ${frame}`,
  bytecode: ({ frame }) => `gotoFrame ${frame}`,
});
defineAction(3, 'ActionGetURL', 0x83, [text('urlString', 'targetString')], {
  summary: ({ urlString, targetString }) => `URL: ${urlString}, Target: ${targetString}`,
  bytecode: ({ urlString, targetString }) => `getURL "${urlString}", "${targetString}"`,
});
defineAction(3, 'ActionWaitForFrame', 0x8a, [ui16('frame'), ui8('skipCount')], {
  summary: ({ frame, skipCount }) => `Frame: ${frame}, SkipCount: ${skipCount}`,
  // A count of 0 is left out: frame 12 prints as waitForFrame 12, and with a count of 3 as
  // waitForFrame 12, 3.
  bytecode: ({ frame, skipCount }) => `waitForFrame ${frame}${skipCount > 0 ? `, ${skipCount}` : ''}`,
});
defineAction(3, 'ActionSetTarget', 0x8b, [text('targetName')], {
  summary: ({ targetName }) => `TargetName: ${targetName}`,
  bytecode: ({ targetName }) => `setTarget "${targetName}"`,
});
defineAction(3, 'ActionGotoLabel', 0x8c, [text('label')], {
  summary: ({ label }) => `Label: ${label}`,
  bytecode: ({ label }) => `gotoLabel "${label}"`,
});
defineAction(4, 'ActionWaitForFrame2', 0x8d, [ui8('skipCount')], {
  summary: ({ skipCount }) => `SkipCount: ${skipCount}`,
  bytecode: ({ skipCount }) => `waitForFrame2 (${skipCount})`,
});
// The flag byte must come first, as it decides whether a bias follows. Bytes fe 07 00 have 0x02
// set and 0x01 clear: stop, with a bias of 7. The other six bits have no field and are written as
// 0, so fe comes back as 02.
defineAction(
  4,
  'ActionGotoFrame2',
  0x9f,
  [byte({ sceneBiasFlag: 0x02, playFlag: 0x01 }), when(({ sceneBiasFlag }) => sceneBiasFlag, ui16('sceneBias'))],
  {
    summary: ({ playFlag, sceneBiasFlag, sceneBias }) =>
      `PlayFlag: ${playFlag}, SceneBiasFlag: ${sceneBiasFlag}${sceneBiasFlag ? `, ${sceneBias}` : ''}`,
    bytecode: ({ playFlag, sceneBiasFlag, sceneBias }) =>
      `gotoFrame2 (${playFlag ? 'gotoAndPlay' : 'gotoAndStop'}${sceneBiasFlag ? `, sceneBias: ${sceneBias}` : ''})`,
  },
);
defineAction(5, 'ActionStoreRegister', 0x87, [ui8('registerNumber')], {
  summary: ({ registerNumber }) => `RegisterNumber: ${registerNumber}`,
  bytecode: ({ registerNumber }) => `store $${registerNumber}`,
});

/** Where a branch leads, which only its list can tell: a copy of the branch does not know. */
const branchIndex: Part<{ branchIndex: int }> = {
  // The index is not in the bytes; it stays -2 until the whole list has been read and its offsets
  // are resolved.
  read() {},
  write() {},
  members: [{ name: 'branchIndex', type: 'int', initial: -2, copy: () => -2 }],
};

for (const [name, code] of [
  ['ActionJump', 0x99],
  ['ActionIf', 0x9d],
] as const)
  defineAction(
    4,
    name,
    code,
    [si16('branchOffset'), branchIndex],
    {
      summary: ({ branchOffset, branchIndex }) =>
        `BranchOffset: ${branchOffset} [${branchIndex >= 0 ? branchIndex : branchIndex === -1 ? 'EOB' : '???'}]`,
      // A target in the list is named by its label. The end gets the number after the last label,
      // the same sum as endLabel in the context: with one label, L2. The context must be that of
      // the list in which the index was found, or the index would point at another action.
      bytecode: ({ branchIndex }, { actions, labelCount }) =>
        `${instructionOf(name)} ${branchIndex >= 0 ? actions[branchIndex]!.lbl : branchIndex === -1 ? `L${labelCount + 1}` : 'ILLEGAL BRANCH'}`,
    },
    IActionBranch,
  );
