import { as3 } from '../../../kernel/class';
import { printf } from './printf';

const ESCAPES: readonly (readonly [string, string])[] = [
  ['\n', '\\n'],
  ['\r', '\\r'],
  ['\t', '\\t'],
  ['\f', '\\f'],
  ['\b', '\\b'],
];

/** What percent-encoding leaves alone although it is neither letter nor digit. */
const MARKS = /[-_.!~*'()]/g;

export class StringUtils {
  static {
    as3(this, 'flash.__native.utils::StringUtils');
  }

  static trim(text: string | null): string {
    return StringUtils.ltrim(StringUtils.rtrim(text));
  }

  /** Drops blanks and control characters in front; null gives the empty text. */
  static ltrim(text: string | null): string {
    if (text === null) return '';
    let start = 0;
    while (start < text.length && text.charCodeAt(start) <= 32) start++;
    return text.slice(start);
  }

  static rtrim(text: string | null): string {
    if (text === null) return '';
    let end = text.length;
    while (end > 0 && text.charCodeAt(end - 1) <= 32) end--;
    return text.slice(0, end);
  }

  /** Shows line breaks, tabs and the like as escapes. A backslash stays as it is. */
  static simpleEscape(text: string): string {
    return ESCAPES.reduce((result, [character, escape]) => result.split(character).join(escape), text);
  }

  /** Percent-encodes everything but ASCII letters and digits. */
  static strictEscape(text: string | null, trimFirst: boolean = true): string {
    if (!text) return '';
    return encodeURIComponent(trimFirst ? StringUtils.trim(text) : text).replace(
      MARKS,
      mark => `%${mark.charCodeAt(0).toString(16).toUpperCase()}`,
    );
  }

  static repeat(count: uint, text: string = ' '): string {
    return text.repeat(count >>> 0);
  }

  /** Formats as C's printf does, except that every floating-point letter gives fixed-point text. */
  static printf(format: string, ...values: unknown[]): string {
    return printf(format, values);
  }
}
