/*
 * Lays out two records of a button: one places a character for some of the button's states, the
 * other ties actions to changes between states. The parts given to `record` stand in the order of
 * the stored fields, and conditions on `flags` or the level decide which of them are present. The
 * classes themselves add little more than text for printing.
 */
import { as3 } from '../../kernel/class';
import { BlendMode } from '../../render2d/blendModes';
import { actionList, printActions } from '../avm1/actionList';
import type { IAction } from '../avm1/IAction';
import { of, ui16, ui8 } from '../codecs';
import { record } from '../layout';
import { byte, list, notStored, when } from '../parts';
import { SWFColorTransformWithAlpha } from './colorTransforms';
import { anyFilter } from './filters';
import { SWFMatrix } from './SWFMatrix';

/** The flags by which a record says in which states of the button it shows. */
export const buttonStates = { up: 0x01, over: 0x02, down: 0x04, hit: 0x08 } as const;
/**
 * Shares its byte with the four states, which take the low bits: 0x13 is up and over, with
 * filters.
 */
export const HAS_FILTERS = 0x10;
export const HAS_BLEND_MODE = 0x20;

/** A character within a button. Buttons of the first generation know only places. */
export class SWFButtonRecord extends record([
  ui8('flags'),
  ui16('characterId', 'placeDepth'),
  of(SWFMatrix)('placeMatrix'),
  when(
    (_, level) => level >= 2,
    of(SWFColorTransformWithAlpha)('colorTransform'),
    when(({ flags }) => flags & HAS_FILTERS, list('filterList', ui8, anyFilter, null)),
    when(({ flags }) => flags & HAS_BLEND_MODE, ui8('blendMode')),
  ),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFButtonRecord');
  }

  toString(indent: uint = 0): string {
    const { flags, placeMatrix, colorTransform, filterList } = this;
    // Flags of 0x05 are printed as `up,down`.
    const states = Object.entries(buttonStates).filter(([, flag]) => flags & flag);
    const line = (blanks: uint, text: string): string => `\n${' '.repeat(indent + blanks)}${text}`;
    let text = `Depth: ${this.placeDepth}, CharacterID: ${this.characterId}, States: ${states.map(([name]) => name).join()}`;
    if (flags & HAS_BLEND_MODE) text += `, BlendMode: ${BlendMode.toString(this.blendMode)}`;
    if (!placeMatrix.__isIdentical()) text += line(2, `Matrix: ${placeMatrix}`);
    // Buttons of the first generation have no color transform, hence the test before the call.
    if (colorTransform && !colorTransform.isIdentical()) text += line(2, `ColorTransform: ${colorTransform}`);
    if (flags & HAS_FILTERS && filterList) {
      text += line(2, 'Filters:');
      filterList.forEach((filter, index) => (text += line(4, `[${index}] ${filter.toString(indent + 4)}`)));
    }
    return text;
  }
}

/**
 * The keys become properties of the record, and `toString` looks them up and cuts off their first
 * four letters, so a new one has to begin with `cond`.
 */
const first = {
  condIdleToOverDown: 0x80,
  condOutDownToIdle: 0x40,
  condOutDownToOverDown: 0x20,
  condOverDownToOutDown: 0x10,
  condOverDownToOverUp: 0x08,
  condOverUpToOverDown: 0x04,
  condOverUpToIdle: 0x02,
  condIdleToOverUp: 0x01,
} as const;
/**
 * The ninth condition takes the lowest bit of the second byte; the key press has the seven bits
 * above it.
 */
const second = { condOverDownToIdle: 0x01 } as const;

/** What a button did when its state changed, in the old scripting machine. */
export class SWFButtonCondAction extends record([
  notStored(ui16('condActionSize')),
  byte(first),
  byte(second, { condKeyPress: 0xfe }),
  actionList,
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFButtonCondAction');
  }

  /**
   * The record's own list and not a copy, so a change to it changes the record.
   */
  get actions(): IAction[] {
    return this._actions;
  }

  toString(indent: uint = 0, flags: uint = 0): string {
    // `condIdleToOverUp` is printed as `idleToOverUp`. The order is that of the tables, not of
    // time.
    const conditions = Object.keys({ ...first, ...second } as const)
      .filter(name => this[name as keyof typeof first])
      .map(name => name[4]!.toLowerCase() + name.slice(5));
    // A key press of 0 means that no key is involved.
    const keyPress = this.condKeyPress > 0 ? `, KeyPress: ${this.condKeyPress}` : '';
    const actions = printActions(this, flags, { indent: indent + 2, bytecode: indent + 4 });
    return `CondActionRecord (${conditions.join(', ')})${keyPress}${actions}`;
  }
}
