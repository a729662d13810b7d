import type { Matrix } from '../../core/geom/Matrix';
import type { Place } from '../../display/internal/Place';
import { as3 } from '../../kernel/class';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { FontManager } from '../FontManager';
import { FontLookup, FontPosture, FontWeight, TextRotation } from './constants';
import type { ContentElement } from './ContentElement';
import type { ElementFormat } from './ElementFormat';
import type { GraphicElement } from './GraphicElement';
import type { TextElement } from './TextElement';

/** One UTF-16 unit of a text, or a picture within it, with its measures in pixels. */
export abstract class LineElement {
  static {
    as3(this, 'flash.__native.text.engine::LineElement');
  }

  static readonly _EL_GLYPH: uint = 0;
  static readonly _EL_GRAPHIC: uint = 1;

  readonly _type: uint;
  /** From the left edge of the cluster. */
  _x: number = 0;
  /** From the baseline to the upper edge of a picture. */
  _y: number = 0;
  _width: number = 0;
  /** What the next character of the same text is moved by. */
  _kernAdvance: number = 0;
  _ascent: number = 0;
  _descent: number = 0;
  readonly _charCode: uint;
  /** The next combining mark on the same character. */
  _combElement: LineElement | null = null;

  constructor(type: uint, charCode: uint) {
    this._type = type;
    this._charCode = charCode;
  }

  /** @internal A new element for the same content. */
  abstract __make(): LineElement;
  abstract contentElement(): ContentElement;
  /** The element as a tag, for debugging. */
  abstract dump(x: number, y: number): string;

  clone(): LineElement {
    return this.copyInto(this.__make());
  }

  /** The measures, and copies of the marks, of which there may be any number. */
  copyInto<T extends LineElement>(target: T): T {
    let last: LineElement = copyMeasures(this, target);
    for (let mark = this._combElement; mark; mark = mark._combElement)
      last = last._combElement = copyMeasures(mark, mark.__make());
    return target;
  }

  /** Asks for what `__draw` will need; true for large glyphs, which must be asked for in every frame. */
  __predraw(matrix: Matrix): boolean {
    return false;
  }

  __draw(ctx: WebGLContext2D, smoothing: boolean, x: number, y: number, matrix: Matrix, place: Place | null): void {}
}

export class LineElementGlyph extends LineElement {
  static {
    as3(this, 'flash.__native.text.engine::LineElementGlyph');
  }

  readonly _textElement: TextElement;
  readonly _elementFormat: ElementFormat;

  constructor(element: TextElement, charCode: uint, format: ElementFormat = element.elementFormat!) {
    super(LineElement._EL_GLYPH, charCode);
    this._textElement = element;
    this._elementFormat = format;
  }

  override __make(): LineElementGlyph {
    // The element may have lost its format since the block measured it.
    const format = this._textElement.elementFormat ?? this._elementFormat;
    return new LineElementGlyph(this._textElement, this._charCode, format);
  }

  override contentElement(): TextElement {
    return this._textElement;
  }

  override dump(x: number, y: number): string {
    const { _elementFormat: format } = this;
    const { fontDescription: font } = format;
    return tag('glyph', {
      isEmbedded: font.fontLookup === FontLookup.EMBEDDED_CFF,
      fontName: font.fontName,
      isBold: font.fontWeight === FontWeight.BOLD,
      isItalic: font.fontPosture === FontPosture.ITALIC,
      gid: FontManager.glyphIndex(format, this._charCode),
      pointSize: format.fontSize,
      x,
      y,
      rotation: TextRotation.__convertToNumber(this._textElement.textRotation),
      color: format.color,
    });
  }

  override __predraw(matrix: Matrix): boolean {
    return FontManager.predrawElement(this._elementFormat, this._charCode, matrix);
  }

  override __draw(
    ctx: WebGLContext2D,
    smoothing: boolean,
    x: number,
    y: number,
    matrix: Matrix,
    place: Place | null,
  ): void {
    FontManager.drawElement(ctx, smoothing, this._elementFormat, this._charCode, x, y, matrix, place);
  }
}

/** The line shows the picture as a child. */
export class LineElementGraphic extends LineElement {
  static {
    as3(this, 'flash.__native.text.engine::LineElementGraphic');
  }

  readonly _graphicElement: GraphicElement;

  constructor(element: GraphicElement, charCode: uint) {
    super(LineElement._EL_GRAPHIC, charCode);
    this._graphicElement = element;
  }

  override __make(): LineElementGraphic {
    return new LineElementGraphic(this._graphicElement, this._charCode);
  }

  override contentElement(): GraphicElement {
    return this._graphicElement;
  }

  override dump(x: number, y: number): string {
    const rotation = TextRotation.__convertToNumber(this._graphicElement.textRotation);
    return `<graphic child='0' x='${x + this._x}' y='${y + this._y + 1}' rotation='${rotation}'/>`;
  }
}

function copyMeasures(source: LineElement, target: LineElement): LineElement {
  target._x = source._x;
  target._y = source._y;
  target._width = source._width;
  target._kernAdvance = source._kernAdvance;
  target._ascent = source._ascent;
  target._descent = source._descent;
  return target;
}

/** @internal Each attribute is followed by a blank. */
export function tag(name: string, attributes: Readonly<Record<string, unknown>>): string {
  const texts = Object.entries(attributes).map(
    ([key, value]) => `${key}='${typeof value === 'boolean' ? (value ? 'y' : 'n') : String(value)}' `,
  );
  return `<${name} ${texts.join('')}/>`;
}
