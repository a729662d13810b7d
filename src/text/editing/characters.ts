/*
 * Where characters begin in a text. An emoji takes two places, and nobody wants half of one.
 */

const isHigh = (code: int): boolean => code >= 0xd800 && code < 0xdc00;
const isLow = (code: int): boolean => code >= 0xdc00 && code < 0xe000;

/** Whether the index stands between the halves of a character. */
export const isInside = (text: string, index: int): boolean =>
  isLow(text.charCodeAt(index)) && isHigh(text.charCodeAt(index - 1));

export const previousCharacter = (text: string, index: int): int =>
  Math.max(0, isInside(text, index - 1) ? index - 2 : index - 1);

export const nextCharacter = (text: string, index: int): int =>
  Math.min(text.length, isInside(text, index + 1) ? index + 2 : index + 1);

/** As many characters as fit into `places`. */
export const fitting = (text: string, places: int): string =>
  text.slice(0, isInside(text, places) ? places - 1 : Math.max(places, 0));

/** The word around an index, or else what stands between two words. */
export function wordAt(text: string, index: int): [begin: int, end: int] {
  const isLetter = (i: int): boolean => /[\p{L}\p{M}\p{N}_'’]/u.test(text.charAt(i));
  const at = Math.min(index, text.length - 1);
  const kind = isLetter(at);
  let begin = at;
  let end = at + 1;
  while (begin > 0 && isLetter(begin - 1) === kind) begin--;
  while (end < text.length && isLetter(end) === kind) end++;
  return text ? [begin, end] : [0, 0];
}
