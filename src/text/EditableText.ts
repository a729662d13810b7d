import type { Rectangle } from '../core/geom/Rectangle';
import { TextFieldModel } from './TextFieldModel';

/** What text fields do with keys, typed texts, commands and the pointer. */
export abstract class EditableText extends TextFieldModel {
  // What editing needs of the text field.
  abstract get length(): int;
  abstract get selectedText(): string;
  abstract setSelection(beginIndex: int, endIndex: int): void;
  abstract getCharBoundaries(charIndex: int): Rectangle | null;
  abstract getCharIndexAtPoint(x: number, y: number): int;
  /** @internal `source` is 1 for what the player changes. */
  abstract __setText(text: string | null, source: int): void;

  /** @internal */
  __stopTextInput(): void {}
}
