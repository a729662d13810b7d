import { Font } from '../../text/Font';
import { FontDefferedParams } from '../../text/FontDefferedParams';
import { FontManager } from '../../text/FontManager';
import { FontStyle } from '../../text/FontStyle';

interface FontName {
  fontName: string | null;
  characterId: uint;
  bold: boolean;
  italic: boolean;
}
interface FontTag extends FontName {
  ascent: uint;
  descent: uint;
}

/** The key under which the application holds the file for a font of the movie with this hash name. */
export const fontKey = ({ fontName, characterId, bold, italic }: FontName, hash: string): string =>
  `embedded|${FontStyle.__getFontStyle(bold, italic)}::${hash}|${characterId}|${fontName}`;

/**
 * Text is drawn with a font file that stands for the movie's font, under its name, its id and the movie's hash. It gets the
 * style and the height of the movie's font; if it isn't loaded yet, they wait for it.
 */
export function announceMetrics(tag: FontTag, hash: string | null): void {
  const { fontName, characterId } = tag;
  const style = FontStyle.__getFontStyle(tag.bold, tag.italic);
  const ascent = Math.trunc(tag.ascent / 20);
  const descent = Math.trunc(tag.descent / 20);
  const font = Font.__findEmbeddedFont(fontName, characterId, hash);
  if (!font) {
    FontDefferedParams.push(Font.__getHash(fontName, characterId, hash), ascent, descent, style);
    return;
  }
  font.__setFontStyle(style);
  const index = FontManager.getFontID(font.__getWebFontName());
  if (index >= 0) FontManager.setFontParams(index, ascent, descent);
}
