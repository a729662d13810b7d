/*
 * Describes the small records inside fonts: kerning pairs and the alignment zones of glyphs. The
 * layouts do the reading and writing, and the classes add little beyond their text. The one choice
 * made from outside is the width of character codes, which reaches `charCode` as the variant of
 * the record.
 */
import { as3 } from '../../kernel/class';
import { codec, float16, of, si16, ui8 } from '../codecs';
import { record } from '../layout';
import { byte, list } from '../parts';
import type { SWFData } from '../SWFData';

/** A character code; the fonts that need it store two bytes for each. */
export const charCode = codec<number>('uint', 0, {
  // Code 65 takes the single byte 41 when narrow, and 41 00 when wide. Reader and writer must be
  // given the same width, or everything after the code shifts.
  read: (data, isWide) => (isWide ? data.readUI16() : data.readUI8()),
  write: (data, value, isWide) => (isWide ? data.writeUI16(value) : data.writeUI8(value)),
});

export class SWFKerningRecord extends record([charCode('code1', 'code2'), si16('adjustment')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFKerningRecord');
  }

  constructor(data: SWFData | null = null, wideCodes: boolean = false) {
    // The flag becomes variant 1 or 0, which `charCode` receives as `isWide`; `adjustment` has 16
    // bits either way.
    super(data, wideCodes ? 1 : 0);
  }

  toString(indent: uint = 0): string {
    return `Code1: ${this.code1}, Code2: ${this.code2}, Adjustment: ${this.adjustment}`;
  }
}

export class SWFZoneData extends record([float16('alignmentCoordinate', 'range')]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFZoneData');
  }

  toString(): string {
    return `(${this.alignmentCoordinate},${this.range})`;
  }
}

/** Where the stems of a glyph lie, for fitting them to the pixel grid. */
export class SWFZoneRecord extends record([
  list('_zoneData', ui8, of(SWFZoneData)),
  byte({ maskX: 0x01, maskY: 0x02 }),
]) {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFZoneRecord');
  }

  /**
   * Returns the array of the record itself, so changes to it change the record.
   */
  get zoneData(): SWFZoneData[] {
    return this._zoneData;
  }

  toString(indent: uint = 0): string {
    const zones = this._zoneData.map((zone, index) => `, ${index}: ${zone}`).join('');
    return `MaskY: ${this.maskY}, MaskX: ${this.maskX}${zones}`;
  }
}
