import { expect, test } from 'vitest';
import { classNameOf } from '../../kernel/class';
import { SWFActionFactory } from '../factories/SWFActionFactory';
import { SWFData } from '../SWFData';
import { TagDoAction } from '../tags/actionTags';
import { bytesOf, hexOf } from '../testing/hex';
import { SWF_TEXT_FLAGS } from '../textFlags';
import { Action } from './Action';
import type { ActionGetURL2 } from './ActionGetURL2';
import type { ActionWith } from './ActionWith';
import { SWFActionValue } from './SWFActionValue';

/** The actions of a tag; behind it stand bytes of others. */
function read(hex: string): TagDoAction {
  const bytes = bytesOf(hex);
  const data = new SWFData();
  data.__write(bytes);
  data.__write(new Uint8Array(8).fill(0xaa));
  data.position = 0;
  const tag = new TagDoAction();
  tag.parse(data, bytes.length, 8);
  return tag;
}
/** What the actions are written as, without the end of their list. */
function written({ actions }: TagDoAction): string {
  const data = new SWFData();
  for (const action of actions) data.writeACTIONRECORD(action);
  return hexOf(data);
}
const summary = (tag: TagDoAction): string[] => tag.toString().split('\n').slice(1);
const bytecodeText = (tag: TagDoAction): string => tag.toString(undefined, SWF_TEXT_FLAGS.AVM1_BYTECODE);
const bytecode = (tag: TagDoAction): string[] => bytecodeText(tag).split('\n').slice(1);

test('there is a class for each of 99 codes; their bytes and those of all others come back', () => {
  const known: string[] = [];
  for (let code = 1; code < 256; code++) {
    const name = classNameOf(SWFActionFactory.create(code, 0, 0))!
      .split('.')
      .pop()!;
    if (name !== 'actions::ActionUnknown') known.push(name);
    // The bodies of those that have one stand in the table below.
    const hex =
      code.toString(16).padStart(2, '0') + (code < 0x80 ? '' : name.endsWith('Unknown') ? '0200abcd' : '0000');
    if (code < 0x80 || name.endsWith('Unknown') || code === 0x9e) expect(written(read(`${hex}00`))).toBe(hex);
  }
  expect(known).toHaveLength(99);
  expect(new Set(known).size).toBe(99);
  expect(known).toEqual(
    expect.arrayContaining([
      'swf3::ActionPlay',
      'swf4::ActionMBCharToAscii',
      'swf5::ActionBitURShift',
      'swf6::ActionStringGreater',
      'swf7::ActionExtends',
    ]),
  );
});

/** A record, its lines as a summary and as bytecode; where it is written otherwise, how. */
test.each<[string, string, string, string?]>([
  ['06', '[ActionPlay]', 'play'],
  ['36', '[ActionMBCharToAscii]', 'mbCharToAscii'],
  ['9e 0000', '[ActionCall]', 'call'],
  ['16', '[????] Code: 16, Length: 0', 'unknown (0x16)'],
  ['a0 0200 abcd', '[????] Code: a0, Length: 2', 'unknown (0xa0)'],
  ['81 0200 ffff', '[ActionGotoFrame] Frame: 65535', 'gotoFrame 65535'],
  // What a record holds beyond its fields is passed over.
  ['81 0400 0100 0606', '[ActionGotoFrame] Frame: 1', 'gotoFrame 1', '81 0200 0100'],
  ['83 0300 61 00 00', '[ActionGetURL] URL: a, Target: ', 'getURL "a", ""'],
  ['87 0100 ff', '[ActionStoreRegister] RegisterNumber: 255', 'store $255'],
  ['8a 0300 0c00 00', '[ActionWaitForFrame] Frame: 12, SkipCount: 0', 'waitForFrame 12'],
  ['8a 0300 0c00 03', '[ActionWaitForFrame] Frame: 12, SkipCount: 3', 'waitForFrame 12, 3'],
  ['8b 0200 61 00', '[ActionSetTarget] TargetName: a', 'setTarget "a"'],
  ['8c 0200 22 00', '[ActionGotoLabel] Label: "', 'gotoLabel """'],
  ['8d 0100 05', '[ActionWaitForFrame2] SkipCount: 5', 'waitForFrame2 (5)'],
  [
    '9a 0100 be',
    '[ActionGetURL2] SendVarsMethod: 2 (POST), Reserved: 15, LoadTargetFlag: true, LoadVariablesFlag: false',
    'getUrl2 (method: POST, target: sprite, variables: no)',
  ],
  ['9f 0100 01', '[ActionGotoFrame2] PlayFlag: true, SceneBiasFlag: false', 'gotoFrame2 (gotoAndPlay)'],
  [
    '9f 0300 fe 0700',
    '[ActionGotoFrame2] PlayFlag: false, SceneBiasFlag: true, 7',
    'gotoFrame2 (gotoAndStop, sceneBias: 7)',
    '9f 0300 02 0700',
  ],
  ['99 0200 f0ff', '[ActionJump] BranchOffset: -16 [???]', 'jump ILLEGAL BRANCH'],
  ['96 0000', '[ActionPush] ', ''],
  ['96 0400 00 0a2200', '[ActionPush] \\n" (string)', 'push "\\n""'],
  ['96 0500 01 cdcccc3d', '[ActionPush] 0.10000000149011612 (float)', 'push 0.10000000149011612'],
  ['96 0100 02', '[ActionPush] null', 'push null'],
  ['96 0100 03', '[ActionPush] undefined', 'push undefined'],
  ['96 0200 04 03', '[ActionPush] 3 (register)', 'push $3'],
  ['96 0200 05 02', '[ActionPush] true (boolean)', 'push true', '96 0200 05 01'],
  ['96 0900 06 0000f03f 00000000', '[ActionPush] 1 (double)', 'push 1.0'],
  ['96 0500 07 ffffffff', '[ActionPush] 4294967295 (integer)', 'push 4294967295'],
  ['96 0200 08 01', '[ActionPush] 1 (constant8)', 'push constant 1'],
  ['96 0300 09 0001', '[ActionPush] 256 (constant16)', 'push constant 256'],
  // A text without an end ends with its record, and the next action follows.
  ['96 0200 00 61', '[ActionPush] a (string)', 'push "a"', '96 0300 00 61 00'],
  ['88 0200 0000', '[ActionConstantPool] Values: 0', 'constantPool'],
  ['94 0200 0000', '[ActionWith]', 'with {\n    }'],
  ['8f 0900 f8 0000 0000 0000 61 00', '[ActionTry] Name: a', '', '8f 0900 00 0000 0000 0000 61 00'],
  ['9b 0500 00 0000 0000', '[ActionDefineFunction] <anonymous>()', 'defineFunction () {\n    }'],
])('%s is %j', (hex, text, instruction, back = hex) => {
  const tag = read(`${hex}0600`);
  expect(tag.actions[1]!.toString(), 'the next action').toBe('[ActionPlay]');
  expect(tag.actions[0]!.toString(8)).toBe(text);
  expect(bytecodeText(tag)).toContain(`\n    ${instruction}`);
  expect(written(tag)).toBe(`${back}06`.replace(/ /g, ''));
});

/** Constants a and b; then a function that has its own constants, and branches; then a push of the first constant. */
const script =
  '88 0600 0200 61 00 62 00' +
  // f(a), whose body jumps back to its beginning and, with an If, to its end.
  '9b 0800 66 00 0100 61 00 1b00' +
  '96 0200 08 01' +
  '88 0400 0100 63 00' +
  '96 0200 08 00' +
  '9d 0200 0500' +
  '99 0200 e5ff' +
  '96 0200 08 00' +
  // To the play, to the end, and into the middle of a record.
  '9d 0200 0500' +
  '9d 0200 0600' +
  '06' +
  '99 0200 feff';

test('branches have labels, and constants hold in their list', () => {
  const tag = read(`${script}00`);
  expect(bytecode(tag)).toEqual([
    '    constantPool',
    '      0: a',
    '      1: b',
    '    defineFunction f(a) {',
    '      L1:',
    '        push "b"',
    '        constantPool',
    '          0: c',
    '        push "c"',
    '        if L2',
    '        jump L1',
    '      L2:',
    '    }',
    '    push "a"',
    '    if L1',
    '    if L2',
    '  L1:',
    '    play',
    '    jump ILLEGAL BRANCH',
    '    L2:',
  ]);
  expect(written(tag)).toBe(script.replace(/ /g, ''));
});

test('functions, Try and With print what is in them, and skip zeros', () => {
  // Parameters in registers 1 and 2; this and global preloaded, no arguments; a body of nothing but Return.
  const fn = '8e 0e00 00 0200 03 09 01 01 61 00 02 62 00 0100 3e';
  // Caught in register 2. The catch block holds the function behind a zero, and a jump to the block's end.
  const catchBody = `00 ${fn} 99 0200 0000 00`;
  const size = (hex: string): string => (hex.replace(/ /g, '').length / 2).toString(16).padStart(2, '0') + '00';
  const tryBody = `07 0000 ${size(catchBody)} 0100 02 ${catchBody} 3e`;
  const block = `8f ${size(tryBody)} ${tryBody}`;
  const hex = `94 ${size(`0000 ${block}`)} ${size(block)} ${block}`;
  const tag = read(`${hex}00`);
  expect(written(tag)).toBe(hex.replace(/ /g, ''));
  expect(summary(tag)).toEqual([
    '  [0] [ActionWith]',
    '      [0] [ActionTry] Register: 2',
    '        Catch:',
    '          [1] [ActionDefineFunction2] <anonymous>($1:a, $2:b), Flags: preloadThis,preloadGlobal,suppressArguments',
    '              [0] [ActionReturn]',
    '          [2] [ActionJump] BranchOffset: 0 [EOB]',
    '        Finally:',
    '          [0] [ActionReturn]',
  ]);
  expect(bytecode(tag)).toEqual([
    '    with {',
    '        catch($2) {',
    '            defineFunction2 ($1:a, $2:b) {',
    '              // preload: this, global',
    '              // suppress: arguments',
    '                return',
    '            }',
    '            jump L1',
    '          L1:',
    '        }',
    '        finally {',
    '            return',
    '        }',
    '    }',
  ]);

  // A copy writes the same, but where branches lead must be found anew, and operators have lost their names.
  const copy = tag.clone();
  expect(written(copy)).toBe(hex.replace(/ /g, ''));
  expect(summary(copy).slice(4, 6)).toEqual([
    '              [0] [Action] Code: 3e, Length: 0',
    '          [2] [ActionJump] BranchOffset: 0 [???]',
  ]);
  expect((copy.actions[0] as ActionWith).withBody[0]).not.toBe((tag.actions[0] as ActionWith).withBody[0]);
});

test('what a record cannot hold is refused before anything is written', () => {
  const data = new SWFData();
  const constants = SWFActionFactory.create(0x88, 0, 0);
  const push = SWFActionFactory.create(0x96, 0, 0);
  const block = SWFActionFactory.create(0x94, 0, 0);
  for (const [action, error] of [
    [Object.assign(constants, { constants: Array(65_536).fill('') }), '65536'],
    [Object.assign(constants.clone(), { constants: ['a'.repeat(65_535)] }), '65538'],
    [Object.assign(block, { withBody: Array(65_536).fill(new Action(6, 0, 0)) }), '65536'],
    [
      Object.assign(push, { values: [Object.assign(new SWFActionValue(), { type: 10 })] }),
      'Unknown ActionValueType: 10',
    ],
  ] as const) {
    expect(() => data.writeACTIONRECORD(action)).toThrow(error);
    expect(data.length).toBe(0);
  }
});

test('a request with an unknown method can be read and written, not printed', () => {
  const tag = read('9a 0100 c0 00');
  expect(written(tag)).toBe('9a0100c0');
  expect(() => (tag.actions[0] as ActionGetURL2).toString()).toThrow(
    'sendVarsMethod is only defined for values of 0, 1, and 2.',
  );
});

test('blocks end with the one around them, and cannot nest without end', () => {
  // The inner With says that it holds 255 bytes; the outer one ends after the first play.
  const tag = read('94 0800 0600 94 0300 ff00 06 07 00');
  expect(summary(tag)).toEqual([
    '  [0] [ActionWith]',
    '      [0] [ActionWith]',
    '          [0] [ActionPlay]',
    '  [1] [ActionStop]',
  ]);
  expect(() => read('94 0200 ffff'.repeat(13_000))).toThrow('more than 64 blocks');
  // Nothing of the failure stays.
  expect(read('94 0300 0100 06 00').actions).toHaveLength(1);
});

test('scripts that are cut off anywhere end in an error, or in actions that can be written', () => {
  const sound = script.replace(/ /g, '');
  for (let length = 0; length < sound.length; length += 2) {
    let tag: TagDoAction;
    try {
      tag = read(sound.slice(0, length));
    } catch {
      continue;
    }
    const once = written(tag);
    expect(written(read(`${once}00`)), `${length / 2} bytes`).toBe(once);
  }
});
