import { as3 } from '../kernel/class';

/** The style and the height of lines that a movie wants for a font, kept until the font is loaded. */
export class FontDefferedParams {
  static {
    as3(this, 'flash.__native.text::FontDefferedParams');
  }

  /** By `Font.__getHash`. */
  static readonly _params = new Map<string, FontDefferedParams>();

  constructor(
    readonly _ascent: int,
    readonly _descent: int,
    readonly _style: string,
  ) {}

  static push(key: string, ascent: int, descent: int, style: string): void {
    FontDefferedParams._params.set(key, new FontDefferedParams(ascent, descent, style));
  }

  /** They stay: the font may be loaded again. */
  static pop(key: string): FontDefferedParams | undefined {
    return FontDefferedParams._params.get(key);
  }
}
