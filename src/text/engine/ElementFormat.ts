import { IllegalOperationError } from '../../core/errors/IllegalOperationError';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { Capabilities } from '../../system/Capabilities';
import { Font } from '../Font';
import { FontManager } from '../FontManager';
import { FontLookup, FontPosture, FontWeight } from './constants';
import { FontDescription } from './FontDescription';
import type { FontMetrics } from './FontMetrics';

/** How characters look: the font, its size, colour and alpha. Everything else is only kept. */
export class ElementFormat {
  static {
    as3(this, 'flash.text.engine::ElementFormat', {
      final: true,
      meta: [native('ElementFormatObject', 'ElementFormatClass'), version('10')],
    });
    addAccessors(this, { guard: '__checkLocked' });
  }

  /** Once true, nothing can be changed any more. */
  declare locked: Accessor<boolean>;
  declare fontSize: Accessor<number>;
  declare color: Accessor<uint>;
  declare alpha: Accessor<number>;
  declare textRotation: Accessor<string>;
  declare dominantBaseline: Accessor<string>;
  declare alignmentBaseline: Accessor<string>;
  declare baselineShift: Accessor<number>;
  declare kerning: Accessor<string>;
  declare trackingRight: Accessor<number>;
  declare trackingLeft: Accessor<number>;
  declare locale: Accessor<string>;
  declare breakOpportunity: Accessor<string>;
  declare digitCase: Accessor<string>;
  declare digitWidth: Accessor<string>;
  declare ligatureLevel: Accessor<string>;
  declare typographicCase: Accessor<string>;

  private _fontDescription!: FontDescription;
  private _fontID: int = -1;

  constructor(
    fontDescription: FontDescription | null = null,
    fontSize: number = 12,
    color: uint = 0,
    alpha: number = 1,
    textRotation: string = 'auto',
    dominantBaseline: string = 'roman',
    alignmentBaseline: string = 'useDominantBaseline',
    baselineShift: number = 0,
    kerning: string = 'on',
    trackingRight: number = 0,
    trackingLeft: number = 0,
    locale: string = 'en',
    breakOpportunity: string = 'auto',
    digitCase: string = 'default',
    digitWidth: string = 'default',
    ligatureLevel: string = 'common',
    typographicCase: string = 'default',
  ) {
    this.locked = false;
    this.fontDescription = fontDescription;
    this.fontSize = fontSize;
    this.color = color;
    this.alpha = alpha;
    this.textRotation = textRotation;
    this.dominantBaseline = dominantBaseline;
    this.alignmentBaseline = alignmentBaseline;
    this.baselineShift = baselineShift;
    this.kerning = kerning;
    this.trackingRight = trackingRight;
    this.trackingLeft = trackingLeft;
    this.locale = locale;
    this.breakOpportunity = breakOpportunity;
    this.digitCase = digitCase;
    this.digitWidth = digitWidth;
    this.ligatureLevel = ligatureLevel;
    this.typographicCase = typographicCase;
  }

  /** Locked from now on. The font is looked up here, once. */
  get fontDescription(): FontDescription {
    return this._fontDescription;
  }
  set fontDescription(value: FontDescription | null) {
    const description = strict(value, FontDescription) ?? new FontDescription();
    this.__checkLocked();
    this._fontDescription = description;
    this._fontID = FontManager.getFontID(this.__getCssFontName());
    description.locked = true;
  }

  /** Null without a font. */
  getFontMetrics(): FontMetrics | null {
    return FontManager.getFontMetrics(this._fontID, this.fontSize);
  }

  /** An unlocked copy. */
  clone(): ElementFormat {
    return new ElementFormat(
      this.fontDescription.clone(),
      this.fontSize,
      this.color,
      this.alpha,
      this.textRotation,
      this.dominantBaseline,
      this.alignmentBaseline,
      this.baselineShift,
      this.kerning,
      this.trackingRight,
      this.trackingLeft,
      this.locale,
      this.breakOpportunity,
      this.digitCase,
      this.digitWidth,
      this.ligatureLevel,
      this.typographicCase,
    );
  }

  /** @internal */
  __checkLocked(): boolean {
    if (this.locked) Error.throwError(IllegalOperationError, 2184);
    return false;
  }

  /** @internal The face's id in the font manager, or −1. */
  __fontID(): int {
    return this._fontID;
  }

  /** @internal The name by which the font manager knows the face. Where a movie's font is missing, one of the device stands in. */
  __getCssFontName(): string | null {
    const { fontName, fontWeight, fontPosture, fontLookup, _characterId, _hash } = this._fontDescription;
    if (fontLookup === FontLookup.EMBEDDED_CFF) {
      const embedded = Font.__findEmbeddedFont(fontName, _characterId, _hash);
      if (embedded) return embedded.__getWebFontName();
    }
    const isRegular = fontWeight === FontWeight.NORMAL && fontPosture === FontPosture.NORMAL;
    const style =
      (fontWeight === FontWeight.BOLD ? ' Bold' : '') +
      (fontPosture === FontPosture.ITALIC ? ' Italic' : '') +
      (isRegular ? ' Regular' : '');
    for (const family of [fontName, Capabilities.systemFontFamily]) {
      const font = Font.__findDeviceFont(family + style) ?? Font.__findDeviceFont(family);
      if (font) return font.__getWebFontName();
    }
    return null;
  }
}
