import type { TextFormat } from '../TextFormat';

/** Reads an attribute of a tag; null for one that isn't there, or has no value in quotes. */
type Read = (attribute: string) => string | null;

/** The last one must come last: "&amp;lt;" stands for "&lt;". */
export const decode = (text: string): string =>
  text.includes('&') ? text.replace(/&lt;/g, '<').replace(/&gt;/g, '>').replace(/&amp;/g, '&') : text;

const patterns = new Map<string, RegExp>();

/** `piece` begins with the tag; what stands behind it is searched too. */
export function readAttribute(piece: string, attribute: string): string | null {
  let pattern = patterns.get(attribute);
  if (!pattern) patterns.set(attribute, (pattern = new RegExp(`\\b${attribute}\\s*=\\s*(?:"([^"]+)"|'([^']+)')`, 'i')));
  const match = pattern.exec(piece);
  return match && decode(match[1] ?? match[2]!);
}

/** Calls `set` with a whole number; anything else changes nothing. */
function withNumber(value: string | null, set: (value: int) => void, radix = 10): void {
  const number = parseInt(value ?? '', radix);
  if (!Number.isNaN(number)) set(number);
}

/** What each tag changes. The format is a copy of the one around the tag. */
export const tags = new Map<string, (format: TextFormat, read: Read, withColors: boolean) => void>([
  ['a', (format, read) => (format._url = read('href') ?? format._url)],
  ['p', (format, read) => (format._align = read('align')?.toLowerCase() ?? format._align)],
  ['b', format => (format._bold = true)],
  ['u', format => (format._underline = true)],
  ['i', format => (format._italic = true)],
  ['em', format => (format._italic = true)],
  [
    'font',
    (format, read, withColors) => {
      const size = read('size');
      const color = withColors ? read('color') : null;
      format._font = read('face') ?? format._font;
      // "+2" and "-2" change the size around the tag.
      withNumber(size, value => (format._size = /^[+-]/.test(size!) ? format._size! + value : value));
      if (color?.startsWith('#')) withNumber(color.slice(1), value => (format.color = value), 16);
      withNumber(read('letterspacing'), value => (format._letterSpacing = value));
    },
  ],
  [
    'textformat',
    (format, read) => {
      withNumber(read('blockindent'), value => (format._blockIndent = value));
      withNumber(read('indent'), value => (format._indent = value));
      withNumber(read('leading'), value => (format._leading = value));
      withNumber(read('leftmargin'), value => (format._leftMargin = value));
      withNumber(read('rightmargin'), value => (format._rightMargin = value));
      withNumber(read('letterspacing'), value => (format._letterSpacing = value));
      format._tabStops = read('tabstops')?.split(' ').map(stop => parseInt(stop, 10)) ?? format._tabStops; // prettier-ignore
    },
  ],
]);
