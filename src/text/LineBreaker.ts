import { Keyboard } from '../events/ui/Keyboard';
import { isInside, nextCharacter } from './editing/characters';
import { FontManager } from './FontManager';
import type { TextFieldModel } from './TextFieldModel';
import type { TextFormat } from './TextFormat';
import { TextFormatManager } from './TextFormatManager';
import { TextLine } from './TextLine';
import { TextRange } from './TextRange';

const NONE = -1;
/** So many letters are measured at first. Few words have more. */
const PIECE = 64;

export const isLineBreak = (code: uint): boolean => code === Keyboard.CR || code === Keyboard.LF;

/** What a format leaves at zero, the field's default format decides. */
export const choose = (format: TextFormat, defaults: TextFormat, name: Measure): number =>
  format[name] || defaults[name] || 0;
type Measure = 'indent' | 'leading' | 'leftMargin' | 'rightMargin';

/** Breaks a field's text into lines, and those into runs of one format. */
export class LineBreaker {
  private readonly lines: TextLine[] = [];
  private line!: TextLine;
  /** Of all lines. The present one, which gets its own when it ends, begins with `firstRun`. */
  private readonly runs: TextRange[] = [];
  private firstRun: int = 0;
  /** What stands on the line so far. */
  private lineWidth: number = 0;
  private readonly wraps: boolean;
  /** The custom range that the scan is in, or that it comes to next. */
  private range: TextRange | undefined;
  private rangeIndex: int = 0;
  private isInRange: boolean;

  private readonly text: string;

  constructor(private readonly field: TextFieldModel) {
    this.text = field.__shownText;
    this.wraps = field._wordWrap && field._width >= 2 * TextFormatManager._GUTTER;
    this.range = field._customRanges[0];
    this.isInRange = this.range?._start === 0;
  }

  breakText(): TextLine[] {
    const { text } = this;
    this.openLine(0, true);
    this.openRun(0);
    let wordStart = NONE;
    /** Where the white space before the next word begins. */
    let spaceStart = 0;
    for (let i = 0; i < text.length; i++) {
      if (this.entersFormat(i) || this.hasNoRun) this.openRun(i);
      const code = text.charCodeAt(i);
      const isBreak = isLineBreak(code);
      if (!isBreak && code !== Keyboard.SPACE && code !== Keyboard.TAB) {
        if (wordStart === NONE) wordStart = i;
        continue;
      }
      if (wordStart !== NONE) {
        this.placeWord(spaceStart, wordStart, i);
        spaceStart = i;
        wordStart = NONE;
      }
      if (!isBreak) continue;
      if (this.line._endWithoutSpaces === NONE) this.line._endWithoutSpaces = this.line._start;
      this.closeLine(i);
      this.openLine(i + 1, true);
      spaceStart = i + 1;
    }
    if (this.hasNoRun) this.openRun(text.length);
    if (wordStart !== NONE) this.placeWord(spaceStart, wordStart, text.length);
    this.closeLine(text.length);
    return this.lines;
  }

  /** Whether a custom range begins or ends at the position. */
  private entersFormat(position: int): boolean {
    const { range } = this;
    if (!range || position !== (this.isInRange ? range._end : range._start)) return false;
    if (this.isInRange) this.range = this.field._customRanges[++this.rangeIndex];
    this.isInRange = this.range?._start === position;
    return true;
  }

  private get hasNoRun(): boolean {
    return this.firstRun === this.runs.length;
  }

  private openLine(start: int, isParagraph: boolean): void {
    this.line = new TextLine();
    this.line._start = start;
    this.line._paragraph = isParagraph;
    this.lineWidth = 0;
    this.lines.push(this.line);
  }

  private closeLine(end: int): void {
    this.closeRun(end);
    this.endLine(end, this.runs.length);
  }

  /** The line takes its runs, up to the one that belongs to the next line. */
  private endLine(end: int, nextRun: int): void {
    this.line._end = end;
    this.line._ranges = this.runs.slice(this.firstRun, nextRun);
    this.firstRun = nextRun;
  }

  private openRun(start: int): void {
    this.closeRun(start);
    const format = this.isInRange ? this.range!._format : this.field._defaultTextFormat;
    this.runs.push(new TextRange(format, start, NONE));
    this.indent();
  }

  private closeRun(end: int): void {
    if (!this.hasNoRun) this.runs[this.runs.length - 1]!._end = end;
  }

  /** The first run decides where the line begins, the last one where it ends. */
  private indent(): void {
    const { line, runs } = this;
    const { _defaultTextFormat: defaults } = this.field;
    const first = runs[this.firstRun]!._format;
    const last = runs[runs.length - 1]!._format;
    line._indent = line._paragraph ? choose(first, defaults, 'indent') : 0;
    line._leftMargin = choose(first, defaults, 'leftMargin');
    line._rightMargin = choose(last, defaults, 'rightMargin');
  }

  /** Places a word behind its white space; on a new line when it doesn't fit, and in pieces when it is too long for any line. */
  private placeWord(spaceStart: int, wordStart: int, end: int): void {
    if (this.wraps) {
      let start = wordStart;
      let lineEnd = spaceStart;
      let spaceWidth = this.widthOf(spaceStart, start);
      let width = this.widthOf(start, end);
      while (this.lineWidth + spaceWidth + width > this.availableWidth) {
        if (start === this.line._start) {
          const cut = this.findCut(start, end, this.availableWidth);
          if (cut >= end) break;
          start = lineEnd = cut;
        }
        this.line._endWithoutSpaces = lineEnd;
        this.wrap(start);
        spaceWidth = 0;
        width = this.widthOf(start, end);
      }
      this.lineWidth += spaceWidth + width;
    }
    this.line._endWithoutSpaces = end;
  }

  private get availableWidth(): number {
    const { _indent, _leftMargin, _rightMargin } = this.line;
    return this.field._width - _indent - _leftMargin - _rightMargin - 2 * TextFormatManager._GUTTER;
  }

  /**
   * Goes on in a new line. When a run ends just there, the new line still begins with an empty piece of it, which gives the line its
   * margin, leading and alignment.
   */
  private wrap(position: int): void {
    const { line, runs } = this;
    let index = this.firstRun;
    while (runs[index]!._end !== NONE && runs[index]!._end < position) index++;
    this.endLine(position, index);
    const next = runs[index]!;
    if (next._start < position) {
      line._ranges.push(new TextRange(next._format, next._start, position));
      next._start = position;
    }
    this.openLine(position, false);
    this.indent();
  }

  /** The width of a part of the line, or any that is too large for it. Letters of different runs are not kerned. */
  private widthOf(start: int, end: int): number {
    const room = this.availableWidth;
    let width = 0;
    let from = start;
    for (let i = this.firstRun; i < this.runs.length; i++) {
      const run = this.runs[i]!;
      if (from === end || width > room) break;
      if (run._end !== NONE && run._end <= from) continue;
      const to = run._end === NONE ? end : Math.min(run._end, end);
      width += this.measure(run._format, from, to, room - width);
      from = to;
    }
    return width;
  }

  /** The width of letters in one format. It measures little more of a long text than has room: the rest waits for the next lines. */
  private measure(format: TextFormat, start: int, end: int, room: number): number {
    for (let length = PIECE; ; length *= 2) {
      const to = Math.min(start + length, end);
      const width = FontManager.textWidth(format, this.text, start, to);
      if (to === end || width > room) return width;
    }
  }

  /** Where to cut a word that begins the line, so that its first part fits. That has at least one character. */
  private findCut(start: int, end: int, room: number): int {
    const { text } = this;
    let left = room;
    let from = start;
    for (let i = this.firstRun; i < this.runs.length; i++) {
      const run = this.runs[i]!;
      if (from === end) break;
      if (run._end !== NONE && run._end <= from) continue;
      const to = run._end === NONE ? end : Math.min(run._end, end);
      const width = this.measure(run._format, from, to, left);
      if (width > left) {
        // Behind the last letter is its spacing, where no letter would be found.
        const fitsButOne = this.measure(run._format, from, to - 1, left) <= left;
        const cut = fitsButOne ? to - 1 : FontManager.charIndexAtPoint(run._format, text, left, from, to);
        return Math.max(isInside(this.field._text, cut) ? cut - 1 : cut, nextCharacter(this.field._text, start));
      }
      left -= width;
      from = to;
    }
    return end;
  }
}
