/**
 * Fonts. Their glyphs are never drawn: text comes from a font file that stands for the font. So glyphs are passed over; what
 * counts is the table of character codes, and the metrics. A font that is written again still has what was passed over.
 */
import { SubByteArray } from '../../core/utils/SubByteArray';
import { encodeText } from '../../core/utils/text/charsets';
import { Error } from '../../kernel/errors';
import { codec, ui16, ui8, type Codec } from '../codecs';
import { charCode, type SWFKerningRecord } from '../data/fonts';
import { SWFRectangle } from '../data/SWFRectangle';
import type { SWFShape } from '../data/SWFShape';
import type { IShapeExporter } from '../exporters/IShapeExporter';
import { type Part } from '../layout';
import { byte } from '../parts';
import { SWFData } from '../SWFData';
import { announceMetrics } from './fontMetrics';
import { IDefinitionTag } from './ITag';
import { tag, tagClass } from './Tag';

/** A name behind its length; where `hasEnd` says so, the length counts a zero at the end. */
export const fontName = (hasEnd: boolean): Codec<string | null> =>
  codec<string | null>('String', null, {
    read(data) {
      const stated = data.readUI8();
      // A stated length that is too large is cut at the end of the tag, so the name cannot swallow
      // the next one.
      const length = Math.min(stated, Math.max(0, data.tagEnd - data.position));
      const from = data.__take(length);
      // With the end counted, a length of 6 for "Arial" gives 5 bytes of text. Length 0 stays 0
      // instead of becoming -1.
      return data.__textAt(from, from + Math.max(0, length - (hasEnd ? 1 : 0)));
    },
    write(data, value) {
      const name = encodeText(value ?? '', data.charSet);
      // The length counts encoded bytes, not characters, so the name has to be encoded first.
      data.writeUI8(name.length + (hasEnd ? 1 : 0));
      data.__write(name);
      if (hasEnd) data.writeUI8(0);
    },
  });

/** Writes glyphs one behind the other and gives where each begins, and where the last ends. */
function writeGlyphs(glyphs: readonly SWFShape[], data: SWFData): uint[] {
  // Offsets are taken from the length of `data`, so it must be empty at the start. Glyphs of 10
  // and 6 bytes give 0, 10 and 16.
  const offsets = glyphs.map(glyph => {
    const offset = data.length;
    data.writeSHAPE(glyph);
    return offset;
  });
  return [...offsets, data.length];
}

const glyphTable = { name: 'glyphShapeTable', type: 'Array' as const, make: () => [] };

/** The first generation has nothing but glyphs, behind a table of their places. */
const glyphs: Part<{ glyphShapeTable: SWFShape[] }> = {
  read(record, data) {
    // The table of places is kept together with the glyphs, and glyphShapeTable stays empty. That
    // emptiness later tells the writer that nothing was replaced.
    record.__glyphs = restOfTag(data);
  },
  write({ glyphShapeTable, __glyphs }, data) {
    // As soon as glyphShapeTable holds a single glyph, the kept bytes are ignored and the whole
    // table is written from it.
    if (__glyphs && glyphShapeTable.length === 0) {
      data.writeBytes(__glyphs);
      return;
    }
    const body = new SWFData();
    const offsets = writeGlyphs(glyphShapeTable, body).slice(0, -1);
    // Places count from the start of the table, at two bytes for each glyph. For glyphs of 10 and
    // 6 bytes the table takes 4, so 4 and 14 are written; the end of the last glyph is not stored
    // here.
    for (const offset of offsets) data.writeUI16(offsets.length * 2 + offset);
    data.writeBytes(body);
  },
  members: [glyphTable],
};

function restOfTag(data: SWFData): SubByteArray {
  const start = data.position;
  // Stops at the end of the tag or of the data, whichever comes first, and never moves backwards;
  // with nothing left the stretch is empty.
  data.position = Math.max(start, Math.min(data.tagEnd, data.length));
  return new SubByteArray(data, start, data.position);
}

export class TagDefineFont extends tag([ui16('characterId'), glyphs]) {
  static {
    tagClass(this, 'DefineFont', {
      code: 10,
      is: IDefinitionTag,
      initial: { unitDivisor: 1, __glyphs: null, _tagContentLength: 0 },
    });
  }

  /** How much finer the glyphs are drawn than those of the first generation. */
  declare protected readonly unitDivisor: number;
  /** @internal What was passed over, as it stands in the file. */
  declare __glyphs: SubByteArray | null;
  declare _tagContentLength: uint;

  constructor(contentLength: uint = 0) {
    super();
    // Kept here because the base constructor is called without it.
    this._tagContentLength = contentLength;
  }

  /** Draws a glyph of `glyphShapeTable`, which only fonts that are being made fill. */
  exportFont(exporter: IShapeExporter, glyphIndex: uint): void {
    // An index without a glyph throws, and so does any index on a font that was only read.
    this.glyphShapeTable[glyphIndex]!.exportShape(exporter);
  }

  clone(): this {
    throw new Error('Not implemented yet.');
  }

  __text(indent: uint, flags: uint): string {
    return `ID: ${this.characterId}, Glyphs: ${this.glyphShapeTable.length}${this.__glyphText(indent)}`;
  }

  /** @internal */
  __glyphText(indent: uint): string {
    return this.glyphShapeTable
      .map((glyph, index) => `\n${' '.repeat(indent + 2)}[${index}] GlyphShapes:${glyph.toString(indent + 4)}`)
      .join('');
  }
}

/**
 * Shared by all glyphs that lack a box, so it must not be changed.
 */
const EMPTY = new SWFRectangle().__setTwips(0, 0, 0, 0);

/**
 * In the last three tables null means that nobody supplied values, which lets the writer fall back
 * to the bytes it passed over.
 */
interface FontTables {
  ascent: number;
  descent: number;
  leading: number;
  _codeTable: number[];
  _fontAdvanceTable: number[] | null;
  _fontBoundsTable: SWFRectangle[] | null;
  _fontKerningTable: SWFKerningRecord[] | null;
}

/** What `tables` works on: the tag with its flags, and the two stretches that it passed over. */
interface FontTag extends FontTables {
  hasLayout: boolean;
  wideOffsets: boolean;
  wideCodes: boolean;
  glyphShapeTable: SWFShape[];
  __glyphs: SubByteArray | null;
  __glyphMetrics: SubByteArray | null;
  __announce(hash: string | null): void;
}

/** The number of glyphs, their places and outlines, their codes; where the font has a layout, its metrics. */
const tables: Part<FontTables> = {
  read(font: FontTag, data) {
    const count = data.readUI16();
    const isWide = font.wideCodes ? 1 : 0;
    const start = data.position;
    // A font without glyphs has no table of places either; __glyphs then keeps its value, and the
    // writer likewise puts nothing behind a count of 0.
    if (count > 0) {
      // One place more than there are glyphs, the extra one for the codes: 3 glyphs take 8 bytes,
      // or 16 with wide offsets. The places are not used; the outlines are walked one by one.
      data.skipBytes((count + 1) * (font.wideOffsets ? 4 : 2));
      for (let i = 0; i < count && data.position < data.tagEnd; i++) data.skipSHAPE();
      // Places and outlines stay in one stretch. The places are relative to its start, so they
      // remain right wherever it is copied.
      font.__glyphs = new SubByteArray(data, start, data.position);
      // The check against the end of the tag keeps a damaged count from reading codes out of what
      // follows.
      for (let i = 0; i < count && data.position < data.tagEnd; i++)
        font._codeTable.push(charCode.read(data, isWide, 0));
    }
    if (!font.hasLayout) return;
    font.ascent = data.readUI16();
    font.descent = data.readUI16();
    font.leading = data.readSI16();
    // Called once the codes and the three line metrics stand in the tag, but before the glyph
    // metrics are passed over.
    font.__announce(data.hash);
    const metrics = data.position;
    // Advances, two bytes for each glyph.
    data.skipBytes(count * 2);
    for (let i = 0; i < count && data.position < data.tagEnd; i++) {
      // Each box starts on a whole byte, so bits left over from the one before are dropped. Five
      // bits give the width of the four values that follow: width 9 means 5 + 36 = 41 bits, which
      // fill 6 bytes.
      data.bitsPending = 0;
      data.skipBits(4 * data.readBits(5));
    }
    // A kerning pair is two codes and a two-byte adjustment: 6 bytes with wide codes, 4 with
    // narrow ones.
    data.skipBytes(data.readUI16() * (font.wideCodes ? 6 : 4));
    font.__glyphMetrics = new SubByteArray(data, metrics, data.position);
  },
  write(font: FontTag, data) {
    const { glyphShapeTable, _codeTable: codes, wideOffsets } = font;
    const isWide = font.wideCodes ? 1 : 0;
    const isUntouched = glyphShapeTable.length === 0 && font.__glyphs !== null;
    // The kept stretch does not include the count, so the number of codes stands in for it.
    const count = isUntouched ? codes.length : glyphShapeTable.length;
    data.writeUI16(count);
    if (isUntouched) data.writeBytes(font.__glyphs!);
    else if (count > 0) {
      const outlines = new SWFData();
      const tableSize = (count + 1) * (wideOffsets ? 4 : 2);
      // writeGlyphs counts from the first outline, the file from the start of the table, so the
      // table's size is added. Glyphs of 10 and 6 bytes with narrow offsets have a table of 6: 6,
      // 16 and 22 are written, and 22 is where the codes begin.
      for (const offset of writeGlyphs(glyphShapeTable, outlines))
        if (wideOffsets) data.writeUI32(tableSize + offset);
        else data.writeUI16(tableSize + offset);
      data.writeBytes(outlines);
    }
    // Whoever fills glyphShapeTable must supply a code for each glyph, in the same order.
    for (let i = 0; i < count; i++) charCode.write(data, codes[i]!, isWide, 0);
    if (!font.hasLayout) return;
    data.writeUI16(font.ascent);
    data.writeUI16(font.descent);
    data.writeSI16(font.leading);
    const { _fontAdvanceTable, _fontBoundsTable, _fontKerningTable } = font;
    // One supplied table is enough to give up the kept metrics. All three are then written anew,
    // with zeros, empty boxes or no pairs for those still null.
    if (font.__glyphMetrics && !_fontAdvanceTable && !_fontBoundsTable && !_fontKerningTable) {
      data.writeBytes(font.__glyphMetrics);
      return;
    }
    // Readers expect an advance and a box for each glyph.
    for (let i = 0; i < count; i++) data.writeSI16(_fontAdvanceTable?.[i] ?? 0);
    for (let i = 0; i < count; i++) data.writeRECT(_fontBoundsTable?.[i] ?? EMPTY);
    data.writeUI16(_fontKerningTable?.length ?? 0);
    for (const kerning of _fontKerningTable ?? []) data.writeKERNINGRECORD(kerning, font.wideCodes);
  },
  members: [
    { name: 'ascent', type: 'uint', initial: 0 },
    { name: 'descent', type: 'uint', initial: 0 },
    { name: 'leading', type: 'int', initial: 0 },
    { name: '_codeTable', type: 'Array', make: () => [] },
    { name: '_fontAdvanceTable', type: 'Array', initial: null },
    { name: '_fontBoundsTable', type: 'Array', initial: null },
    { name: '_fontKerningTable', type: 'Array', initial: null },
  ],
};

/**
 * The flags have to stand before `tables`, which takes hasLayout, wideOffsets and wideCodes from
 * the tag to know the sizes and what follows.
 */
export class TagDefineFont2 extends tag(
  [
    ui16('characterId'),
    byte({
      hasLayout: 0x80,
      shiftJIS: 0x40,
      smallText: 0x20,
      ansi: 0x10,
      wideOffsets: 0x08,
      wideCodes: 0x04,
      italic: 0x02,
      bold: 0x01,
    }),
    ui8('languageCode'),
    fontName(true)('fontName'),
    tables,
  ],
  TagDefineFont,
) {
  static {
    tagClass(this, 'DefineFont2', {
      code: 48,
      version: 3,
      level: 2,
      is: IDefinitionTag,
      initial: { __glyphMetrics: null },
    });
  }

  /** @internal Advances, bounds and kerning, as they stand in the file. */
  declare __glyphMetrics: SubByteArray | null;

  /**
   * Takes no length, so _tagContentLength stays 0 here and in fonts that extend this one.
   */
  constructor() {
    super();
  }

  /** Character codes, in the order of the glyphs. */
  get codeTable(): uint[] {
    // Hands out the tag's own array, so changes to it are written with the font.
    return this._codeTable;
  }
  /**
   * `tables` does not fill this or the two tables below when it reads; their data stays in
   * __glyphMetrics.
   */
  get fontAdvanceTable(): int[] | null {
    return this._fontAdvanceTable;
  }
  get fontBoundsTable(): SWFRectangle[] | null {
    return this._fontBoundsTable;
  }
  get fontKerningTable(): SWFKerningRecord[] | null {
    return this._fontKerningTable;
  }

  /** @internal */
  __announce(hash: string | null): void {
    announceMetrics(this, hash);
  }

  __text(indent: uint, flags: uint): string {
    const { italic, bold } = this;
    return (
      `ID: ${this.characterId}, FontName: ${this.fontName}, Italic: ${italic}, Bold: ${bold}, ` +
      `Glyphs: ${this.glyphShapeTable.length}${this.__glyphText(indent)}`
    );
  }

  __glyphText(indent: uint): string {
    const line = (blanks: uint, text: string): string => `\n${' '.repeat(indent + blanks)}${text}`;
    // A section without items leaves out its title as well.
    const section = (title: string, items: readonly string[]): string =>
      items.length ? line(2, `${title}:`) + items.map(item => line(4, item)).join('') : '';
    // Breaks a long table into lines: 40 codes at width 16 give lines of 16, 16 and 8.
    const rows = (values: readonly number[], width: uint): string[] =>
      Array.from({ length: Math.ceil(values.length / width) }, (_, y) =>
        values.slice(y * width, (y + 1) * width).join(', '),
      );
    const numbered = (values: readonly object[]): string[] => values.map((value, index) => `[${index}] ${value}`);

    const bounds = this._fontBoundsTable ?? [];
    // Boxes that are all zero say nothing, so the whole section is left out unless at least one
    // has a side other than 0.
    const hasBounds = bounds.some(({ xmin, xmax, ymin, ymax }) => xmin || xmax || ymin || ymax);
    return (
      super.__glyphText(indent) +
      (this.hasLayout
        ? line(2, `Ascent: ${this.ascent}`) + line(2, `Descent: ${this.descent}`) + line(2, `Leading: ${this.leading}`)
        : '') +
      section('CodeTable', rows(this._codeTable, 16)) +
      section('FontAdvanceTable', rows(this._fontAdvanceTable ?? [], 8)) +
      section('FontBoundsTable', hasBounds ? numbered(bounds) : []) +
      section('KerningTable', numbered(this._fontKerningTable ?? []))
    );
  }
}

/**
 * Read and written just like the second generation; only the registration and the finer unit of
 * the glyphs differ.
 */
export class TagDefineFont3 extends TagDefineFont2 {
  static {
    tagClass(this, 'DefineFont3', {
      code: 75,
      version: 8,
      level: 2,
      is: IDefinitionTag,
      initial: { unitDivisor: 20 },
    });
  }
}
