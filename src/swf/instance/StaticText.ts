/*
 * Turns the records of a text tag into a flat list of placed glyphs for the public StaticText.
 * Colour, alpha and position carry over from record to record, and a record changes just those
 * that its style flags name. Glyphs, plain text and bounds are stored together before the object
 * is marked dirty.
 */
import { DIRTY_CONTENT } from '../../display/internal/bits';
import { as3 } from '../../kernel/class';
import { FontLookup, FontPosture, FontWeight } from '../../text/engine/constants';
import { ElementFormat } from '../../text/engine/ElementFormat';
import { FontDescription } from '../../text/engine/FontDescription';
import { StaticText as PublicStaticText } from '../../text/StaticText';
import type { StaticTextGlyph } from '../../text/StaticTextInternal';
import { HAS_COLOR, HAS_X, HAS_Y } from '../data/texts';
import { tellFont } from '../lacks';
import { TagDefineFont2 } from '../tags/TagDefineFont';
import type { TagDefineText } from '../tags/TagDefineText';
import { showsTag } from './showsTag';

/** The first texts of movies had no alpha. */
const LEVEL_WITH_ALPHA = 2;

/** A text of a movie. Each character stands where the movie says. */
export class StaticText extends showsTag<TagDefineText, typeof PublicStaticText>(PublicStaticText, 'StaticText') {
  static {
    as3(this, 'flash.__native.format.swf.instance::StaticText');
  }

  override __build({ textBounds, textMatrix: { tx, ty }, records }: TagDefineText): void {
    const movie = this.__data!;
    const glyphs: StaticTextGlyph[] = [];
    let [x, y, color, alpha] = [tx, ty, 0, 1];
    for (const { styles, fontId, textColor, xOffset, yOffset, textHeight, level, glyphEntries } of records) {
      if (styles & HAS_COLOR) {
        // The low 24 bits are the colour and the top 8 the alpha: 0x80 there gives 128 / 255,
        // about 0.5. The unsigned shift keeps a set top bit from making it negative.
        color = textColor & 0xffffff;
        if (level >= LEVEL_WITH_ALPHA) alpha = (textColor >>> 24) / 255;
      }
      // Offsets count from the text's origin, not from the last glyph. Without the flag, x goes on
      // where the previous record's glyphs ended.
      if (styles & HAS_X) x = tx + xOffset;
      if (styles & HAS_Y) y = ty + yOffset;
      const font = movie.getDefinitionTag(fontId);
      // The glyphs are skipped and x doesn't advance, but the record's colour and position still
      // hold for the next one.
      if (!(font instanceof TagDefineFont2)) continue;
      tellFont(font, movie);
      const description = new FontDescription(
        font.fontName,
        FontWeight.NORMAL,
        FontPosture.NORMAL,
        FontLookup.EMBEDDED_CFF,
      );
      description.__setCharacterId(font.characterId, movie.getHash());
      const elementFormat = new ElementFormat(description, textHeight, color, alpha);
      for (const { index, advance } of glyphEntries) {
        // With x at 15 and advances of 8, glyphs stand at 15 and 23, and x ends at 31. An index
        // outside the table gives code 0.
        glyphs.push({ elementFormat, charCode: font._codeTable[index]! | 0, x, y });
        x += advance;
      }
    }
    const internal = this.__internal;
    internal.__glyphs = glyphs;
    // One UTF-16 unit for each glyph, so that positions in the text and in the glyph list agree.
    internal.__text = glyphs.map(({ charCode }) => String.fromCharCode(charCode)).join('');
    internal.__bounds = textBounds;
    this.__setDirty(DIRTY_CONTENT);
  }

  /** The text itself stays. */
  override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
    const internal = this.__internal;
    if (swfUID >= 0 && swfUID === internal.__swfUID) internal.__glyphs = internal.__bounds = null;
    super.__stopAllMovieClips(forUnload, swfUID);
  }
}
