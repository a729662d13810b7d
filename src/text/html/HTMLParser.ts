import { as3 } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { Capabilities } from '../../system/Capabilities';
import type { StyleSheet } from '../StyleSheet';
import { TextFormat } from '../TextFormat';
import { TextRange } from '../TextRange';
import { decode, readAttribute, tags } from './attributes';

const BULLET = '      \u2022     ';
/** Stands for a line break of the source, which thereby gets a range of its own. */
const BREAK = '_p_';
const supportedTag = /\b(a|b|br|font|img|i|li|p|span|textformat)\b/i;

interface Options {
  styleSheet: StyleSheet | null;
  multiline: boolean;
  /** Whether FONT tags may colour the text. */
  withFontColor: boolean;
}

/** Turns the HTML text of a text field into its plain text and the formats of its parts. */
export class HTMLParser {
  static {
    as3(this, 'flash.__native.format.html::HTMLParser');
  }

  /** Answers the plain text, and fills `ranges` anew. */
  static parse(
    html: string,
    styleSheet: StyleSheet | null,
    defaultFormat: TextFormat,
    ranges: TextRange[],
    multiline: boolean,
    condenseWhite: boolean,
    withFontColor: boolean,
  ): string {
    ranges.length = 0;
    const source = prepare(html, multiline, condenseWhite);
    if (source.includes('<'))
      return new Reading(defaultFormat, ranges, { styleSheet, multiline, withFontColor }).read(source);
    const text = decode(source);
    ranges.push(new TextRange(defaultFormat.__clone(), 0, text.length));
    return text;
  }
}

function prepare(html: string, multiline: boolean, condenseWhite: boolean): string {
  // Most texts of a game are plain.
  if (!/[<&\r\n]/.test(html)) return html;
  return (condenseWhite ? html.replace(/[\r\n]/g, '') : html)
    .replace(/<s?br\s*\/?>/gi, multiline ? '\n' : '')
    .replace(/&quot;/g, '"')
    .replace(/&apos;/g, "'")
    .replace(/&nbsp;/g, '\u00a0')
    .replace(/[\r\n]/g, `<${BREAK}></${BREAK}>`);
}

/** One pass over a text with tags. */
class Reading {
  private text = '';
  /** Of the open tags, innermost last; the first stands for the whole text. */
  private readonly formats: TextFormat[];
  private readonly names: string[] = [];
  /** No paragraph or list item has ended since text was written. */
  private isInLine = true;

  constructor(
    defaultFormat: TextFormat,
    private readonly ranges: TextRange[],
    private readonly options: Options,
  ) {
    this.formats = [defaultFormat.__clone()];
  }

  private get format(): TextFormat {
    return this.formats[this.formats.length - 1]!;
  }

  read(source: string): string {
    const [before, ...pieces] = source.split('<');
    if (before) this.write(decode(before), this.format.__clone());
    for (const piece of pieces) if (piece) this.readTag(piece);
    if (this.ranges.length === 0) this.ranges.push(new TextRange(this.formats[0]!, 0, 0));
    return this.text;
  }

  private write(text: string, format: TextFormat): void {
    this.ranges.push(new TextRange(format, this.text.length, this.text.length + text.length));
    this.text += text;
    this.isInLine = true;
  }

  private breakLine(): void {
    this.text += '\n';
    this.isInLine = false;
  }

  /** A tag and the text up to the next one. */
  private readTag(piece: string): void {
    const end = piece.indexOf('>');
    const text = end < 0 ? '' : decode(piece.slice(end + 1));
    const [, slash, name] = /^(\/?)([^\s>]*)/.exec(piece)!;
    if (slash) this.close(name!, piece, text);
    else if (end < 0) this.write(decode(piece), this.format.__clone());
    else this.open(name!.toLowerCase(), piece, text);
  }

  private open(name: string, piece: string, text: string): void {
    const { styleSheet, multiline, withFontColor } = this.options;
    const tag = name === BREAK ? 'p' : name;
    const format = this.format.__clone();
    tags.get(tag)?.(format, attribute => readAttribute(piece, attribute), withFontColor);
    if (tag === 'li' && multiline) {
      if (this.ranges.length && this.isInLine) this.breakLine();
      const bullet = format.__clone();
      bullet.font = Capabilities.systemFontFamily;
      this.write(BULLET, bullet);
    }
    const style = styleSheet?.__getTextFormat(tag);
    if (style) TextFormat.__assign(format, style);
    this.formats.push(format);
    this.names.push(name);
    if (text) this.write(text, format);
  }

  private close(written: string, piece: string, text: string): void {
    const name = written.toLowerCase();
    if (!name || name !== this.names[this.names.length - 1]) {
      trace(`Invalid HTML, unexpected closing tag ignored: ${written || piece}`);
      return;
    }
    const { styleSheet, multiline } = this.options;
    if (name === BREAK || (name === 'p' && multiline && this.ranges.length)) {
      this.write('\n', this.format.__clone());
      this.isInLine = false;
    } else if (name === 'li' && multiline) this.breakLine();
    if (styleSheet?.__getTextFormat(name) && !supportedTag.test(name)) this.text += '\n';
    this.names.pop();
    this.formats.pop();
    if (text) this.write(text, this.format.__clone());
  }
}
