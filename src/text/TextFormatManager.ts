import { as3 } from '../kernel/class';
import type { TextFieldModel } from './TextFieldModel';

/** Lays texts out: breaks them into lines and runs, and gives each its place. */
export class TextFormatManager {
  static {
    as3(this, 'flash.__native.text::TextFormatManager');
  }

  /** Pixels between each edge of a text field and its text. */
  static readonly _GUTTER: uint = 2;

  /** Makes the field's lines. `updateMetrics` must follow. */
  static format(field: TextFieldModel): void {}

  /** Measures the lines and gives them their places, and the field its size, limits of scrolling and bounds. */
  static updateMetrics(field: TextFieldModel): void {}
}
