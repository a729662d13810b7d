import { as3 } from '../../kernel/class';
import type { SWFData } from '../SWFData';
import { ColorUtils } from '../utils/ColorUtils';

/** A glyph of a static text: its index in the font, and the way to the next one in pixels. */
export class SWFGlyphEntry {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFGlyphEntry');
  }

  index: uint;
  advance: number;

  constructor(data: SWFData | null = null, glyphBits: uint = 0, advanceBits: uint = 0) {
    this.index = 0;
    this.advance = NaN;
    if (data) this.parse(data, glyphBits, advanceBits);
  }

  parse(data: SWFData, glyphBits: uint, advanceBits: uint): void {
    this.index = data.readUB(glyphBits);
    this.advance = data.readSB(advanceBits) / 20;
  }

  publish(data: SWFData, glyphBits: uint, advanceBits: uint): void {
    data.writeUB(glyphBits, this.index);
    data.writeSB(advanceBits, Math.round(this.advance * 20));
  }

  clone(): SWFGlyphEntry {
    const copy = new SWFGlyphEntry();
    copy.index = this.index;
    copy.advance = this.advance;
    return copy;
  }

  toString(): string {
    return `[SWFGlyphEntry] Index: ${this.index}, Advance: ${this.advance}`;
  }
}

const HAS_FONT = 0x08;
export const HAS_COLOR = 0x04;
export const HAS_Y = 0x02;
export const HAS_X = 0x01;

/**
 * A run of glyphs of a static text. Font, colour, place and height that the file leaves out are those of the run before;
 * the first run of a text may leave them unset too.
 */
export class SWFTextRecord {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFTextRecord');
  }

  /** The highest flag. Every run has it: one that only repeats the run before would else read as the end of the text. */
  type: uint = 1;
  /** The flags as they were read. */
  styles: uint = 0;
  fontId!: uint;
  textColor!: uint;
  /** In whole pixels. */
  textHeight!: uint;
  xOffset!: number;
  yOffset!: number;
  glyphEntries: SWFGlyphEntry[] = [];
  level!: uint;

  constructor(
    data: SWFData | null = null,
    glyphBits: uint = 0,
    advanceBits: uint = 0,
    previous: SWFTextRecord | null = null,
    level: uint = 1,
  ) {
    if (data) this.parse(data, glyphBits, advanceBits, previous, level);
  }

  parse(
    data: SWFData,
    glyphBits: uint,
    advanceBits: uint,
    previous: SWFTextRecord | null = null,
    level: uint = 1,
  ): void {
    this.level = level;
    const styles = (this.styles = data.readUI8());
    this.type = styles >> 7;
    if (previous) {
      this.fontId = previous.fontId;
      this.textColor = previous.textColor;
      this.xOffset = previous.xOffset;
      this.yOffset = previous.yOffset;
      this.textHeight = previous.textHeight;
    }
    if (styles & HAS_FONT) this.fontId = data.readUI16();
    if (styles & HAS_COLOR) this.textColor = level < 2 ? data.readRGB() : data.readRGBA();
    if (styles & HAS_X) this.xOffset = data.readSI16() / 20;
    if (styles & HAS_Y) this.yOffset = data.readSI16() / 20;
    if (styles & HAS_FONT) this.textHeight = Math.trunc(data.readUI16() / 20);
    const count = data.readUI8();
    data.bitsPending = 0;
    for (let i = 0; i < count; i++) this.glyphEntries.push(new SWFGlyphEntry(data, glyphBits, advanceBits));
  }

  /** Writes what differs from the run before, and every place that is given: without one, the text goes on where that run ends. */
  publish(
    data: SWFData,
    glyphBits: uint,
    advanceBits: uint,
    previous: SWFTextRecord | null = null,
    level: uint = 1,
  ): void {
    const { styles, fontId, textColor, textHeight, xOffset, yOffset, glyphEntries } = this;
    const hasFont = !previous || fontId !== previous.fontId || textHeight !== previous.textHeight;
    const hasColor = !previous || textColor !== previous.textColor;
    const hasX = !previous || (styles & HAS_X) !== 0 || xOffset !== previous.xOffset;
    const hasY = !previous || (styles & HAS_Y) !== 0 || yOffset !== previous.yOffset;
    data.writeUI8(
      (this.type << 7) |
        (hasFont ? HAS_FONT : 0) |
        (hasColor ? HAS_COLOR : 0) |
        (hasY ? HAS_Y : 0) |
        (hasX ? HAS_X : 0),
    );
    if (hasFont) data.writeUI16(fontId);
    if (hasColor && level < 2) data.writeRGB(textColor);
    else if (hasColor) data.writeRGBA(textColor);
    if (hasX) data.writeSI16(Math.round(xOffset * 20));
    if (hasY) data.writeSI16(Math.round(yOffset * 20));
    if (hasFont) data.writeUI16(textHeight * 20);
    data.writeUI8(glyphEntries.length);
    data.bitsPending = 0;
    for (const entry of glyphEntries) entry.publish(data, glyphBits, advanceBits);
  }

  clone(): SWFTextRecord {
    const copy = Object.assign(new SWFTextRecord(), this);
    copy.glyphEntries = this.glyphEntries.map(entry => entry.clone());
    return copy;
  }

  toString(indent: uint = 0): string {
    const { styles, textColor } = this;
    const color = this.level < 2 ? ColorUtils.rgbToString(textColor) : ColorUtils.rgbaToString(textColor);
    const items = [
      `Glyphs: ${this.glyphEntries.length}`,
      ...(styles & HAS_FONT ? [`FontID: ${this.fontId}`, `Height: ${this.textHeight}`] : []),
      ...(styles & HAS_COLOR ? [`Color: ${color}`] : []),
      ...(styles & HAS_X ? [`XOffset: ${this.xOffset}`] : []),
      ...(styles & HAS_Y ? [`YOffset: ${this.yOffset}`] : []),
    ];
    const glyphs = this.glyphEntries.map((entry, index) => `\n${' '.repeat(indent + 2)}[${index}] ${entry}`);
    return items.join(', ') + glyphs.join('');
  }
}
