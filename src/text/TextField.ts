import { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { EditableText } from './EditableText';
import { TextFieldInternal } from './TextFieldInternal';
import { TextFormat } from './TextFormat';

/** Shows a text, and lets the player edit it when it is an input field. */
export class TextField extends EditableText {
  static {
    as3(this, 'flash.text::TextField');
  }

  declare readonly __internal: TextFieldInternal;

  override __createInternal(): TextFieldInternal {
    return new TextFieldInternal(this);
  }

  // --- Text and formats ----------------------------------------------------------------------------------------------

  get text(): string {
    return this._text;
  }
  set text(value: string) {}

  get htmlText(): string {
    return '';
  }
  set htmlText(value: string) {}

  get length(): int {
    return this._text.length;
  }

  get defaultTextFormat(): TextFormat {
    return this._defaultTextFormat;
  }
  set defaultTextFormat(value: TextFormat) {}

  /** What the texts from `beginIndex` to before `endIndex` have in common; without indices, all texts. */
  getTextFormat(beginIndex: int = -1, endIndex: int = -1): TextFormat {
    return new TextFormat();
  }

  setTextFormat(format: TextFormat, beginIndex: int = -1, endIndex: int = -1): void {}

  // --- Selection -----------------------------------------------------------------------------------------------------

  get selectedText(): string {
    return this._text.slice(this._selectionBeginIndex, this._selectionEndIndex);
  }

  setSelection(beginIndex: int, endIndex: int): void {}

  // --- Characters and lines ------------------------------------------------------------------------------------------

  /** Where a character stands in the field's space; null when there is none. */
  getCharBoundaries(charIndex: int): Rectangle | null {
    return null;
  }

  /** −1 where there is none. */
  getCharIndexAtPoint(x: number, y: number): int {
    return -1;
  }

  getLineIndexAtPoint(x: number, y: number): int {
    return -1;
  }

  // --- For the runtime -----------------------------------------------------------------------------------------------

  /** @internal `source` is 1 for what the player changes, 0 for code and movies. */
  __setText(text: string | null, source: int): void {}

  /** @internal */
  __setHTMLText(html: string | null): void {}

  /** @internal "input", or null. */
  __setType(type: string | null): void {}

  /** @internal */
  __setDefaultTextFormat(format: TextFormat): void {}

  /** @internal The format that draws a character. */
  __getTextFormatOfChar(index: int): TextFormat {
    return this._defaultTextFormat;
  }

  override toString(): string {
    return '[object TextField]';
  }
}
