import { as3 } from '../../kernel/class';
import type { TextFormat } from '../TextFormat';

/** Known to scripts alone: texts keep their formats in `TextRange`. */
export class TextFormatRange {
  static {
    as3(this, 'flash.__native.format.html::TextFormatRange');
  }

  format: TextFormat | null = null;
  start: int = 0;
  end: int = 0;
}
