import { as3 } from '../kernel/class';
import type { TextRange } from './TextRange';

/** A laid-out line. The character that breaks a line belongs to none: the next line starts after it. */
export class TextLine {
  static {
    as3(this, 'flash.__native.text::TextLine');
  }

  _start: int = 0;
  /** Past the last character. */
  _end: int = 0;
  /** Past the last word. Negative on a last line that has no word. */
  _endWithoutSpaces: int = -1;
  /** Where the first run begins, in the field's space before it is scrolled. */
  _posX: number = 0;
  /** The baseline. */
  _posY: number = 0;
  _leftMargin: number = 0;
  _rightMargin: number = 0;
  _indent: number = 0;
  /** False when the line before it was full. */
  _paragraph: boolean = false;
  _width: number = 0;
  /** What alignment goes by. */
  _widthWithoutSpaces: number = 0;
  /** With the leading. */
  _height: number = 0;
  _ascent: number = 0;
  _descent: number = 0;
  _leading: number = 0;
  /** The runs: at least one, together from `_start` to `_end`. */
  _ranges: TextRange[] = [];

  getLength(): int {
    return this._end - this._start;
  }

  /** The line's part of the field's text. */
  getText(text: string): string {
    return text.slice(this._start, this._end);
  }
}
