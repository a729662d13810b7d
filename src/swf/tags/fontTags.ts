/** What belongs to fonts but draws no text. Nothing reads it: it is kept to be written again. */
import type { ByteArray } from '../../core/utils/ByteArray';
import { float, of, text, ui16, ui8 } from '../codecs';
import { CSMTableHint } from '../data/constants';
import { charCode, SWFZoneRecord } from '../data/fonts';
import { type Part } from '../layout';
import { byte, notStored, reserved, rest, toTagEnd, when } from '../parts';
import { IDefinitionTag } from './ITag';
import { tag, tagClass } from './Tag';
import { fontName } from './TagDefineFont';

/** A font of the page's own text engine: a whole font file. */
export class TagDefineFont4 extends tag([
  ui16('characterId'),
  byte({ hasFontData: 0x04, italic: 0x02, bold: 0x01 }),
  text('fontName'),
  when(({ hasFontData }) => hasFontData, rest('_fontData')),
]) {
  static {
    tagClass(this, 'DefineFont4', { code: 91, version: 10, is: IDefinitionTag });
  }

  get fontData(): ByteArray {
    return this._fontData!;
  }

  __text(indent: uint, flags: uint): string {
    const { hasFontData, italic, bold } = this;
    return `ID: ${this.characterId}, FontName: ${this.fontName}, HasFontData: ${hasFontData}, Italic: ${italic}, Bold: ${bold}`;
  }
}

/** Character codes up to the end of the tag. */
const codes: Part<{ _codeTable: number[] }> = {
  read({ _codeTable, wideCodes }, data) {
    const size = wideCodes ? 2 : 1;
    while (data.position + size <= data.tagEnd) _codeTable.push(charCode.read(data, size - 1, 0));
  },
  write({ _codeTable, wideCodes }, data) {
    for (const code of _codeTable) charCode.write(data, code, wideCodes ? 1 : 0, 0);
  },
  members: [{ name: '_codeTable', type: 'Array', make: () => [] }],
};
const infoFlags = byte({
  smallText: 0x20,
  shiftJIS: 0x10,
  ansi: 0x08,
  italic: 0x04,
  bold: 0x02,
  wideCodes: 0x01,
});

/** Name and character codes for a font of the first generation. */
export class TagDefineFontInfo extends tag([
  ui16('fontId'),
  fontName(false)('fontName'),
  infoFlags,
  notStored(ui8('langCode')),
  codes,
]) {
  static {
    tagClass(this, 'DefineFontInfo', { code: 13 });
  }

  get codeTable(): uint[] {
    return this._codeTable;
  }

  __text(indent: uint, flags: uint): string {
    return `${this.__fontText()}, Codes: ${this._codeTable.length}`;
  }

  /** @internal */
  __fontText(): string {
    return `FontID: ${this.fontId}, FontName: ${this.fontName}, Italic: ${this.italic}, Bold: ${this.bold}`;
  }
}

export class TagDefineFontInfo2 extends tag(
  [ui16('fontId'), fontName(false)('fontName'), infoFlags, ui8('langCode'), codes],
  TagDefineFontInfo,
) {
  static {
    tagClass(this, 'DefineFontInfo2', { code: 62, version: 6, level: 2 });
  }

  __text(indent: uint, flags: uint): string {
    return `${this.__fontText()}, LanguageCode: ${this.langCode}, Codes: ${this._codeTable.length}`;
  }
}

export class TagDefineFontName extends tag([ui16('fontId'), text('fontName', 'fontCopyright')]) {
  static {
    tagClass(this, 'DefineFontName', { code: 88, version: 9 });
  }

  __text(indent: uint, flags: uint): string {
    return `FontID: ${this.fontId}, Name: ${this.fontName}, Copyright: ${this.fontCopyright}`;
  }
}

/** Where the stems of a font's glyphs lie. */
export class TagDefineFontAlignZones extends tag([
  ui16('fontId'),
  byte({}, { csmTableHint: 0xc0 }),
  toTagEnd('_zoneTable', of(SWFZoneRecord)),
]) {
  static {
    tagClass(this, 'DefineFontAlignZones', { code: 73, version: 8 });
  }

  get zoneTable(): SWFZoneRecord[] {
    return this._zoneTable;
  }

  __text(indent: uint, flags: uint): string {
    const zones = this._zoneTable.map((zone, index) => `\n${' '.repeat(indent + 2)}[${index}] ${zone}`);
    const hint = CSMTableHint.toString(this.csmTableHint);
    return `FontID: ${this.fontId}, CSMTableHint: ${hint}, Records: ${zones.length}${zones.join('')}`;
  }
}

/** How the edges of a text are smoothed. */
export class TagCSMTextSettings extends tag([
  ui16('textId'),
  byte({}, { useFlashType: 0xc0, gridFit: 0x38 }),
  float('thickness', 'sharpness'),
  reserved(0),
]) {
  static {
    tagClass(this, 'CSMTextSettings', { code: 74, version: 8 });
  }

  __text(indent: uint, flags: uint): string {
    return (
      `TextID: ${this.textId}, UseFlashType: ${this.useFlashType}, GridFit: ${this.gridFit}, ` +
      `Thickness: ${this.thickness}, Sharpness: ${this.sharpness}`
    );
  }
}
