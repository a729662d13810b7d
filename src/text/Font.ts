import { as3 } from '../kernel/class';
import { FontFaces } from './FontFaces';
import { FontType } from './FontType';

/** "device|bold::family" or "embedded|regular::hash name of the movie|character id|family" */
const registryKey = /^([^|]*)\|(.*?)::(?:(.*?)\|(.*?)\|)?(.+)$/;

/**
 * A font by its name, and the registry of all fonts that there are. Texts are drawn with the files that the application carries,
 * never with the fonts of the device: its own fonts stand for those, and others stand for the fonts of movies.
 */
export class Font {
  static {
    as3(this, 'flash.text::Font');
  }

  static readonly sWebFontPrefix: string = 'webfont__';
  static sWebFontIndex: int = 0;
  static readonly sDeviceFonts: Font[] = [];
  static readonly sEmbeddedFonts: Font[] = [];

  /** @internal */
  _fontName: string | null = null;
  /** @internal */
  _fontStyle: string | null = null;
  /** @internal */
  _fontType: string | null = null;
  /** @internal The hash name of the movie that brought the font, and the font's number in it. */
  _fontHash: string | null = null;
  /** @internal */
  _fontId: int | null = null;
  /** @internal The name by which the font manager knows the face. */
  _webFontName: string | null = null;

  static enumerateFonts(enumerateDeviceFonts: boolean = false): Font[] {
    return enumerateDeviceFonts ? [...Font.sDeviceFonts, ...Font.sEmbeddedFonts] : [...Font.sEmbeddedFonts];
  }

  /** Fonts are there before the movie starts. */
  static registerFont(font: unknown): void {}

  /** Unloads the fonts of a movie. */
  static clearMemory(hash: string): void {
    for (const font of Font.enumerateFonts()) {
      if (font._fontHash !== hash) continue;
      FontFaces.unloadFont(FontFaces.getFontID(font._webFontName));
      Font.__unregister(font);
    }
  }

  /** @internal A new font for a key of the application's fonts; null when it has one of that name already, or the key is none. */
  static __registerTranspiled(key: string): Font | null {
    const [, type, style, hash = null, id, name] = registryKey.exec(key) ?? [];
    if (name === undefined) return null;
    const font = new Font();
    font._fontName = name;
    font._fontStyle = style!;
    font._fontType = type!;
    font._fontHash = hash;
    font._fontId = id === undefined ? null : Number(id) | 0;
    const list = type === FontType.EMBEDDED ? Font.sEmbeddedFonts : Font.sDeviceFonts;
    if (list.some(other => other._fontName === name && other.__isOf(font._fontId, hash))) return null;
    font._webFontName = `${Font.sWebFontPrefix}${Font.sWebFontIndex++}`;
    list.push(font);
    return font;
  }

  /** @internal */
  static __unregister(font: Font): void {
    for (const list of [Font.sDeviceFonts, Font.sEmbeddedFonts])
      if (list.includes(font)) list.splice(list.indexOf(font), 1);
  }

  /** @internal What tells the fonts of different movies apart. */
  static __getHash(name: string | null, id?: int | null, hash?: string | null): string {
    return isGiven(id, hash) ? `${name}|${id}|${hash}` : `${name}`;
  }

  /** @internal The first of that name, or the one of a movie. */
  static __findEmbeddedFont(name: string | null, id?: int | null, hash?: string | null): Font | null {
    return isGiven(id, hash)
      ? Font.__findEmbeddedFontByNameIDAndHash(name, id!, hash!)
      : Font.__findEmbeddedFontByName(name);
  }

  /** @internal */
  static __findEmbeddedFontByName(name: string | null): Font | null {
    return Font.sEmbeddedFonts.find(font => font._fontName === name) ?? null;
  }

  /** @internal */
  static __findEmbeddedFontByNameIDAndHash(name: string | null, id: int, hash: string): Font | null {
    return Font.sEmbeddedFonts.find(font => font._fontName === name && font.__isOf(id, hash)) ?? null;
  }

  /** @internal */
  static __findEmbeddedFontByTag(id: int, hash: string | null): Font | null {
    return Font.sEmbeddedFonts.find(font => font.__isOf(id, hash)) ?? null;
  }

  /** @internal Names of these fonts end with their style: "Segoe UI Bold". */
  static __findDeviceFont(name: string | null): Font | null {
    return Font.sDeviceFonts.find(font => font._fontName === name) ?? null;
  }

  get fontName(): string | null {
    return this._fontName;
  }

  get fontStyle(): string | null {
    return this._fontStyle;
  }

  get fontType(): string | null {
    return this._fontType;
  }

  /** Texts show what a font has, and never fail. */
  hasGlyphs(text: string): boolean {
    return true;
  }

  /** @internal */
  __isOf(id: int | null, hash: string | null): boolean {
    return this._fontId === id && this._fontHash === hash;
  }

  /** @internal */
  __copyFrom(font: Font | null): this {
    if (!font) return this;
    this._fontName = font._fontName;
    this._fontStyle = font._fontStyle;
    this._fontType = font._fontType;
    this._fontHash = font._fontHash;
    this._fontId = font._fontId;
    this._webFontName = font._webFontName;
    return this;
  }

  /** @internal */
  __getWebFontName(): string | null {
    return this._webFontName;
  }

  /** @internal */
  __setFontStyle(style: string): void {
    this._fontStyle = style;
  }
}

const isGiven = (id?: int | null, hash?: string | null): boolean => typeof id === 'number' && typeof hash === 'string';
