import { CSSColor } from '../core/utils/text/CSSColor';
import { addAccessor, addAccessors } from '../kernel/accessors';
import { as3, type Accessor } from '../kernel/class';
import { as, strict } from '../kernel/types';
import { Capabilities } from '../system/Capabilities';
import { Font } from './Font';
import { FontManager } from './FontManager';

const OPAQUE = 0xff000000;

/**
 * How characters and paragraphs look. What is null is left open: a format that is applied to a text changes only what it holds.
 * The formats that a text field keeps are complete.
 */
export class TextFormat {
  static {
    as3(this, 'flash.text::TextFormat');
    // Null leaves them open, and must not become 0 or false.
    for (const name of ['blockIndent', 'bullet', 'indent', 'leading', 'underline'])
      addAccessor(this, name, `_${name}`, value => value);
    addAccessors(this);
  }

  static readonly MEASURE_FONT_SIZE: int = 16;
  static readonly MEASURE_CHAR: string = 'A';
  /** What one format hands on to another. */
  static readonly _FIELDS = [
    '_font',
    '_size',
    '_color',
    '_bold',
    '_italic',
    '_underline',
    '_url',
    '_target',
    '_align',
    '_leftMargin',
    '_rightMargin',
    '_indent',
    '_leading',
    '_letterSpacing',
  ] as const;

  /** A name, or the font itself where names don't tell: movies may bring different fonts of one name. */
  _font: string | Font | null;
  _size: number | null;
  /** ARGB. */
  _color: uint | null = null;
  _bold: boolean | null;
  _italic: boolean | null;
  _underline: boolean | null;
  _url: string | null;
  _target: string | null;
  _align: string | null;
  _leftMargin: number | null;
  _rightMargin: number | null;
  _indent: number | null;
  _leading: number | null;
  _letterSpacing: number | null = 0;

  // Only kept.
  _kerning: number | boolean | null = null;
  _blockIndent: number | null = null;
  _bullet: boolean | null = null;
  _display: string | null = null;
  _tabStops: number[] | null = null;

  /** Draws with the fonts of movies, not with those that stand for the device's. */
  _embedFonts: boolean = false;

  // What follows from the fields above, until `__changed`.
  _css: string | null = null;
  _cssFixedSize: string | null = null;
  _cssFontName: string | null = null;
  _cssNotFound: boolean = false;
  _cssColor: string | null = null;
  _cssHash: string | null = null;
  /** −1 while it isn't known. */
  _fontID: int = -1;

  constructor(
    font: string | Font | null = null,
    size: number | null = null,
    color: uint | null = null,
    bold: boolean | null = null,
    italic: boolean | null = null,
    underline: boolean | null = null,
    url: string | null = null,
    target: string | null = null,
    align: string | null = null,
    leftMargin: number | null = null,
    rightMargin: number | null = null,
    indent: number | null = null,
    leading: number | null = null,
  ) {
    this._font = font;
    this._size = size;
    this._bold = bold;
    this._italic = italic;
    this._underline = underline;
    this._url = as(url, String);
    this._target = as(target, String);
    this._align = as(align, String);
    this._leftMargin = leftMargin;
    this._rightMargin = rightMargin;
    this._indent = indent;
    this._leading = leading;
    if (color) this.color = color;
  }

  declare align: Accessor<string | null>;
  declare blockIndent: Accessor<number | null>;

  get bold(): boolean | null {
    return this._bold;
  }
  set bold(value: boolean | null) {
    this._bold = value;
    this.__changed();
  }

  declare bullet: Accessor<boolean | null>;

  /** RGB. */
  get color(): uint {
    return (this._color ?? 0) & 0xffffff;
  }
  set color(value: uint) {
    this._color = (value | OPAQUE) >>> 0;
    this.__changed();
  }

  declare display: Accessor<string | null>;

  get font(): string | null {
    return this._font instanceof Font ? this._font.fontName : this._font;
  }
  set font(value: string | null) {
    this._font = as(value, String);
    this.__changed();
  }

  declare indent: Accessor<number | null>;

  get italic(): boolean | null {
    return this._italic;
  }
  set italic(value: boolean | null) {
    this._italic = value;
    this.__changed();
  }

  get kerning(): number | boolean {
    return this._kerning || 0;
  }
  set kerning(value: number | boolean | null) {
    this._kerning = value;
  }

  declare leading: Accessor<number | null>;

  get leftMargin(): number {
    return this._leftMargin ?? 0;
  }
  set leftMargin(value: number | null) {
    this._leftMargin = value;
  }

  get letterSpacing(): number {
    return this._letterSpacing ?? 0;
  }
  set letterSpacing(value: number | null) {
    this._letterSpacing = value;
  }

  get rightMargin(): number {
    return this._rightMargin ?? 0;
  }
  set rightMargin(value: number | null) {
    this._rightMargin = value;
  }

  get size(): number | null {
    return this._size;
  }
  set size(value: number | null) {
    this._size = value;
    this.__changed();
  }

  get tabStops(): number[] | null {
    return this._tabStops;
  }
  set tabStops(value: number[] | null) {
    this._tabStops = strict(value, Array) as number[] | null;
  }

  declare target: Accessor<string | null>;
  declare underline: Accessor<boolean | null>;
  declare url: Accessor<string | null>;

  /** @internal Fills in what is open. */
  __validate(): this {
    this._font ??= Capabilities.systemFontFamily;
    this._size = Math.max(this._size ?? 12, 1);
    this._color ??= OPAQUE;
    this._bold ??= false;
    this._italic ??= false;
    this._underline ??= false;
    this._url ??= '';
    this._target ??= '';
    this._align ??= 'left';
    this._leftMargin ??= 0;
    this._rightMargin ??= 0;
    this._indent ??= 0;
    this._leading ??= 0;
    this._letterSpacing ??= 0;
    this.__changed();
    return this;
  }

  /** @internal Takes over what the source holds; from null, the defaults. Complete afterwards. */
  __copyFrom(source: TextFormat | null): this {
    if (source) TextFormat.__assign(this, source);
    else for (const field of TextFormat._FIELDS) this[field] = null;
    return this.__validate();
  }

  /** @internal */
  __clone(): TextFormat {
    return TextFormat.__assign(new TextFormat(), this);
  }

  /** @internal The target takes over what the source holds. */
  static __assign(target: TextFormat, source: TextFormat): TextFormat {
    for (const field of TextFormat._FIELDS)
      if (source[field] !== null) (target as Record<typeof field, unknown>)[field] = source[field];
    target.__changed();
    return target;
  }

  /** @internal Leaves open in the target what the other format has otherwise. */
  static __intersect(target: TextFormat, other: TextFormat): void {
    for (const field of TextFormat._FIELDS)
      if (target[field] !== null && other[field] !== null && target[field] !== other[field]) target[field] = null;
    target.__changed();
  }

  /** @internal */
  __setEmbedFonts(flag: boolean): this {
    if (flag === this._embedFonts) return this;
    this._embedFonts = flag;
    this.__changed();
    return this;
  }

  /** @internal After every change of the font, size, style or colour: forgets what was derived from them. */
  __changed(): void {
    this._css = this._cssFixedSize = this._cssFontName = this._cssColor = this._cssHash = null;
    this._cssNotFound = false;
    this._fontID = -1;
  }

  /** @internal The name by which the font manager knows the face; null when no font will do. */
  __getCssFontName(): string | null {
    if (this._cssFontName !== null || this._cssNotFound) return this._cssFontName;
    const font = this._embedFonts ? this.__findEmbedded() : this.__findDevice();
    this._cssFontName = font?.__getWebFontName() ?? null;
    this._cssNotFound = this._cssFontName === null;
    return this._cssFontName;
  }

  private __findEmbedded(): Font | null {
    return this._font instanceof Font ? this._font : Font.__findEmbeddedFont(this._font);
  }

  /** Any name finds something: the system's own face stands in for unknown ones. */
  private __findDevice(): Font | null {
    const style = (this._bold ? ' Bold' : '') + (this._italic ? ' Italic' : '') || ' Regular';
    for (const family of [this.font, Capabilities.systemFontFamily]) {
      const font = Font.__findDeviceFont(`${family}${style}`) ?? Font.__findDeviceFont(family);
      if (font) return font;
    }
    return null;
  }

  /** @internal */
  __isDrawable(): boolean {
    return this.__getCssFontName() !== null;
  }

  /** @internal The face's id in the font manager, or −1. */
  __fontID(): int {
    if (this._fontID < 0) this._fontID = FontManager.getFontID(this.__getCssFontName());
    return this._fontID;
  }

  /** @internal As a page's styles write a font. */
  __getCss(withFixedSize: boolean = false): string {
    if (this._css === null) {
      const style = `${this._bold ? 'bold ' : ''}${this._italic ? 'italic ' : ''}`;
      const name = this.__getCssFontName();
      this._css = `${style}${this._size}px ${name}`;
      this._cssFixedSize = `${style}${TextFormat.MEASURE_FONT_SIZE}px ${name}`;
    }
    return withFixedSize ? this._cssFixedSize! : this._css;
  }

  /** @internal */
  __getCssColor(): string {
    return (this._cssColor ??= CSSColor.hexToString(this.color));
  }

  /** @internal Equal for formats whose characters look the same. */
  __getHash(): string {
    return (this._cssHash ??= `${this._embedFonts}${this.__getCss()}${this.__getCssColor()}`);
  }
}
