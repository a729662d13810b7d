import { ASMMemOwner } from '../../kernel/codec/ASMMemOwner';
import { CPPFont } from '../../kernel/codec/CPPFont';
import { withBlock } from '../../kernel/codec/withBlock';
import { Error } from '../../kernel/errors';
import { SWFRectangle } from '../data/SWFRectangle';
import { SWFShape } from '../data/SWFShape';
import { fontKey } from '../tags/fontMetrics';
import { TagDefineFont3 } from '../tags/TagDefineFont';
import type { Character } from './Character';

export interface FontOptions {
  /** The family, by which texts and scripts know the font. */
  name: string;
  isBold?: boolean;
  isItalic?: boolean;
  /** What texts may use; without it, the printable characters of ASCII. */
  characters?: string;
  /** The font's number in the movie, where the application knows it by one. What is defined next counts on from there. */
  id?: uint;
}

const ASCII = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i)).join('');

/** The square that movies draw glyphs in, and how much finer they count. */
const EM = 1024;
const FINER = 20;

/** A TrueType font as a movie refers to it. */
export class Font implements Character {
  readonly tag = new TagDefineFont3();
  /** Character code → its glyph, and the way to the next one in parts of the font size. */
  private readonly glyphs = new Map<uint, { index: uint; advance: number }>();
  /** From the baseline to the top and the bottom of a line, in parts of the font size. */
  readonly ascent: number;
  readonly descent: number;
  /** By how much glyphs move together or apart, by both their characters. */
  private readonly kerning: ReadonlyMap<string, number>;

  constructor(
    readonly id: uint,
    readonly file: Uint8Array<ArrayBuffer>,
    { name, isBold = false, isItalic = false, characters = ASCII }: FontOptions,
  ) {
    const codes = [...new Set(Array.from({ length: characters.length }, (_, i) => characters.charCodeAt(i)))].sort(
      (a, b) => a - b,
    );
    const face = readFace(file, codes);
    if (!face) throw new Error(`The file of the font "${name}" is no TrueType font.`);
    const { unitsPerEm, ascent, descent, advances } = face;
    codes.forEach((code, index) => this.glyphs.set(code, { index, advance: advances[index]! / unitsPerEm }));
    this.ascent = ascent / unitsPerEm;
    this.descent = descent / unitsPerEm;
    this.kerning = face.kerning;
    const { tag } = this;
    Object.assign(tag, { characterId: id, fontName: name, bold: isBold, italic: isItalic });
    Object.assign(tag, { hasLayout: true, wideCodes: true, wideOffsets: true });
    // The runtime reads the heights in the units of the font file.
    tag.ascent = ascent * FINER;
    tag.descent = descent * FINER;
    tag._codeTable = codes;
    // Nobody draws the outlines, but without them there would be no character codes either.
    tag.glyphShapeTable = codes.map(() => new SWFShape());
    tag._fontAdvanceTable = advances.map(advance => Math.round((advance * EM * FINER) / unitsPerEm));
    tag._fontBoundsTable = codes.map(() => new SWFRectangle().__setTwips(0, 0, 0, 0));
  }

  /** The glyphs of a text with the ways between them, or an error that names the missing character. */
  glyphsOf(text: string): { index: uint; advance: number }[] {
    return Array.from({ length: text.length }, (_, i) => {
      const glyph = this.glyphs.get(text.charCodeAt(i));
      if (!glyph) throw new Error(`The font "${this.tag.fontName}" was defined without "${text[i]}".`);
      return { index: glyph.index, advance: glyph.advance + (this.kerning.get(text.slice(i, i + 2)) ?? 0) };
    });
  }

  /** The key under which the application embeds the file for a movie with this hash name. */
  keyFor(hash: string): string {
    return fontKey(this.tag, hash);
  }
}

interface Face {
  unitsPerEm: uint;
  ascent: uint;
  descent: uint;
  advances: uint[];
  kerning: Map<string, number>;
}

const readFace = (file: Uint8Array, codes: readonly uint[]): Face | null =>
  withBlock(file, ASMMemOwner.OWNER_FONT, address => {
    const font = new CPPFont(0);
    font.load(address);
    const { unitsPerEm, usWinAscent: ascent, usWinDescent: descent } = font;
    const glyphs = codes.map(code => font.getGlyph(code));
    const kerning = new Map<string, number>();
    glyphs.forEach((left, i) =>
      glyphs.forEach((right, j) => {
        const distance = font.kernAdvance(left.index, right.index);
        if (distance) kerning.set(String.fromCharCode(codes[i]!, codes[j]!), distance / unitsPerEm);
      }),
    );
    font.delete();
    return unitsPerEm ? { unitsPerEm, ascent, descent, advances: glyphs.map(g => g.advanceWidth), kerning } : null;
  });
