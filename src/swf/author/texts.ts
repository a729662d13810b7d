/*
 * Turns strings into text tags of two kinds. Static text is laid out here: glyph by glyph, with
 * advances, baselines and bounds computed from the font's measures. A text field only stores its
 * string, its box and its settings, with flags that tell which of them count. Measures of the font
 * are fractions of the text size, so they are multiplied by it to get pixels.
 */
import { SWFMatrix } from '../data/SWFMatrix';
import { SWFRectangle } from '../data/SWFRectangle';
import { HAS_X, HAS_Y, SWFGlyphEntry, SWFTextRecord } from '../data/texts';
import {
  AUTO_SIZE,
  BORDER,
  HAS_FONT,
  HAS_LAYOUT,
  HAS_MAX_LENGTH,
  HAS_TEXT,
  HAS_TEXT_COLOR,
  HTML,
  MULTILINE,
  NO_SELECT,
  PASSWORD,
  READ_ONLY,
  TagDefineEditText,
  TagDefineText2,
  USE_OUTLINES,
  WORD_WRAP,
} from '../tags/TagDefineText';
import type { Font } from './Font';
import { twips } from './Outline';
import { argb, type Color } from './styles';

export interface TextOptions {
  font: Font;
  /** The height of a line, in whole pixels. */
  size?: uint;
  color?: Color;
}

/** A text that never changes; each line of it is a run. Its upper left corner is at (0, 0). */
export function defineText(characterId: uint, text: string, options: TextOptions): TagDefineText2 {
  const { font, size = 12, color = 0 } = options;
  const tag = new TagDefineText2();
  tag.characterId = characterId;
  tag.textMatrix = new SWFMatrix();
  let width = 0;
  tag.records = text.split('\n').map((line, row) => {
    // Advances are rounded to twentieths of a pixel, the unit of the format: 0.53 at size 12 is
    // 6.36 pixels, or 127.2 twentieths, and becomes 6.35. The width below sums these rounded
    // values, so it matches what is written.
    const glyphEntries = font
      .glyphsOf(line)
      .map(({ index, advance }) =>
        Object.assign(new SWFGlyphEntry(), { index, advance: Math.round(advance * size * 20) / 20 }),
      );
    // The widest line decides the width of the bounds.
    width = Math.max(
      width,
      glyphEntries.reduce((sum, { advance }) => sum + advance, 0),
    );
    return Object.assign(new SWFTextRecord(), {
      level: tag.level,
      styles: HAS_X | HAS_Y,
      fontId: font.id,
      textHeight: size,
      textColor: argb(color),
      xOffset: 0,
      yOffset: Math.round((font.ascent + row) * size * 20) / 20,
      glyphEntries,
    });
  });
  // Baselines are one text size apart. With an ascent of 0.9, a descent of 0.2 and three lines at
  // size 12, this gives (0.9 + 2 + 0.2) * 12 = 37.2 pixels.
  const height = (font.ascent + tag.records.length - 1 + font.descent) * size;
  tag.textBounds = new SWFRectangle().__setTwips(0, twips(width), 0, twips(height));
  return tag;
}

export interface FieldOptions extends Partial<TextOptions> {
  width: number;
  height: number;
  text?: string;
  align?: 'left' | 'right' | 'center' | 'justify';
  /** Extra pixels between lines. */
  leading?: number;
  /** Players can write into it, at most so many characters. */
  isInput?: boolean;
  maxLength?: uint;
  isHTML?: boolean;
  isMultiline?: boolean;
  wrapsWords?: boolean;
  isPassword?: boolean;
  isSelectable?: boolean;
  hasBorder?: boolean;
  /** Grows with its text. */
  isAutoSize?: boolean;
}

const aligns = { left: 0, right: 1, center: 2, justify: 3 };

/** A text field. */
export function defineEditText(characterId: uint, options: FieldOptions): TagDefineEditText {
  const { width, height, text, font, size = 12, color = 0, align = 'left', leading = 0, maxLength } = options;
  const tag = new TagDefineEditText();
  // Object keys are strings, hence the `+` before the flag is combined. Any truthy value sets its
  // flag, so a font can stand for itself.
  const flags = (values: Record<uint, unknown>): uint =>
    Object.entries(values).reduce((sum, [flag, isSet]) => sum | (isSet ? +flag : 0), 0);
  // Text and maximum length are compared with undefined, so an empty text or a limit of 0 still
  // sets its flag.
  tag.flags1 = flags({
    [HAS_TEXT]: text !== undefined,
    [WORD_WRAP]: options.wrapsWords,
    [MULTILINE]: options.isMultiline,
    [PASSWORD]: options.isPassword,
    [READ_ONLY]: !options.isInput,
    [HAS_TEXT_COLOR]: true,
    [HAS_MAX_LENGTH]: maxLength !== undefined,
    [HAS_FONT]: font,
  });
  // Unless told otherwise, a field is selectable exactly when it takes input.
  tag.flags2 = flags({
    [AUTO_SIZE]: options.isAutoSize,
    [HAS_LAYOUT]: true,
    [NO_SELECT]: !(options.isSelectable ?? options.isInput),
    [BORDER]: options.hasBorder,
    [HTML]: options.isHTML,
    [USE_OUTLINES]: font,
  });
  // Members without a value get 0 or null here; the flags above already mark them as absent.
  return Object.assign(tag, {
    characterId,
    bounds: new SWFRectangle().__setTwips(0, twips(width), 0, twips(height)),
    fontId: font?.id ?? 0,
    fontHeight: twips(size),
    textColor: argb(color),
    maxLength: maxLength ?? 0,
    align: aligns[align],
    leading: twips(leading),
    variableName: '',
    initialText: text ?? null,
  });
}
