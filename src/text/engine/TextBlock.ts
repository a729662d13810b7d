import type { Vector } from '../../core/vector/defineVector';
import { VectorTabStop } from '../../core/vector/vectors';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { ArgumentError, Error, TypeError } from '../../kernel/errors';
import { native, version } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { TextLineValidity } from './constants';
import { ContentElement } from './ContentElement';
import { FontDescription } from './FontDescription';
import { TextJustifier } from './justifiers';
import { LineCreationData } from './LineCreationData';
import type { TabStop } from './TabStop';
import { TextLine } from './TextLine';

/**
 * A paragraph. Whoever shows it asks for one line after the other, each behind the one before and in the width that there is
 * for it. The lines that follow a new one are invalid until they have been made again.
 *
 * A line is linked with another only where both know of it, so no walk along the lines goes on for ever.
 */
export class TextBlock {
  static {
    as3(this, 'flash.text.engine::TextBlock', {
      final: true,
      meta: [native('TextBlockObject', 'TextBlockClass'), version('10')],
    });
    addAccessors(this);
  }

  userData: unknown;
  private _content: ContentElement | null = null;
  private _tabStops: Vector<TabStop> | null = null;
  /** @internal */
  _textJustifier: TextJustifier | null = null;
  protected _lineRotation: string | null = null;
  protected _baselineZero: string | null = 'roman';
  protected _bidiLevel: int = 0;
  protected _applyNonLinearFontScaling: boolean = true;
  private _baselineFontDescription: FontDescription | null = null;
  protected _baselineFontSize: number = 12;
  private _firstLine: TextLine | null = null;
  private _lastLine: TextLine | null = null;
  /** Null when the content is to be formatted. */
  private _lineCreationData: LineCreationData | null = null;

  constructor(
    content: ContentElement | null = null,
    tabStops: Vector<TabStop> | null = null,
    textJustifier: TextJustifier | null = null,
    lineRotation: string | null = 'rotate0',
    baselineZero: string | null = 'roman',
    bidiLevel: int = 0,
    applyNonLinearFontScaling: boolean = true,
    baselineFontDescription: FontDescription | null = null,
    baselineFontSize: number = 12,
  ) {
    this.content = content;
    this.tabStops = tabStops;
    this.textJustifier = textJustifier ?? TextJustifier.getJustifierForLocale('en');
    this.lineRotation = lineRotation;
    if (baselineZero) this.baselineZero = baselineZero;
    this.bidiLevel = bidiLevel;
    this.applyNonLinearFontScaling = applyNonLinearFontScaling;
    this.baselineFontDescription = baselineFontDescription;
    this.baselineFontSize = baselineFontSize;
  }

  get content(): ContentElement | null {
    return this._content;
  }
  set content(value: ContentElement | null) {
    const content = strict(value, ContentElement);
    if (this._content?._textBlock === this) this._content.__setTextBlock(null);
    this._content = content;
    content?.__setTextBlock(this);
    this.__contentUpdatedFromCharIndex(0);
  }

  get textJustifier(): TextJustifier | null {
    return this._textJustifier;
  }
  set textJustifier(value: TextJustifier | null) {
    this._textJustifier = strict(value, TextJustifier);
  }

  /** Lines take it over when they are made. */
  declare lineRotation: Accessor<string | null>;

  // These are only kept.

  get tabStops(): Vector<TabStop> | null {
    return this._tabStops;
  }
  set tabStops(value: Vector<TabStop> | null) {
    this._tabStops = strict(value, VectorTabStop);
  }

  declare baselineZero: Accessor<string | null>;
  declare bidiLevel: Accessor<int>;
  declare applyNonLinearFontScaling: Accessor<boolean>;

  get baselineFontDescription(): FontDescription | null {
    return this._baselineFontDescription;
  }
  set baselineFontDescription(value: FontDescription | null) {
    this._baselineFontDescription = strict(value, FontDescription);
  }

  declare baselineFontSize: Accessor<number>;

  // --- Lines ---------------------------------------------------------------------------------------------------------

  get firstLine(): TextLine | null {
    return this._firstLine;
  }

  get lastLine(): TextLine | null {
    return this._lastLine;
  }

  get firstInvalidLine(): TextLine | null {
    return this.__findLine(line => line.validity !== TextLineValidity.VALID);
  }

  /** Nobody keeps it. Null from `createTextLine` says that there is no text left, or no room. */
  get textLineCreationResult(): string | null {
    return null;
  }

  getTextLineAtCharIndex(charIndex: int): TextLine | null {
    return this.__findLine(
      ({ textBlockBeginIndex: begin, rawTextLength }) => charIndex >= begin && charIndex < begin + rawTextLength,
    );
  }

  private __findLine(test: (line: TextLine) => boolean): TextLine | null {
    let line = this._firstLine;
    while (line && !test(line)) line = line._nextLine;
    return line;
  }

  /** The line behind another, or the first one. Null when there is nothing more, or no room for it. */
  createTextLine(
    previousLine: TextLine | null = null,
    width: number = TextLine.MAX_LINE_WIDTH,
    lineOffset: number = 0,
    fitSomething: boolean = false,
  ): TextLine | null {
    const previous = strict(previousLine, TextLine);
    if (!this._content) return null;
    if (!this.__canFollow(previous) || !isWidth(width, fitSomething)) Error.throwError(ArgumentError, 2004);
    if (+width === 0 && !fitSomething) return null;
    const line = new TextLine(this, endOf(previous), width, lineOffset, fitSomething);
    return this.__createTextLine(previous, line);
  }

  /** The same in a line that is there already, of this block or another. */
  recreateTextLine(
    textLine: TextLine,
    previousLine: TextLine | null = null,
    width: number = TextLine.MAX_LINE_WIDTH,
    lineOffset: number = 0,
    fitSomething: boolean = false,
  ): TextLine | null {
    const line = strict(textLine, TextLine);
    const previous = strict(previousLine, TextLine);
    if (!line) throw new ArgumentError('textLine', 2004);
    if (!this.__canFollow(previous) || previous === line) throw new ArgumentError('previousLine', 2004);
    if (!isWidth(width, fitSomething)) throw new ArgumentError('width', 2004);
    if (line._textBlock !== this) line._textBlock?.__unlink(line);
    line.userData = null;
    line._textBlock = this;
    line._specifiedWidth = +width;
    line._lineOffset = +lineOffset;
    line._fitSomething = !!fitSomething;
    line._textBlockElementBeginIndex = endOf(previous);
    return this.__createTextLine(previous, line);
  }

  /** Whether a line can be made behind this one: it must be valid, and still be one of the block's. */
  private __canFollow(previous: TextLine | null): boolean {
    if (!previous) return true;
    if (previous.validity !== TextLineValidity.VALID) return false;
    return previous === this._lastLine || this.__findLine(line => line === previous) !== null;
  }

  private __createTextLine(previous: TextLine | null, line: TextLine): TextLine | null {
    const data = this.__formatContent();
    const begin = previous ? previous.__textBlockAtomBeginIndex + previous.atomCount : 0;
    this.__setLinesValidity(previous ? previous._nextLine : this._firstLine, this._lastLine, TextLineValidity.INVALID);
    line.validity = TextLineValidity.VALID;
    data.createLine(begin, line);
    if (!line.atomCount) return null;
    this.__link(previous, line);
    return line;
  }

  /** Makes the line follow another. One that does so already keeps the lines behind it; otherwise it becomes the last. */
  private __link(previous: TextLine | null, line: TextLine): void {
    const next = previous ? previous._nextLine : this._firstLine;
    if (next === line) return;
    this.__unlink(line);
    if (previous) {
      if (previous._nextLine) previous._nextLine._previousLine = null;
      previous._nextLine = line;
      line._previousLine = previous;
    } else this._firstLine = line;
    this._lastLine = line;
  }

  private __unlink(line: TextLine): void {
    this.__join(line._previousLine, line._nextLine, line, line);
    line._nextLine = line._previousLine = null;
  }

  /** Links the lines around a run that goes. */
  private __join(before: TextLine | null, after: TextLine | null, first: TextLine, last: TextLine): void {
    if (before) before._nextLine = after;
    if (after) after._previousLine = before;
    if (this._firstLine === first) this._firstLine = after;
    if (this._lastLine === last) this._lastLine = before;
  }

  /** Takes a run of lines out of the block; either end may come first. */
  releaseLines(firstLine: TextLine, lastLine: TextLine): void {
    const one = strict(firstLine, TextLine) ?? Error.throwError(TypeError, 2007, 'firstLine');
    const other = strict(lastLine, TextLine) ?? Error.throwError(TypeError, 2007, 'lastLine');
    const first = this.__findLine(line => line === one || line === other);
    const last = first === one ? other : one;
    let line = first;
    while (line && line !== last) line = line._nextLine;
    if (!first || !line) return Error.throwError(ArgumentError, 2004);
    const after = last._nextLine;
    this.__join(first._previousLine, after, first, last);
    for (let next: TextLine | null = first; next && next !== after;) {
      const released: TextLine = next;
      next = released._nextLine;
      released.__release();
    }
    this.__setLinesValidity(after, this._lastLine, TextLineValidity.INVALID);
  }

  private __setLinesValidity(first: TextLine | null, last: TextLine | null, validity: string): void {
    for (let line = first; line; line = line === last ? null : line._nextLine) line.validity = validity;
  }

  // --- Content -------------------------------------------------------------------------------------------------------

  /** The next line measures the content anew. */
  releaseLineCreationData(): void {
    this._lineCreationData = null;
  }

  /** @internal An element has changed from one of its characters on. */
  __contentUpdatedFromCharIndex(charIndex: uint): void {
    this._lineCreationData = null;
    // Elements count from their own beginning, so the change may lie anywhere.
    this.__setLinesValidity(this._firstLine, this._lastLine, TextLineValidity.INVALID);
  }

  private __formatContent(): LineCreationData {
    if (this._lineCreationData) return this._lineCreationData;
    const data = new LineCreationData(this);
    data.format();
    return (this._lineCreationData = data);
  }

  findNextAtomBoundary(afterCharIndex: int): int {
    return this.__formatContent().findNextAtomBoundary(afterCharIndex | 0);
  }

  findPreviousAtomBoundary(beforeCharIndex: int): int {
    return this.__formatContent().findPreviousAtomBoundary(beforeCharIndex | 0);
  }

  findNextWordBoundary(afterCharIndex: int): int {
    return this.__formatContent().findNextWordBoundary(afterCharIndex | 0);
  }

  findPreviousWordBoundary(beforeCharIndex: int): int {
    return this.__formatContent().findPreviousWordBoundary(beforeCharIndex | 0);
  }

  /** The valid lines as tags, for debugging. */
  dump(): string {
    let lines = '';
    for (let line = this._firstLine; line; line = line._nextLine) lines += line.__dump() ?? '';
    return `<block>\n${lines}</block>\n`;
  }

  toString(): string {
    return '[object TextBlock]';
  }
}

/** Where the text behind a line begins. */
const endOf = (line: TextLine | null): uint => (line ? line.textBlockBeginIndex + line.rawTextLength : 0);

const isWidth = (width: number, fitSomething: boolean): boolean =>
  !(+width < 0 && !fitSomething) && !(+width > TextLine.MAX_LINE_WIDTH);
