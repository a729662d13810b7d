import { DIRTY_MATRIX_ANIM, DIRTY_TRANSFORM, EDITED_MATRIX } from '../display/internal/bits';
import { as3 } from '../kernel/class';
import { FontManager } from './FontManager';
import { choose, LineBreaker } from './LineBreaker';
import type { TextFieldModel } from './TextFieldModel';
import type { TextLine } from './TextLine';

/** Lays texts out: breaks them into lines and runs, and gives each its place. */
export class TextFormatManager {
  static {
    as3(this, 'flash.__native.text::TextFormatManager');
  }

  /** Pixels between each edge of a text field and its text. */
  static readonly _GUTTER: uint = 2;

  /** Makes the field's lines. `updateMetrics` must follow. */
  static format(field: TextFieldModel): void {
    field._lines = new LineBreaker(field).breakText();
  }

  /** Measures the lines and gives them their places, and the field its size, limits of scrolling and bounds. */
  static updateMetrics(field: TextFieldModel): void {
    measureLines(field);
    if (field._autoSize && field._autoSize !== 'none') applyAutoSize(field, field._autoSize);
    for (const line of field._lines) line._posX = alignedX(field, line);
    updateScrollLimits(field);
    field._rect.__setTo(0, 0, field._width, field._height);
  }
}

const GUTTERS = 2 * TextFormatManager._GUTTER;

function measureLines(field: TextFieldModel): void {
  const { _lines: lines, _text: text } = field;
  const last = lines[lines.length - 1]!;
  let y = 0;
  let widest = 0;
  for (const line of lines) {
    measureLine(field, line);
    line._posY = TextFormatManager._GUTTER + y + line._ascent;
    widest = Math.max(widest, line._width);
    if (line !== last) y += line._height;
    else if (line._width) y += line._height - line._leading;
  }
  field._textWidth = widest;
  if (text) field._textHeight = y;
  // The caret of an empty input field needs a line to stand in.
  else field._textHeight = field._type === 'input' ? last._height : 0;
}

function measureLine(field: TextFieldModel, line: TextLine): void {
  const { __shownText: text, _defaultTextFormat: defaults } = field;
  const { _ranges: runs, _endWithoutSpaces: wordsEnd } = line;
  let x = 0;
  let height = 0;
  let ascent = 0;
  for (const run of runs) {
    run._posX = x;
    run._width = FontManager.textWidth(run._format, text, run._start, run._end);
    x += run._width;
    height = Math.max(height, FontManager.textHeight(run._format));
    ascent = Math.max(ascent, FontManager.textAscent(run._format));
  }
  const last = runs[runs.length - 1]!;
  line._width = x;
  if (wordsEnd < 0 || wordsEnd === last._end) line._widthWithoutSpaces = x;
  else if (wordsEnd <= last._start) line._widthWithoutSpaces = last._posX;
  else line._widthWithoutSpaces = last._posX + FontManager.textWidth(last._format, text, last._start, wordsEnd);
  line._leading = choose(runs[0]!._format, defaults, 'leading');
  line._ascent = ascent;
  line._descent = height - ascent;
  line._height = height + line._leading;
}

/** Fits the field to its text. One that wraps keeps its width. */
function applyAutoSize(field: TextFieldModel, mode: string): void {
  field._height = field._textHeight + GUTTERS;
  if (field._wordWrap && field._width >= GUTTERS) return;
  const growth = field._textWidth + GUTTERS - field._width;
  const share = mode === 'right' ? 1 : mode === 'center' ? 1 / 2 : 0;
  field._width += growth;
  if (growth * share === 0) return;
  const internal = field.__internal;
  internal.transform._matrix.tx -= growth * share;
  internal.__edited |= EDITED_MATRIX;
  internal.__place.replaced(DIRTY_TRANSFORM | DIRTY_MATRIX_ANIM);
}

/** A line that is wider than the field begins at its left edge, and so does a justified one. */
function alignedX({ _width: width, _defaultTextFormat }: TextFieldModel, line: TextLine): number {
  const { _GUTTER } = TextFormatManager;
  const { _rightMargin, _widthWithoutSpaces } = line;
  const left = _GUTTER + line._indent + line._leftMargin;
  if (line._width >= width) return left;
  const align = line._ranges[0]!._format._align || _defaultTextFormat._align;
  if (align === 'center') return (width - _GUTTER - _rightMargin + left - _widthWithoutSpaces) / 2;
  if (align === 'right') return width - GUTTERS - _rightMargin - _widthWithoutSpaces;
  return left;
}

function updateScrollLimits(field: TextFieldModel): void {
  const { _lines: lines, _width: width, _textWidth: textWidth } = field;
  // The first line from which on all others fit.
  let room = field._height - TextFormatManager._GUTTER;
  let index = lines.length - 1;
  while (index >= 0 && (room -= lines[index]!._height) >= 0) index--;
  field._maxScrollV = Math.min(index + 2, lines.length);
  // The text can be scrolled on past its end, by a part of the field.
  const slack = width / 4;
  field._maxScrollH = textWidth > width - GUTTERS - slack ? Math.trunc(textWidth - width + GUTTERS + slack) : 0;
}
