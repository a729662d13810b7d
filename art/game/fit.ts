/** Texts that are too long for their place would be cut without a word. */
import type { FieldOptions } from '../../src/swf/author/texts';

/** Around the text of a field. */
const GUTTER = 2;
/** Of a row, where lines break after words and are of nearly the same length. */
const FILLED = 0.82;

export function checkFit(text: string, field: FieldOptions): void {
  const { font, size = 12, width, height, leading = 0, isMultiline, wrapsWords } = field;
  const widthOf = (row: string): number =>
    font!.glyphsOf(row).reduce((sum, { advance }) => sum + advance * size, 0) / (width - 2 * GUTTER);
  const rowHeight = (font!.ascent + font!.descent) * size + leading;
  const rows = isMultiline ? Math.floor((height - 2 * GUTTER + leading) / rowHeight) : 1;
  const lines = text.split(/\n|<br>/);
  let isTooWide = false;
  let count = 0;
  for (const line of lines) {
    let row = '';
    count++;
    for (const word of line.split(' ')) {
      const longer = row ? `${row} ${word}` : word;
      const isBroken = wrapsWords && row && widthOf(longer) > 1;
      row = isBroken ? word : longer;
      if (isBroken) count++;
      isTooWide ||= widthOf(row) > 1;
    }
  }
  if (count <= rows && !isTooWide) return;
  const words = lines.join(' ');
  const room = Math.floor((words.length * (rows > 1 ? rows * FILLED : 1)) / widthOf(words));
  throw new Error(`"${words}" is too long: ${words.length} characters, where about ${room} have room.`);
}
