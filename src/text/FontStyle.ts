/*
 * Names four font styles as strings and turns a bold and an italic flag into one of them.
 */
import { as3 } from '../kernel/class';

export class FontStyle {
  static {
    as3(this, 'flash.text::FontStyle', { final: true });
  }

  static readonly REGULAR: string = 'regular';
  static readonly BOLD: string = 'bold';
  static readonly ITALIC: string = 'italic';
  static readonly BOLD_ITALIC: string = 'boldItalic';

  /** @internal */
  static __getFontStyle(bold: boolean, italic: boolean): string {
    // Both flags set give 'boldItalic'; italic alone falls through to the next line.
    if (bold) return italic ? FontStyle.BOLD_ITALIC : FontStyle.BOLD;
    return italic ? FontStyle.ITALIC : FontStyle.REGULAR;
  }
}
