import type { ElementFormat } from './engine/ElementFormat';
import { FontFaces } from './FontFaces';
import type { FontGlyph } from './FontGlyph';
import type { TextFormat } from './TextFormat';
import type { TextRange } from './TextRange';

/** Where something stands on its line. */
interface HorizontalBox {
  x: number;
  width: number;
}

/** What the text engine measures. */
export interface LineElement {
  _charCode: uint;
  _width: number;
  _ascent: number;
  _descent: number;
  _kernAdvance: number;
}

/** Combining marks stand on the character before them, which is kerned with the next one as if they weren't there. */
const isMark = (code: uint): boolean => code >= 0x300 && code <= 0x36f;

/** Measures texts. Without a face everything is 0. */
export abstract class TextRuler extends FontFaces {
  /** With the letter spacing behind each character, the last one too. */
  static textWidth(format: TextFormat, text: string, start: int, end: int): number {
    const face = FontFaces._fonts[format.__fontID()];
    if (!face || !text) return 0;
    return face.textWidth(format._size!, text, start, end) + (end - start) * (format._letterSpacing ?? 0);
  }

  static textHeight(format: TextFormat): number {
    return FontFaces._fonts[format.__fontID()]?.textHeight(format._size!) ?? 0;
  }

  static textAscent(format: TextFormat): number {
    return FontFaces._fonts[format.__fontID()]?.textAscent(format._size!) ?? 0;
  }

  /** Where a character begins, counted from its run, and how wide it is. False when the run doesn't have it. */
  static charHBoundaries({ _format, _start, _end }: TextRange, text: string, index: int, out: HorizontalBox): boolean {
    const face = FontFaces._fonts[_format.__fontID()];
    if (!face || index < _start || index >= _end) return false;
    const scale = face.getScale(Math.trunc(_format._size!));
    const spacing = _format._letterSpacing ?? 0;
    let x = 0;
    let glyph = face.getGlyph(text.charCodeAt(_start));
    for (let i = _start; i < index; i++) {
      const next = face.getGlyph(text.charCodeAt(i + 1));
      x += (glyph._advanceWidth + face.getKernAdvance(glyph, next)) * scale + spacing;
      glyph = next;
    }
    out.x = x;
    out.width = glyph._advanceWidth * scale;
    return true;
  }

  /** The place between two characters of a run that is nearest to `x`, counted from the run. */
  static caretIndexAtPoint({ _format, _start, _end }: TextRange, text: string, x: number): int {
    const face = FontFaces._fonts[_format.__fontID()];
    if (!face) return _start;
    const scale = face.getScale(Math.trunc(_format._size!));
    const spacing = _format._letterSpacing ?? 0;
    let pen = 0;
    for (let i = _start; i < _end; i++) {
      const glyph = face.getGlyph(text.charCodeAt(i));
      const width = glyph._advanceWidth * scale;
      if (x < pen + width / 2) return i;
      pen += width + spacing;
      if (i + 1 < _end) pen += face.getKernAdvance(glyph, face.getGlyph(text.charCodeAt(i + 1))) * scale;
    }
    return _end;
  }

  /** The character at `x`, counted from `start`; `start` for what lies beyond the last one. */
  static charIndexAtPoint(format: TextFormat, text: string, x: number, start: int = 0, end: int = -1): int {
    const id = format.__fontID();
    if (id < 0) return start;
    const face = FontFaces._fonts[id];
    if (!face) return 0;
    const stop = end < 0 ? text.length : end;
    const scale = face.getScale(Math.trunc(format._size!));
    const spacing = format._letterSpacing ?? 0;
    let pen = 0;
    for (let i = start; i < stop; i++) {
      const glyph = face.getGlyph(text.charCodeAt(i));
      const left = pen + glyph._leftSideBearing * scale;
      // Before the box of this character lies the gap behind the one before it.
      if (x < left) return Math.max(i - 1, start);
      if (x <= left + glyph._advanceWidth * scale) return i;
      pen += glyph._advanceWidth * scale + spacing;
      if (i + 1 < stop) pen += face.getKernAdvance(glyph, face.getGlyph(text.charCodeAt(i + 1))) * scale;
    }
    return start;
  }

  /** What the format's face has of a text, and its line breaks. Without a face it is the whole text. */
  static drawableText(format: TextFormat, text: string): string {
    const face = FontFaces._fonts[format.__fontID()];
    if (!face) return text;
    return text.replace(/[^\n]/g, character => (face.getGlyph(character.charCodeAt(0))._found ? character : ''));
  }

  /** The multiple of `step` that lies nearest. */
  static alignSizeToIntPixels(value: number, step: number): number {
    const rest = value % step;
    return rest < step / 2 ? value - rest : value + step - rest;
  }

  // --- For the text engine -------------------------------------------------------------------------------------------

  /** Measures the elements from `start` to before `end`. Their widths are whole pixels. */
  static formatElements(format: ElementFormat, elements: readonly LineElement[], start: int, end: int): void {
    const face = FontFaces._fonts[format.__fontID()];
    if (!face) return;
    const size = Math.trunc(format.fontSize);
    const scale = face.getScale(size);
    const ascent = face.textTypoAscent(size);
    const descent = face.textTypoDescent(size);
    const pixel = face.pixelSizeInPoints(size);
    let before: { element: LineElement; glyph: FontGlyph } | null = null;
    for (let i = start; i < end; i++) {
      const element = elements[i]!;
      const glyph = face.getGlyph(element._charCode);
      if (!isMark(element._charCode)) {
        if (before) before.element._kernAdvance = face.getKernAdvance(before.glyph, glyph) * scale;
        before = { element, glyph };
      }
      element._width = Math.round(TextRuler.alignSizeToIntPixels(glyph._advanceWidth, pixel)) * scale;
      element._ascent = ascent;
      element._descent = descent;
    }
  }

  static elementFormatAscent(format: ElementFormat): number {
    return FontFaces._fonts[format.__fontID()]?.textTypoAscent(Math.trunc(format.fontSize)) ?? 0;
  }

  static elementFormatDescent(format: ElementFormat): number {
    return FontFaces._fonts[format.__fontID()]?.textTypoDescent(Math.trunc(format.fontSize)) ?? 0;
  }

  /** Undefined for a format without a font. */
  static glyphIndex(format: ElementFormat, code: uint): int | undefined {
    const id = format.__fontID();
    return id < 0 ? undefined : (FontFaces._fonts[id]?.getGlyph(code)._glyphIndex ?? 0);
  }
}
