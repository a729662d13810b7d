/** The custom ranges of a text field: which parts of its text have formats of their own. */
import type { TextFieldModel } from './TextFieldModel';
import { TextFormat } from './TextFormat';
import { TextRange } from './TextRange';

/** A complete format: the base, changed by what the other one holds. */
const combine = (field: TextFieldModel, base: TextFormat, changes: TextFormat | null = null): TextFormat => {
  const format = base.__clone();
  if (changes) TextFormat.__assign(format, changes);
  return format.__validate().__setEmbedFonts(field._embedFonts);
};

/** Changes the format of a part of the text; a negative end lets the part grow with the text. */
export function formatRange(field: TextFieldModel, changes: TextFormat, begin: int, end: int): void {
  const { length } = field._text;
  const stop = end < 0 ? length : end;
  const ranges: TextRange[] = [];
  const add = (format: TextFormat, from: int, to: int): void => void ranges.push(new TextRange(format, from, to));
  let position = begin;
  for (const range of field._customRanges) {
    const { _start, _end, _format } = range;
    const rangeStop = _end < 0 ? length : _end;
    const from = Math.max(_start, begin);
    const to = Math.min(rangeStop, stop);
    if (from >= to) {
      ranges.push(range);
      continue;
    }
    if (position < from) add(combine(field, field._defaultTextFormat, changes), position, from);
    if (_start < from) add(combine(field, _format), _start, from);
    add(combine(field, _format, changes), from, to === rangeStop ? _end : to);
    if (to < rangeStop) add(combine(field, _format), to, _end);
    position = to;
  }
  if (position < stop) add(combine(field, field._defaultTextFormat, changes), position, end);
  field._customRanges = ranges.sort((a, b) => a._start - b._start);
}

/**
 * Lets the ranges follow an edit: `removed` characters at the position have given way to `inserted` ones. What is written takes the
 * format of the character before it, or at the very beginning that of the first one.
 */
export function moveRanges(ranges: TextRange[], position: int, removed: int, inserted: int): TextRange[] {
  const move = (index: int): int =>
    index < position ? index : Math.max(index, position + removed) - removed + inserted;
  return ranges.filter(range => {
    if (range._start > 0) range._start = move(range._start);
    if (range._end < 0) return true;
    range._end = move(range._end);
    return range._start < range._end;
  });
}

/** The text is about to grow by code: the new part keeps the default format of now. */
export function appendRange(field: TextFieldModel, length: int): void {
  const { _customRanges: ranges, _text: text } = field;
  const start = text.length;
  while (ranges.length && ranges[ranges.length - 1]!._start >= start) ranges.pop();
  const last = ranges[ranges.length - 1];
  // One without an end grows by itself.
  if (last && last._end < 0) return;
  if (last) last._end = Math.min(last._end, start);
  ranges.push(new TextRange(combine(field, field._defaultTextFormat), start, start + length));
}
