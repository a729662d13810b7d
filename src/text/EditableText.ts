import type { Rectangle } from '../core/geom/Rectangle';
import { FormattedText } from './FormattedText';

/** What text fields do with keys, typed texts, commands and the pointer. */
export abstract class EditableText extends FormattedText {
  // What editing needs of the text field.
  abstract get length(): int;
  abstract get selectedText(): string;
  abstract setSelection(beginIndex: int, endIndex: int): void;
  abstract getCharBoundaries(charIndex: int): Rectangle | null;
  abstract getCharIndexAtPoint(x: number, y: number): int;

  /** @internal */
  __stopTextInput(): void {}
}
