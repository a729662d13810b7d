import { moveRanges } from './customRanges';
import { Font } from './Font';
import { HTMLParser } from './html/HTMLParser';
import { writeText } from './html/writeHTML';
import { isLineBreak } from './LineBreaker';
import { TextFieldModel } from './TextFieldModel';
import type { TextFormat } from './TextFormat';

const noFont = { _fontId: null, _fontHash: null };

/** How text and formats come into a text field, from code, movies, HTML texts and the player. */
export abstract class FormattedText extends TextFieldModel {
  /** @internal Ends the player's writing. */
  abstract __stopTextInput(): void;
  /** @internal Begins it in the field that has the focus. */
  abstract __startTextInput(): void;

  /** @internal `source` is 1 for what the player changes: the formats of the text follow it. Code and movies start anew. */
  __setText(text: string | null, source: int): void {
    const next = text ?? '';
    if (source) this.__edit(next);
    else if (next !== this._text || this._htmlText !== null || this._customRanges.length) {
      this._customRanges = [];
      this._htmlText = null;
      this.__takeText(next);
    }
  }

  /** Finds out what has changed. */
  private __edit(next: string): void {
    const before = this._text;
    // An edit begins at the caret or before it. That tells where one of several equal characters belongs.
    const limit = Math.min(before.length, next.length);
    let start = 0;
    while (start < limit && start < this._caretIndex && before[start] === next[start]) start++;
    let end = 0;
    while (end < limit - start && before[before.length - 1 - end] === next[next.length - 1 - end]) end++;
    this.__replace(start, before.length - start - end, next.slice(start, next.length - end));
  }

  /** Other text in place of some. */
  protected __replace(position: int, removed: int, text: string): void {
    this._customRanges = moveRanges(this._customRanges, position, removed, text.length);
    this._htmlText = null;
    this.__takeText(this._text.slice(0, position) + text + this._text.slice(position + removed));
  }

  private __takeText(text: string): void {
    this._text = text;
    this._caretIndex = Math.min(this._caretIndex, text.length);
    this._selectionBeginIndex = Math.min(this._selectionBeginIndex, text.length);
    this._selectionEndIndex = Math.min(this._selectionEndIndex, text.length);
    this.__needFormat();
  }

  /** @internal */
  __setHTMLText(html: string | null): void {
    if (this._isHTMLCurrent && html === this._htmlText) return;
    this._htmlText = html || null;
    this.__parseHTMLText(true);
  }

  /** @internal Makes the text and its formats from the HTML text. */
  __parseHTMLText(withFontColor: boolean): void {
    if (!this._htmlText) {
      this.__setText('', 0);
      return;
    }
    const { _defaultTextFormat, _customRanges, _styleSheet, _multiline, _condenseWhite, _embedFonts } = this;
    const text = HTMLParser.parse(
      this._htmlText,
      _styleSheet,
      _defaultTextFormat,
      _customRanges,
      _multiline,
      _condenseWhite,
      withFontColor,
    );
    const { _fontId, _fontHash } = _defaultTextFormat._font instanceof Font ? _defaultTextFormat._font : noFont;
    for (const { _format } of _customRanges) {
      // A face that the text names is looked for in the same movie first.
      if (_fontId !== null && _fontHash !== null && typeof _format._font === 'string')
        _format._font = Font.__findEmbeddedFontByNameIDAndHash(_format._font, _fontId, _fontHash) ?? _format._font;
      _format.__validate().__setEmbedFonts(_embedFonts);
    }
    let { length } = text;
    while (length > 0 && isLineBreak(text.charCodeAt(length - 1))) length--;
    this.__takeText(text.slice(0, length));
    this._isHTMLCurrent = true;
  }

  /** @internal */
  __createHTMLText(text: string): string {
    return text && writeText(this._customRanges[0]?._format ?? this._defaultTextFormat, text);
  }

  /** @internal "input", or null. */
  __setType(type: string | null): void {
    this.__change('_type', type);
    if (type === 'input') this.__startTextInput();
    else this.__stopTextInput();
  }

  /** @internal A complete format. */
  __setDefaultTextFormat(format: TextFormat): void {
    this._defaultTextFormat = format.__setEmbedFonts(this._embedFonts);
    this.__needFormat();
  }

  /** @internal The format that draws a character. */
  __getTextFormatOfChar(index: int): TextFormat {
    const range = this._customRanges.find(({ _start, _end }) => index >= _start && (_end < 0 || index < _end));
    return range?._format ?? this._defaultTextFormat;
  }
}
