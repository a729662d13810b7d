import { Rectangle } from '../core/geom/Rectangle';
import { InteractiveObject } from '../display/InteractiveObject';
import { DIRTY_CONTENT } from '../display/internal/bits';
import type { StyleSheet } from './StyleSheet';
import { TextFormat } from './TextFormat';
import { TextFormatManager } from './TextFormatManager';
import type { TextLine } from './TextLine';
import type { TextRange } from './TextRange';

/**
 * The ground of text fields: what a field holds, and the layout that follows from it. The layout is made when somebody asks: whoever
 * reads lines, measures or limits calls `__format` first, and whoever changes what they follow from calls `__needFormat`.
 */
export abstract class TextFieldModel extends InteractiveObject {
  _text: string = '';
  /** The HTML text that the text and its formats come from, while nothing else has changed them. */
  _htmlText: string | null = null;
  /** Complete. For the text outside the custom ranges. */
  _defaultTextFormat: TextFormat = new TextFormat().__validate();
  /** In the order of the text, each with a complete format of its own. */
  _customRanges: TextRange[] = [];

  // The layout.
  _lines: TextLine[] = [];
  _formatted: boolean = false;
  /** Reading the HTML text again would change nothing. */
  _isHTMLCurrent: boolean = false;
  /** (0, 0, width, height) */
  _rect: Rectangle = new Rectangle();
  _width: number = 100;
  _height: number = 100;
  _textWidth: number = 0;
  _textHeight: number = 0;

  // Scrolling: in pixels, and to a line, from 1.
  _scrollH: int = 0;
  _scrollV: int = 1;
  _maxScrollH: int = 0;
  _maxScrollV: int = 1;

  _wordWrap: boolean = false;
  _multiline: boolean = false;
  /** "left", "center", "right": where the field stays while it follows the size of its text. */
  _autoSize: string | null = null;
  /** "input" where the player can write. */
  _type: string | null = null;
  _embedFonts: boolean = false;
  _condenseWhite: boolean = false;
  _styleSheet: StyleSheet | null = null;
  /** For the player's input; 0 for any number. */
  _maxChars: int = 0;
  /** Matches what the player may not write. */
  _restrictReg: RegExp | null = null;
  _restrict: string | null = null;
  _displayAsPassword: boolean = false;
  /** @internal What is measured and drawn: of a password only how long it is. It belongs to the layout. */
  __shownText: string = '';
  _selectable: boolean = true;
  _mouseWheelEnabled: boolean = true;

  _border: boolean = false;
  _background: boolean = false;
  _borderColor: uint = 0;
  _backgroundColor: uint = 0xffffff;

  _caretIndex: int = 0;
  /** The selection; empty when both are equal. */
  _selectionBeginIndex: int = 0;
  _selectionEndIndex: int = 0;
  /** In the field's space. */
  _caretRect: Rectangle | null = null;
  /** The caret's light half of a blink. */
  _caretDraw: boolean = false;
  _isTextInput: boolean = false;
  /** The pointer is selecting. */
  _isSelection: boolean = false;
  /** What the pointer shows over the field: 1 for the text beam, 2 over a link. */
  _cursorType: int = 0;
  _focus: boolean = false;

  /** @internal */
  __format(): void {
    if (this._formatted) return;
    this.__shownText = this._displayAsPassword ? this._text.replace(/[^\r\n]/g, '*') : this._text;
    TextFormatManager.format(this);
    TextFormatManager.updateMetrics(this);
    this._formatted = true;
    // A shorter text must not stay scrolled out of sight.
    this._scrollH = Math.min(this._scrollH, this._maxScrollH);
    this._scrollV = Math.min(this._scrollV, this._maxScrollV);
  }

  /** @internal The layout is out of date. */
  __needFormat(): void {
    this._formatted = this._isHTMLCurrent = false;
    this.__contentIsUpdated();
  }

  /** @internal The field looks different, in the same layout. */
  __contentIsUpdated(): void {
    this.__setDirty(DIRTY_CONTENT);
    this.__internal.__drawable = 0;
  }

  /** Stores what the layout follows from. */
  protected __change<K extends keyof TextFieldModel>(field: K, value: TextFieldModel[K]): void {
    if (this[field] === value) return;
    (this as TextFieldModel)[field] = value;
    this.__needFormat();
  }

  /** Stores what only changes the look. */
  protected __show<K extends keyof TextFieldModel>(field: K, value: TextFieldModel[K]): void {
    if (this[field] === value) return;
    (this as TextFieldModel)[field] = value;
    this.__contentIsUpdated();
  }

  /** @internal How far the text is scrolled to the left, in pixels. */
  __textFieldX(): number {
    return this._scrollH;
  }

  /** @internal How far the text is scrolled up while the line is the first one on show, in pixels. */
  __textFieldY(line: int = this._scrollV): number {
    this.__format();
    const [first] = this._lines;
    const shown = this._lines[line - 1];
    return first && shown ? shown._posY - shown._ascent - (first._posY - first._ascent) : 0;
  }

  /** @internal As far as the text goes. */
  __scrollH(pixels: int): void {
    this.__format();
    const position = Math.max(0, Math.min(pixels | 0, this._maxScrollH));
    if (position === this._scrollH) return;
    this._scrollH = position;
    this.__contentIsUpdated();
  }

  /** @internal */
  __scrollV(line: int): void {
    this.__format();
    const position = Math.max(1, Math.min(line | 0, this._maxScrollV));
    if (position === this._scrollV) return;
    this._scrollV = position;
    this.__contentIsUpdated();
  }
}
