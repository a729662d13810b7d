import { as3 } from '../kernel/class';
import type { TextFormat } from './TextFormat';

/** A span of text in one format: a range that somebody has set, or a run of a laid-out line. */
export class TextRange {
  static {
    as3(this, 'flash.__native.text::TextRange');
  }

  _start: int;
  /** Past the last character. Negative in a range that grows with the text, and in a run that is still being laid out. */
  _end: int;
  /** Of runs: from where the line begins. */
  _posX: number = 0;
  /** Of runs. */
  _width: number = 0;
  _height: number = 0;
  _format: TextFormat;

  constructor(format: TextFormat, start: int, end: int) {
    this._format = format;
    this._start = start;
    this._end = end;
  }
}
