import { CSSColor } from '../core/utils/text/CSSColor';
import { parse } from '../core/utils/text/css';
import { EventDispatcher } from '../events/EventDispatcher';
import { as3 } from '../kernel/class';
import { TextFormat } from './TextFormat';

type Style = Record<string, unknown>;

/** Calls `set` with a whole number, with or without "px"; anything else changes nothing. */
function withNumber(value: string, set: (value: int) => void): void {
  const number = parseInt(value, 10);
  if (!Number.isNaN(number)) set(number);
}

/** Properties by their names in objects and in CSS, and what they do to a format. */
const properties: [names: string[], apply: (format: TextFormat, value: string) => void][] = [
  [['textAlign', 'text-align'], (format, value) => (format.align = value)],
  [['fontSize', 'font-size'], (format, value) => withNumber(value, size => size > 0 && (format.size = size))],
  [['textDecoration', 'text-decoration'], choice('underline', 'underline', 'none')],
  [['marginLeft', 'margin-left'], (format, value) => withNumber(value, margin => (format.leftMargin = margin))],
  [['marginRight', 'margin-right'], (format, value) => withNumber(value, margin => (format.rightMargin = margin))],
  [['leading'], (format, value) => withNumber(value, leading => (format.leading = leading))],
  [
    ['kerning'],
    (format, value) => {
      if (value === 'true' || value === 'false') format.kerning = value === 'true' ? 1 : 0;
      else withNumber(value, kerning => (format.kerning = kerning));
    },
  ],
  [
    ['letterSpacing', 'letter-spacing'],
    (format, value) => (format.letterSpacing = parseFloat(value) || 0), // prettier-ignore
  ],
  [['fontFamily', 'font-family'], (format, value) => (format.font = value)],
  [['display'], (format, value) => (format.display = value)],
  [['fontWeight', 'font-weight'], choice('bold', 'bold', 'normal')],
  [['fontStyle', 'font-style'], choice('italic', 'italic', 'normal')],
  [['textIndent', 'text-indent'], (format, value) => withNumber(value, indent => (format.indent = indent))],
  [['color'], (format, value) => (format.color = CSSColor.numberStringToHex(value))],
];

function choice(field: 'bold' | 'italic' | 'underline', on: string, off: string) {
  return (format: TextFormat, value: string): void => {
    if (value === on || value === off) format[field] = value === on;
  };
}

const copy = (style: Style | null | undefined): Style | null =>
  style && typeof style === 'object' ? { ...style } : null;

/** Formats for the tags of HTML texts, by the tags' names in any mix of cases. */
export class StyleSheet extends EventDispatcher {
  static {
    as3(this, 'flash.text::StyleSheet', { dynamic: true });
  }

  /** @internal */
  readonly _css = new Map<string, Style | null>();
  /** @internal */
  readonly _styles = new Map<string, TextFormat | null>();

  get styleNames(): (string | number)[] {
    return [...this._css.keys()].map(name => (/^\d+$/.test(name) ? Number(name) : name));
  }

  /** A copy. */
  getStyle(styleName: string): Style | null {
    return copy(this._css.get(styleName.toLowerCase()));
  }

  setStyle(styleName: string, styleObject: Style | null): void {
    const name = styleName.toLowerCase();
    const style = copy(styleObject);
    this._css.set(name, style);
    this._styles.set(name, this.transform(style));
  }

  clear(): void {
    this._css.clear();
    this._styles.clear();
  }

  /** Adds the rules of a CSS text. */
  parseCSS(CSSText: string): void {
    for (const { selector, rules } of parse(CSSText))
      if (rules)
        this.setStyle(selector, Object.fromEntries(rules.map(({ key, value }) => [key, value.replace(/^"|"$/g, '')])));
  }

  /** The format of a style. */
  transform(formatObject: Style | null): TextFormat | null {
    if (!formatObject) return null;
    const format = new TextFormat();
    for (const [names, apply] of properties) {
      const name = names.find(each => formatObject[each]);
      if (name) apply(format, String(formatObject[name]));
    }
    return format;
  }

  /** @internal */
  __getTextFormat(styleName: string): TextFormat | null {
    return this._styles.get(styleName.toLowerCase()) ?? null;
  }
}
