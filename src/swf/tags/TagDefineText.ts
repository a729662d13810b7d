/*
 * Describes static text, made of runs of glyphs, and edit text, made of optional fields. The runs
 * share two bit widths that stand before them, so reading takes the widths first and writing has
 * to look at all glyphs before it can put down the first run. In an edit text the two flag bytes
 * come before the optional fields, because each condition tests flags that have already been read.
 * The font height is there when either a font id or a font class is.
 */
import { of, rgba, si16, text, ui16, ui8 } from '../codecs';
import { SWFMatrix } from '../data/SWFMatrix';
import { SWFRectangle } from '../data/SWFRectangle';
import type { SWFTextRecord } from '../data/texts';
import { type Part } from '../layout';
import { when } from '../parts';
import { IDefinitionTag } from './ITag';
import { tag, tagClass } from './Tag';

/** The widths of the fields of all glyphs, and runs that each say what differs from the one before. */
const runs: Part<{ records: SWFTextRecord[] }> = {
  // Appends to the `records` array that `make` has created for the tag; nothing is returned.
  read({ records }: { records: SWFTextRecord[] }, data, level) {
    const glyphBits = data.readUI8();
    const advanceBits = data.readUI8();
    const start = data.position;
    // Each run is decoded with the one before it at hand, as it states only what changes. The
    // first has none, so it gets null.
    let previous: SWFTextRecord | null = null;
    let glyphs = 0;
    // A null result marks the end of the list and also ends the loop.
    while ((previous = data.readTEXTRECORD(glyphBits, advanceBits, previous, level))) {
      records.push(previous);
      // Counted for the check below: with both widths 0, runs that have taken 10 bytes may hold 10
      // glyphs, and an 11th ends the reading. The run that passes the limit is kept.
      glyphs += previous.glyphEntries.length;
      // Without widths glyphs take no room in the file, only in memory: a small damaged movie must not fill it with them.
      if (glyphBits + advanceBits === 0 && glyphs > data.position - start) break;
    }
  },
  write({ records }: { records: SWFTextRecord[] }, data, level) {
    const entries = records.flatMap(({ glyphEntries }) => glyphEntries);
    const indexes = entries.map(({ index }) => index);
    // Advances are stored as whole twentieths: 7.26 becomes 145.2 and is written as 145.
    const advances = entries.map(({ advance }) => Math.round(advance * 20));
    // Indexes are measured as unsigned numbers, advances as signed ones, because an advance can be
    // negative.
    const glyphBits = data.calculateMaxBits(false, indexes);
    const advanceBits = data.calculateMaxBits(true, advances);
    data.writeUI8(glyphBits);
    data.writeUI8(advanceBits);
    // The run before is passed along, so that only the differences need to be written. For the
    // first run `records[-1]` is undefined.
    records.forEach((run, i) => data.writeTEXTRECORD(run, glyphBits, advanceBits, records[i - 1], level));
    // A zero byte in the place of a next run ends the list.
    data.writeUI8(0);
  },
  members: [
    {
      name: 'records',
      type: 'Array',
      // Every tag needs an array of its own, because `read` pushes into it.
      make: () => [],
      // The runs are cloned as well, so changing a run in the copy leaves the original tag alone.
      copy: (records: SWFTextRecord[]) => records.map(run => run.clone()),
    },
  ],
};

/** Text that never changes. */
export class TagDefineText extends tag([
  ui16('characterId'),
  of(SWFRectangle)('textBounds'),
  of(SWFMatrix)('textMatrix'),
  runs,
]) {
  static {
    tagClass(this, 'DefineText', { code: 11, is: IDefinitionTag, shownAs: 'StaticText' });
  }

  __text(indent: uint, flags: uint): string {
    const line = (blanks: uint, item: string): string => `\n${' '.repeat(indent + blanks)}${item}`;
    // The indentation for the run's own text comes from `__runIndent`, which DefineText2
    // overrides.
    const records = this.records.map((run, i) => line(4, `[${i}] ${run.toString(this.__runIndent(indent))}`));
    return (
      `ID: ${this.characterId}, Bounds: ${this.textBounds}, Matrix: ${this.textMatrix}` +
      (records.length ? line(2, 'TextRecords:') + records.join('') : '')
    );
  }

  /** @internal */
  __runIndent(indent: uint): uint {
    return indent + 4;
  }
}

/** The same with alpha in its colours. */
export class TagDefineText2 extends TagDefineText {
  static {
    tagClass(this, 'DefineText2', { code: 33, version: 3, level: 2, is: IDefinitionTag });
  }

  __runIndent(indent: uint): uint {
    return 0;
  }
}

/** What stands in an edit text, as the bits of `flags1`. */
export const HAS_TEXT = 0x80;
export const WORD_WRAP = 0x40;
export const MULTILINE = 0x20;
export const PASSWORD = 0x10;
export const READ_ONLY = 0x08;
export const HAS_TEXT_COLOR = 0x04;
export const HAS_MAX_LENGTH = 0x02;
export const HAS_FONT = 0x01;
/** The bits of `flags2`. */
export const HAS_FONT_CLASS = 0x80;
/**
 * The two sets of bits overlap: 0x80 is HAS_TEXT in `flags1` but HAS_FONT_CLASS in `flags2`. A
 * mask tested against the wrong field gives a wrong answer without any error.
 */
export const AUTO_SIZE = 0x40;
export const HAS_LAYOUT = 0x20;
export const NO_SELECT = 0x10;
export const BORDER = 0x08;
export const HTML = 0x02;
export const USE_OUTLINES = 0x01;

/** A text field. Heights and margins are in twips. */
export class TagDefineEditText extends tag([
  ui16('characterId'),
  of(SWFRectangle)('bounds'),
  ui8('flags1', 'flags2'),
  when(({ flags1 }) => flags1 & HAS_FONT, ui16('fontId')),
  when(({ flags2 }) => flags2 & HAS_FONT_CLASS, text('fontClass')),
  when(({ flags1, flags2 }) => flags1 & HAS_FONT || flags2 & HAS_FONT_CLASS, ui16('fontHeight')),
  when(({ flags1 }) => flags1 & HAS_TEXT_COLOR, rgba('textColor')),
  when(({ flags1 }) => flags1 & HAS_MAX_LENGTH, ui16('maxLength')),
  when(({ flags2 }) => flags2 & HAS_LAYOUT, ui8('align'), ui16('leftMargin', 'rightMargin'), si16('indent', 'leading')),
  text('variableName'),
  when(({ flags1 }) => flags1 & HAS_TEXT, text('initialText')),
]) {
  static {
    tagClass(this, 'DefineEditText', {
      code: 37,
      version: 4,
      is: IDefinitionTag,
      shownAs: 'DynamicText',
      initial: { fontClassIns: null },
    });
  }

  /** The font that a text field made from `fontClass`. */
  declare fontClassIns: unknown;

  __text(indent: uint, flags: uint): string {
    // Text that is present but empty is left out, just like text whose bit is not set.
    const initialText = this.flags1 & HAS_TEXT && this.initialText ? `Text: ${this.initialText}, ` : '';
    const variable = this.variableName ? `VariableName: ${this.variableName}, ` : '';
    return `ID: ${this.characterId}, ${initialText}${variable}Bounds: ${this.bounds}`;
  }
}
