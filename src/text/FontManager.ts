import { as3 } from '../kernel/class';
import type { FontMetrics } from './engine/FontMetrics';
import { Font } from './Font';
import { FontDefferedParams } from './FontDefferedParams';
import { FontInstance } from './FontInstance';
import type { TextFormat } from './TextFormat';
import type { TextRange } from './TextRange';

/** The loaded faces. Texts refer to them by their ids, small numbers that are never used again. */
export class FontManager {
  static {
    as3(this, 'flash.__native.text::FontManager');
  }

  static _inited: int = 0;
  /** By id; an unloaded face leaves a gap. */
  static _fonts: (FontInstance | null)[] = [];

  static init(): void {
    if (FontManager._inited) return;
    FontManager._inited = 1;
    FontManager._fonts = [];
  }

  /** Throws when the file is damaged. Nobody finds the font then, and texts take another one. */
  static loadFont(font: Font, file: Uint8Array): void {
    const id = FontManager._fonts.length;
    const instance = new FontInstance(font.__getWebFontName()!, id);
    try {
      instance.load(file);
    } catch (error) {
      Font.__unregister(font);
      throw error;
    }
    FontManager._fonts.push(instance);
    const params = FontDefferedParams.pop(Font.__getHash(font._fontName, font._fontId, font._fontHash));
    if (!params) return;
    font.__setFontStyle(params._style);
    instance.setParams(params._ascent, params._descent);
  }

  static unloadFont(id: int): void {
    const instance = FontManager._fonts[id];
    if (!instance) return;
    instance.unload();
    FontManager._fonts[id] = null;
  }

  /** The id of the face with a font's web name, or −1. */
  static getFontID(webFontName: string | null): int {
    return FontManager._fonts.findIndex(instance => instance !== null && instance._fontName === webFontName);
  }

  /** Gives the lines of a face another height, in font units. */
  static setFontParams(id: int, ascent: int, descent: int): void {
    FontManager._fonts[id]?.setParams(ascent, descent);
  }

  static getFontMetrics(id: int, size: number): FontMetrics | null {
    return FontManager._fonts[id]?.getFontMetrics(size) ?? null;
  }
  // --- Measures of texts ---------------------------------------------------------------------------------------------

  /** The width of the characters from `start` to before `end`. Like all measures of a format without a face, 0. */
  static textWidth(format: TextFormat, text: string, start: int, end: int): number {
    const instance = FontManager._fonts[format.__fontID()];
    if (!instance || text === '') return 0;
    return instance.textWidth(format._size!, text, start, end) + (end - start) * format.letterSpacing;
  }

  /** What a line takes. */
  static textHeight(format: TextFormat): number {
    return FontManager._fonts[format.__fontID()]?.textHeight(format._size!) ?? 0;
  }

  static textAscent(format: TextFormat): number {
    return FontManager._fonts[format.__fontID()]?.textAscent(format._size!) ?? 0;
  }

  /** Where a character of a run stands, counted from the run's start, as it is drawn: in whole font sizes. */
  static charHBoundaries(run: TextRange, text: string, index: int, out: HorizontalBox): boolean {
    const { _format: format, _start: start, _end: end } = run;
    const instance = FontManager._fonts[format.__fontID()];
    if (!instance || index < start || index >= end) return false;
    const scale = instance.getScale(Math.trunc(format._size!));
    let glyph = instance.getGlyph(text.charCodeAt(start));
    let x = 0;
    for (let i = start; i < index; i++) {
      const next = instance.getGlyph(text.charCodeAt(i + 1));
      x += (glyph._advanceWidth + instance.getKernAdvance(glyph, next)) * scale + format.letterSpacing;
      glyph = next;
    }
    out.x = x;
    out.width = glyph._advanceWidth * scale;
    return true;
  }

  /** The character at a distance from the character `start`; that itself for a place behind the last one. */
  static charIndexAtPoint(format: TextFormat, text: string, x: number, start: int = 0, end: int = -1): int {
    const instance = FontManager._fonts[format.__fontID()];
    if (!instance) return start;
    const stop = end < 0 ? text.length : end;
    const scale = instance.getScale(Math.trunc(format._size!));
    let pen = 0;
    for (let i = start; i < stop; i++) {
      const glyph = instance.getGlyph(text.charCodeAt(i));
      const left = pen + glyph._leftSideBearing * scale;
      const width = glyph._advanceWidth * scale;
      if (x < left) return Math.max(i - 1, start);
      if (x <= left + width) return i;
      const kerning =
        i + 1 < stop ? instance.getKernAdvance(glyph, instance.getGlyph(text.charCodeAt(i + 1))) * scale : 0;
      pen += width + kerning + format.letterSpacing;
    }
    return start;
  }
}

interface HorizontalBox {
  x: number;
  width: number;
}
