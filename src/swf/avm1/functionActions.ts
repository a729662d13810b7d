/*
 * Reads, writes and prints the two actions that define functions, whose bodies are blocks of
 * further actions. The common base class lets the described fields be handled first and then deals
 * with a 16-bit byte count and the body itself, since the body lies outside the record. The
 * subclasses add their header fields and their two printed forms, and leave parsing and publishing
 * to the base. Bodies can hold function definitions in turn, so reading and writing recurse
 * through the block helpers.
 */
import { as3 } from '../../kernel/class';
import { text, ui16, ui8 } from '../codecs';
import type { SWFRegisterParam } from '../data/symbols';
import { describe, type Members, type Part } from '../layout';
import { bufferLike, byte, group, list } from '../parts';
import type { SWFData } from '../SWFData';
import { action } from './Action';
import type { ActionExecutionContext } from './ActionExecutionContext';
import { summaryLines } from './actionList';
import { blockBytes, blockMembers, printBlock, readBlock, type Blocks } from './blocks';

const body = { actions: 'functionBody', labelCount: 'labelCount' } as const;

/**
 * Reading and writing do nothing here because the body must not be handled among the header
 * fields. The part only declares the members, so that new records and clones have them; `parse`
 * and `publish` move the bytes.
 */
const functionBody: Part<Blocks<typeof body>> = { read() {}, write() {}, members: blockMembers(body) };

/** The body of a function stands behind the record, whose length does not count it. */
class FunctionAction extends action([functionBody]) {
  override parse(data: SWFData): void {
    super.parse(data);
    // The count is read before `readBlock` starts, so the block is measured from the byte behind
    // it. A count of 5 gives a block of the next five bytes, or fewer if the surrounding block or
    // the tag ends sooner.
    readBlock(this, body, data, data.readUI16());
  }

  override publish(data: SWFData): void {
    const head = bufferLike(data);
    // The body is turned into bytes first, because its length has to be written in front of it.
    const bytes = blockBytes(data, this.functionBody);
    this.__write(head, 1, 0);
    // The count belongs to the head and is covered by the record's length, while the body follows
    // outside it. With 16 bits it can express at most 65535 bytes.
    head.writeUI16(bytes.length);
    this.write(data, head);
    data.writeBytes(bytes);
  }
}

export class ActionDefineFunction extends describe(FunctionAction, [
  text('functionName'),
  list('functionParams', ui16, text),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf5::ActionDefineFunction', { constants: { CODE: 0x9b } });
  }
  declare static readonly CODE: uint;

  override toString(indent: uint = 0): string {
    // A function without a name has null or an empty string here; both print as anonymous.
    const head = `${this.functionName || '<anonymous>'}(${this.functionParams.join(', ')})`;
    return `[ActionDefineFunction] ${head}${summaryLines(this.functionBody, indent + 4)}`;
  }

  override toBytecode(indent: uint, context: ActionExecutionContext): string {
    const head = `defineFunction ${this.functionName ?? ''}(${this.functionParams.join(', ')}) {`;
    // The brace opened in `head` is closed by `printBlock`. At indent 0 the actions are printed at
    // 4 and the closing brace at 2.
    return this.toBytecodeLabel(indent) + head + printBlock(this, body, indent, context);
  }
}

/**
 * One byte for the registers, then two bytes of flags. A first flag byte of 0x05 sets
 * `preloadArguments` and `preloadThis`.
 */
const registersAndFlags = group(
  ui8('registerCount'),
  byte({
    preloadParent: 0x80,
    preloadRoot: 0x40,
    suppressSuper: 0x20,
    preloadSuper: 0x10,
    suppressArguments: 0x08,
    preloadArguments: 0x04,
    suppressThis: 0x02,
    preloadThis: 0x01,
  }),
  byte({ preloadGlobal: 0x01 }),
);

/** The parameters stand apart from their number. */
const parameters: Part<{ functionParams: SWFRegisterParam[] } & Members<[typeof registersAndFlags]>> = {
  read(record, data, variant, version) {
    const count = data.readUI16();
    registersAndFlags.read(record, data, variant, version);
    const found: SWFRegisterParam[] = [];
    // Stops at the end of the tag too, so a count that is too large yields a shorter list instead
    // of reading on.
    while (found.length < count && data.position < data.tagEnd) found.push(data.readREGISTERPARAM());
    record.functionParams = found;
  },
  write(record, data, variant, version) {
    // The number is taken from the array, so adding or removing parameters needs no other update.
    data.writeUI16(record.functionParams.length);
    registersAndFlags.write(record, data, variant, version);
    for (const parameter of record.functionParams) data.writeREGISTERPARAM(parameter);
  },
  members: [
    { name: 'functionParams', type: 'Array', make: () => [], copy: list => list.slice() },
    ...registersAndFlags.members,
  ],
};

/** The variables that such a function finds in registers, or does without. */
const preloads = ['Parent', 'Root', 'Super', 'Arguments', 'This', 'Global'] as const;
/**
 * These names are joined to a prefix to form the flag members, so their capitals must match.
 * Parent, Root and Global have no flag for suppression.
 */
const suppressions = ['Super', 'Arguments', 'This'] as const;

export class ActionDefineFunction2 extends describe(FunctionAction, [text('functionName'), parameters]) {
  static {
    as3(this, 'flash.__native.format.swf.data.actions.swf7::ActionDefineFunction2', { constants: { CODE: 0x8e } });
  }
  declare static readonly CODE: uint;

  override toString(indent: uint = 0): string {
    const head = `${this.functionName || '<anonymous>'}(${this.functionParams.join(', ')})`;
    const flags = [
      ...preloads.map(name => `preload${name}` as const),
      ...suppressions.map(name => `suppress${name}` as const),
    ].filter(flag => this[flag]);
    const actions = summaryLines(this.functionBody, indent + 4);
    return `[ActionDefineFunction2] ${head}, Flags: ${flags.join() || 'none'}${actions}`;
  }

  override toBytecode(indent: uint, context: ActionExecutionContext): string {
    // Each line brings its own line break in front, and an empty list gives no line at all. With
    // `preloadThis` and `preloadGlobal` set, the line reads "// preload: this, global".
    const comment = (title: string, names: readonly string[]): string =>
      names.length ? `\n${' '.repeat(indent + 4)}// ${title}: ${names.join(', ').toLowerCase()}` : '';
    const preloaded = preloads.filter(name => this[`preload${name}`]);
    const suppressed = suppressions.filter(name => this[`suppress${name}`]);
    return (
      `${this.toBytecodeLabel(indent)}defineFunction2 ${this.functionName ?? ''}(${this.functionParams.join(', ')}) {` +
      comment('preload', preloaded) +
      comment('suppress', suppressed) +
      printBlock(this, body, indent, context)
    );
  }
}
