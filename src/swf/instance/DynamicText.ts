import { as3 } from '../../kernel/class';
import { iscl } from '../../kernel/types';
import { Font } from '../../text/Font';
import { TextField } from '../../text/TextField';
import { tellFont } from '../lacks';
import { TagDefineFont2 } from '../tags/TagDefineFont';
import {
  AUTO_SIZE,
  BORDER,
  HAS_FONT,
  HAS_FONT_CLASS,
  HAS_LAYOUT,
  HAS_MAX_LENGTH,
  HAS_TEXT,
  HAS_TEXT_COLOR,
  HTML,
  MULTILINE,
  NO_SELECT,
  PASSWORD,
  READ_ONLY,
  type TagDefineEditText,
  WORD_WRAP,
} from '../tags/TagDefineText';
import { showsTag } from './showsTag';

const aligns = ['left', 'right', 'center', 'justify'];
const pixels = (twips: int): int => Math.trunc(twips / 20);

/** A text field of a movie. */
export class DynamicText extends showsTag<TagDefineEditText, typeof TextField>(TextField, 'DynamicText') {
  static {
    as3(this, 'flash.__native.format.swf.instance::DynamicText');
  }

  /** Each time: a field that comes back to the timeline has been constructed again, and begins with its first text. */
  override constructFromTag(...values: unknown[]): void {
    this.__constructed = 0;
    super.constructFromTag(...values);
  }

  override __build(tag: TagDefineEditText): void {
    const { flags1, flags2, bounds } = tag;
    this._width = bounds!.width;
    this._height = bounds!.height;
    this._wordWrap = (flags1 & WORD_WRAP) !== 0;
    this._multiline = (flags1 & MULTILINE) !== 0;
    this._displayAsPassword = (flags1 & PASSWORD) !== 0;
    this._selectable = !(flags2 & NO_SELECT);
    this._autoSize = flags2 & AUTO_SIZE ? 'left' : null;
    this._maxChars = flags1 & HAS_MAX_LENGTH ? tag.maxLength : 0;
    this._border = this._background = (flags2 & BORDER) !== 0;
    this._borderColor = 0;
    this._backgroundColor = 0xffffff;
    this.__formatAs(tag);
    this.__setType(flags1 & READ_ONLY ? null : 'input');
    const text = flags1 & HAS_TEXT ? tag.initialText : null;
    if (flags2 & HTML) this.__setHTMLText(text);
    else this.__setText(text, 0);
  }

  private __formatAs(tag: TagDefineEditText): void {
    const { flags1, flags2 } = tag;
    const format = this._defaultTextFormat;
    if (flags1 & HAS_TEXT_COLOR) format._color = tag.textColor;
    // Without a font the movie gives no size either.
    if (flags1 & HAS_FONT || flags2 & HAS_FONT_CLASS) {
      format._size = Math.round(tag.fontHeight / 20);
      const [font, name] = this.__findFont(tag);
      this._embedFonts = font !== null;
      format._font = font ?? name ?? format._font;
    }
    if (flags2 & HAS_LAYOUT) {
      format._align = aligns[tag.align] ?? 'left';
      format._leftMargin = pixels(tag.leftMargin);
      format._rightMargin = pixels(tag.rightMargin);
      format._indent = pixels(tag.indent);
      format._leading = pixels(tag.leading);
    }
    this.__setDefaultTextFormat(format.__validate());
  }

  /** The face that the application has for the field's font, and the name by which one of the device's is found otherwise. */
  private __findFont(tag: TagDefineEditText): [font: Font | null, name: string | null] {
    let font: Font | null = null;
    let name: string | null = null;
    const definition = tag.flags1 & HAS_FONT ? this.__data?.getDefinitionTag(tag.fontId) : null;
    if (definition instanceof TagDefineFont2) {
      name = definition.fontName!;
      if (name.endsWith('\0')) name = name.replace(/[\0 ]/g, '');
      // Outside of a loaded movie any font of that name will do.
      if (!this.loaderInfo) font = Font.__findEmbeddedFont(name);
      font ??= Font.__findEmbeddedFont(name, tag.fontId, this.__data!.getHash());
      if (!font) tellFont(definition, this.__data!, name);
    }
    if (tag.flags2 & HAS_FONT_CLASS) font = this.__makeFont(tag);
    return [font, name];
  }

  /** All fields of the character share the font. A class that makes none is never called. */
  private __makeFont(tag: TagDefineEditText): Font | null {
    if (!tag.fontClassIns) {
      const cls = this.__data?.getSWFClass(tag.fontClass!);
      if (cls && iscl(cls, Font)) tag.fontClassIns = new (cls as new () => Font)();
    }
    return tag.fontClassIns as Font | null;
  }

  override toString(): string {
    return '[object DynamicText]';
  }
}
