import type { FontMetrics } from './engine/FontMetrics';
import { Font } from './Font';
import { FontDefferedParams } from './FontDefferedParams';
import { FontInstance } from './FontInstance';

/** The loaded faces. Texts refer to them by their ids, small numbers that are never used again. */
export abstract class FontFaces {
  static _inited: int = 0;
  /** By id; an unloaded face leaves a gap. */
  static readonly _fonts: (FontInstance | null)[] = [];

  static init(): void {
    FontFaces._inited = 1;
  }

  /** Throws when the file is damaged. Nobody finds the font then, and texts take another one. */
  static loadFont(font: Font, file: Uint8Array): void {
    const id = FontFaces._fonts.length;
    const instance = new FontInstance(font.__getWebFontName()!, id);
    try {
      instance.load(file);
    } catch (error) {
      Font.__unregister(font);
      throw error;
    }
    FontFaces._fonts.push(instance);
    const params = FontDefferedParams.pop(Font.__getHash(font._fontName, font._fontId, font._fontHash));
    if (!params) return;
    font.__setFontStyle(params._style);
    instance.setParams(params._ascent, params._descent);
  }

  static unloadFont(id: int): void {
    const instance = FontFaces._fonts[id];
    if (!instance) return;
    instance.unload();
    FontFaces._fonts[id] = null;
  }

  /** The id of the face with a font's web name, or −1. */
  static getFontID(webFontName: string | null): int {
    return FontFaces._fonts.findIndex(instance => instance !== null && instance._fontName === webFontName);
  }

  /** Gives the lines of a face another height, in font units. */
  static setFontParams(id: int, ascent: int, descent: int): void {
    FontFaces._fonts[id]?.setParams(ascent, descent);
  }

  static getFontMetrics(id: int, size: number): FontMetrics | null {
    return FontFaces._fonts[id]?.getFontMetrics(size) ?? null;
  }
}
