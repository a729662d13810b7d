import { Rectangle } from '../core/geom/Rectangle';
import { forbiddenCharacters } from '../core/utils/text/restriction';
import { as3 } from '../kernel/class';
import { Error, RangeError, TypeError } from '../kernel/errors';
import { as, strict } from '../kernel/types';
import { appendRange, formatRange } from './customRanges';
import { EditableText } from './EditableText';
import { FontManager } from './FontManager';
import { writeFormattedText } from './html/writeHTML';
import { StyleSheet } from './StyleSheet';
import { TextFieldInternal } from './TextFieldInternal';
import { TextFormat } from './TextFormat';
import type { TextLine } from './TextLine';

/** The place of a character in its run. */
const character = { x: 0, width: 0 };

/** Shows a text, and lets the player edit it when it is an input field. */
export class TextField extends EditableText {
  static {
    as3(this, 'flash.text::TextField');
  }

  declare readonly __internal: TextFieldInternal;

  override __createInternal(): TextFieldInternal {
    return new TextFieldInternal(this);
  }

  // --- Text ----------------------------------------------------------------------------------------------------------

  get text(): string {
    return this._text;
  }
  set text(value: string | null) {
    this.__setText(as(value, String), 0);
  }

  /** What was set, or the same for a text that came in another way. */
  get htmlText(): string {
    if (this._htmlText !== null) return this._htmlText;
    return this._customRanges.length ? writeFormattedText(this) : this.__createHTMLText(this._text);
  }
  set htmlText(value: string | null) {
    this.__setHTMLText(as(value, String));
  }

  get length(): int {
    return this._text.length;
  }

  /** The new part keeps the default format of now. */
  appendText(newText: string): void {
    if (!newText) return;
    appendRange(this, newText.length);
    this._htmlText = null;
    this._text += newText;
    this.__needFormat();
  }

  /** What lies behind the text counts as its end. */
  replaceText(beginIndex: int, endIndex: int, newText: string): void {
    if (beginIndex < 0 || endIndex < beginIndex) Error.throwError(RangeError, 2006);
    const { length } = this._text;
    const begin = Math.min(beginIndex, length);
    this.__replace(begin, Math.min(endIndex, length) - begin, newText);
  }

  replaceSelectedText(value: string): void {
    const { _selectionBeginIndex: begin, _selectionEndIndex: end } = this;
    this.__replace(begin, end - begin, value);
    this.setSelection(begin + value.length, begin + value.length);
  }

  // --- Formats -------------------------------------------------------------------------------------------------------

  /** For texts to come, and for those parts of the text that nobody has formatted. */
  get defaultTextFormat(): TextFormat {
    return this._defaultTextFormat;
  }
  set defaultTextFormat(value: TextFormat) {
    const changes = strict(value, TextFormat) ?? Error.throwError(TypeError, 2007, 'format');
    this.__setDefaultTextFormat(TextFormat.__assign(this._defaultTextFormat.__clone(), changes).__validate());
  }

  /** What the texts from `beginIndex` to before `endIndex` have in common with the default format; without indices, all texts. */
  getTextFormat(beginIndex: int = -1, endIndex: int = -1): TextFormat {
    const { length } = this._text;
    const format = new TextFormat();
    if (length === 0) return format;
    TextFormat.__assign(format, this._defaultTextFormat);
    const begin = Math.max(beginIndex, 0);
    const end = endIndex < 0 ? length : endIndex;
    for (const { _start, _end, _format } of this._customRanges)
      if (_start < end && (_end < 0 ? length : _end) > begin) TextFormat.__intersect(format, _format);
    return format;
  }

  /** Changes what the format holds. Without indices it goes for all of the text, and for what is appended to it. */
  setTextFormat(format: TextFormat, beginIndex: int = -1, endIndex: int = -1): void {
    const changes = strict(format, TextFormat) ?? Error.throwError(TypeError, 2007, 'format');
    formatRange(this, changes, Math.max(beginIndex, 0), endIndex);
    this._htmlText = null;
    this.__needFormat();
  }

  get textColor(): uint {
    return this._defaultTextFormat.color;
  }
  set textColor(value: uint) {
    const format = new TextFormat();
    format._letterSpacing = null;
    format.color = value;
    this.defaultTextFormat = format;
    if (this._text) this.setTextFormat(format);
  }

  get embedFonts(): boolean {
    return this._embedFonts;
  }
  set embedFonts(value: boolean) {
    this.__change('_embedFonts', !!value);
    this._defaultTextFormat.__setEmbedFonts(this._embedFonts);
    for (const { _format } of this._customRanges) _format.__setEmbedFonts(this._embedFonts);
  }

  get styleSheet(): StyleSheet | null {
    return this._styleSheet;
  }
  set styleSheet(value: StyleSheet | null) {
    this.__change('_styleSheet', strict(value, StyleSheet));
  }

  get condenseWhite(): boolean {
    return this._condenseWhite;
  }
  set condenseWhite(value: boolean) {
    this.__change('_condenseWhite', !!value);
  }

  // --- The box -------------------------------------------------------------------------------------------------------

  // A field that sizes itself to its text may still have to move for that.
  override get x(): number {
    if (this._autoSize) this.__format();
    return super.x;
  }
  override set x(value: number) {
    if (this._autoSize) this.__format();
    super.x = value;
  }

  override get width(): number {
    this.__format();
    return this._width;
  }
  override set width(value: number) {
    if (value >= 0 && value < Infinity) this.__change('_width', +value);
  }

  override get height(): number {
    this.__format();
    return this._height;
  }
  override set height(value: number) {
    if (value >= 0 && value < Infinity) this.__change('_height', +value);
  }

  get autoSize(): string {
    return this._autoSize ?? 'none';
  }
  set autoSize(value: string) {
    this.__change('_autoSize', as(value, String));
  }

  get wordWrap(): boolean {
    return this._wordWrap;
  }
  set wordWrap(value: boolean) {
    this.__change('_wordWrap', !!value);
  }

  get multiline(): boolean {
    return this._multiline;
  }
  set multiline(value: boolean) {
    this.__change('_multiline', !!value);
  }

  get border(): boolean {
    return this._border;
  }
  set border(value: boolean) {
    this.__show('_border', !!value);
  }

  get borderColor(): uint {
    return this._borderColor;
  }
  set borderColor(value: uint) {
    this.__show('_borderColor', value & 0xffffff);
  }

  get background(): boolean {
    return this._background;
  }
  set background(value: boolean) {
    this.__show('_background', !!value);
  }

  get backgroundColor(): uint {
    return this._backgroundColor;
  }
  set backgroundColor(value: uint) {
    this.__show('_backgroundColor', value & 0xffffff);
  }

  // --- Input ---------------------------------------------------------------------------------------------------------

  /** "dynamic" or "input". */
  get type(): string {
    return this._type ?? 'dynamic';
  }
  set type(value: string) {
    this.__setType(value === 'input' ? value : null);
  }

  get displayAsPassword(): boolean {
    return this._displayAsPassword;
  }
  set displayAsPassword(value: boolean) {
    this.__change('_displayAsPassword', !!value);
  }

  get maxChars(): int {
    return this._maxChars;
  }
  set maxChars(value: int) {
    this._maxChars = value | 0;
  }

  /** What the player may write: "A-Z 0-9", or "^" before what is forbidden. Null for anything. */
  get restrict(): string | null {
    return this._restrict;
  }
  set restrict(value: string | null) {
    this._restrict = as(value, String);
    this._restrictReg = forbiddenCharacters(this._restrict);
  }

  get selectable(): boolean {
    return this._selectable;
  }
  set selectable(value: boolean) {
    this.__show('_selectable', !!value);
  }

  get caretIndex(): int {
    return this._caretIndex;
  }

  get selectionBeginIndex(): int {
    return this._selectionBeginIndex;
  }

  get selectionEndIndex(): int {
    return this._selectionEndIndex;
  }

  get selectedText(): string {
    return this._text.slice(this._selectionBeginIndex, this._selectionEndIndex);
  }

  setSelection(beginIndex: int, endIndex: int): void {
    const within = (index: int): int => Math.max(0, Math.min(index | 0, this._text.length));
    this._selectionBeginIndex = within(Math.min(beginIndex, endIndex));
    this._selectionEndIndex = this._caretIndex = within(Math.max(beginIndex, endIndex));
    this.__contentIsUpdated();
  }

  // --- Scrolling -----------------------------------------------------------------------------------------------------

  /** In pixels. */
  get scrollH(): int {
    this.__format();
    return this._scrollH;
  }
  set scrollH(value: int) {
    this.__scrollH(value);
  }

  /** The first line that is shown, counted from 1. */
  get scrollV(): int {
    this.__format();
    return this._scrollV;
  }
  set scrollV(value: int) {
    this.__scrollV(value);
  }

  get maxScrollH(): int {
    this.__format();
    return this._maxScrollH;
  }

  get maxScrollV(): int {
    this.__format();
    return this._maxScrollV;
  }

  get mouseWheelEnabled(): boolean {
    return this._mouseWheelEnabled;
  }
  set mouseWheelEnabled(value: boolean) {
    this._mouseWheelEnabled = !!value;
  }

  // --- Measures, characters and lines --------------------------------------------------------------------------------

  get textWidth(): number {
    this.__format();
    return this._textWidth;
  }

  get textHeight(): number {
    this.__format();
    return this._textHeight;
  }

  get numLines(): int {
    this.__format();
    return this._lines.length;
  }

  /** Where a character stands in the field's space; null when there is none. */
  getCharBoundaries(charIndex: int): Rectangle | null {
    this.__format();
    const line = this._lines.find(({ _start, _end }) => charIndex >= _start && charIndex < _end);
    const run = line?._ranges.find(({ _start, _end }) => charIndex >= _start && charIndex < _end);
    if (!line || !run || !FontManager.charHBoundaries(run, this.__shownText, charIndex, character)) return null;
    const { _ascent, _descent } = line;
    const x = line._posX + run._posX + character.x - this.__textFieldX();
    return new Rectangle(x, this.__topOf(line), character.width, _ascent + _descent);
  }

  /** −1 where there is none. */
  getCharIndexAtPoint(x: number, y: number): int {
    if (!this.__isInBox(x, y)) return -1;
    for (const line of this._lines) {
      if (!this.__isBeside(line, y)) continue;
      const offset = x + this.__textFieldX() - line._posX;
      if (offset < 0) return -1;
      const run = line._ranges.find(({ _posX, _width }) => offset <= _posX + _width);
      if (run)
        return FontManager.charIndexAtPoint(run._format, this.__shownText, offset - run._posX, run._start, run._end);
    }
    return -1;
  }

  getLineIndexAtPoint(x: number, y: number): int {
    return this.__isInBox(x, y) ? this._lines.findIndex(line => this.__isBeside(line, y)) : -1;
  }

  /** A line break counts as the end of its line. */
  getLineIndexOfChar(charIndex: int): int {
    this.__format();
    if (charIndex < 0 || charIndex > this._text.length) return -1;
    let index = this._lines.length - 1;
    while (this._lines[index]!._start > charIndex) index--;
    return index;
  }

  getLineText(lineIndex: int): string {
    return this.__lineAt(lineIndex).getText(this._text);
  }

  getLineLength(lineIndex: int): int {
    return this.__lineAt(lineIndex).getLength();
  }

  getLineOffset(lineIndex: int): int {
    return this.__lineAt(lineIndex)._start;
  }

  private __lineAt(index: int): TextLine {
    this.__format();
    return this._lines[index] ?? Error.throwError(RangeError, 2006);
  }

  private __topOf({ _posY, _ascent }: TextLine): number {
    return _posY - _ascent - this.__textFieldY();
  }

  private __isBeside(line: TextLine, y: number): boolean {
    const top = this.__topOf(line);
    return y >= top && y <= top + line._ascent + line._descent + line._leading;
  }

  private __isInBox(x: number, y: number): boolean {
    this.__format();
    return x >= 0 && y >= 0 && x <= this._width && y <= this._height;
  }

  // --- For the runtime -----------------------------------------------------------------------------------------------

  override __isKeyboardRequired(): boolean {
    return this._type === 'input';
  }

  override toString(): string {
    return '[object TextField]';
  }
}
