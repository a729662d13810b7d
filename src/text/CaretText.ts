import { Rectangle } from '../core/geom/Rectangle';
import { closure } from '../kernel/class';
import { scheduler } from '../kernel/scheduler';
import { isInside } from './editing/characters';
import { FontManager } from './FontManager';
import { FormattedText } from './FormattedText';
import { isLineBreak } from './LineBreaker';
import { TextFormatManager } from './TextFormatManager';
import type { TextLine } from './TextLine';

const BLINK_MS = 500;

/** The caret and the selection of text fields. While something is selected, the caret is the end that stays where it is. */
export abstract class CaretText extends FormattedText {
  private _blinkTimer: int = 0;

  abstract getCharBoundaries(charIndex: int): Rectangle | null;

  /** @internal The caret stays. */
  __changeSelection(begin: int, end: int): void {
    if (begin === this._selectionBeginIndex && end === this._selectionEndIndex) return;
    this._selectionBeginIndex = begin;
    this._selectionEndIndex = end;
    this.__contentIsUpdated();
  }

  /** @internal Nothing is selected afterwards. */
  __changeCarretIndex(index: int): void {
    this._caretIndex = Math.max(0, Math.min(index, this._text.length));
    this.__changeSelection(this._caretIndex, this._caretIndex);
    this.__scrollAtCaret();
    this.__caretRestartBlinking();
  }

  /** @internal Selects from the caret to the index. */
  __selectTo(index: int): void {
    this.__changeSelection(Math.min(index, this._caretIndex), Math.max(index, this._caretIndex));
  }

  // --- Blinking ------------------------------------------------------------------------------------------------------

  /** @internal The caret is there at once. */
  __caretRestartBlinking(): void {
    scheduler.clearInterval(this._blinkTimer);
    this._caretDraw = this._isTextInput;
    if (this._isTextInput) this._blinkTimer = scheduler.setInterval(closure(this, '__blink'), BLINK_MS);
    this.__contentIsUpdated();
  }

  /** @internal */
  __blink(): void {
    this._caretDraw = !this._caretDraw;
    this.__contentIsUpdated();
  }

  // --- Places --------------------------------------------------------------------------------------------------------

  /** @internal The place between two characters that is nearest to a point. */
  __getCaretIndexAtPoint(x: number, y: number): int {
    this.__format();
    const down = y + this.__textFieldY();
    const line = this.__lastLine(({ _posY, _ascent }) => _posY - _ascent <= down);
    const along = x + this.__textFieldX() - line._posX;
    const { _ranges: runs } = line;
    let i = runs.length - 1;
    while (i > 0 && runs[i]!._posX > along) i--;
    const index = FontManager.caretIndexAtPoint(runs[i]!, this.__shownText, along - runs[i]!._posX);
    if (!isInside(this._text, index)) return index;
    // The halves of a character meet in its middle.
    const half = this.getCharBoundaries(index);
    return half && x < half.x ? index - 1 : index + 1;
  }

  /** @internal Places the caret behind the character before it, or where the line begins. */
  __updateCaretPos(): void {
    this.__format();
    const caret = (this._caretRect ??= new Rectangle());
    const { _caretIndex: index, _text: text } = this;
    const isAtStart = index === 0 || isLineBreak(text.charCodeAt(index - 1));
    const box = isAtStart ? null : this.getCharBoundaries(index - 1);
    if (box) caret.__setTo(box.x + box.width, box.y, 1, box.height);
    else
      this.__placeAtLine(
        caret,
        this.__lastLine(({ _start }) => _start <= index),
      );
    caret.height = Math.min(caret.height, this._height - TextFormatManager._GUTTER);
  }

  /** The last line of which that holds, or the first one. */
  private __lastLine(holds: (line: TextLine) => boolean): TextLine {
    let i = this._lines.length - 1;
    while (i > 0 && !holds(this._lines[i]!)) i--;
    return this._lines[i]!;
  }

  private __placeAtLine(caret: Rectangle, { _posX, _posY, _ascent, _descent }: TextLine): void {
    caret.__setTo(_posX - this.__textFieldX(), _posY - _ascent - this.__textFieldY(), 1, _ascent + _descent);
  }

  /** @internal Scrolls the caret into sight. */
  __scrollAtCaret(): void {
    this.__format();
    const { _GUTTER: gutter } = TextFormatManager;
    if (this._textWidth < this._width) this.__scrollH(0);
    if (this._textHeight < this._height) this.__scrollV(1);
    this.__updateCaretPos();
    const caret = this._caretRect!;
    if (caret.x > this._width - gutter) this.__scrollH(this._scrollH + caret.x - this._width + 2 * gutter);
    else if (caret.x < 0) this.__scrollH(this._scrollH + caret.x - gutter);
    const top = caret.y + this.__textFieldY();
    const bottom = top + caret.height + gutter;
    let line = this._scrollV;
    while (bottom - this.__textFieldY(line) > this._height && line < this._maxScrollV) line++;
    while (top < this.__textFieldY(line) && line > 1) line--;
    this.__scrollV(line);
    this.__updateCaretPos();
  }
}
