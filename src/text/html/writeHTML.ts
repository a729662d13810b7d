import type { TextFieldModel } from '../TextFieldModel';
import type { TextFormat } from '../TextFormat';
import { TextRange } from '../TextRange';

const escape = (text: string): string => text.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;');

/** A value can't hold the quote that encloses it, so one with double quotes stands in single ones. */
function attribute(name: string, value: string | number): string {
  const quote = String(value).includes('"') ? "'" : '"';
  return ` ${name}=${quote}${escape(String(value).split(quote).join(''))}${quote}`;
}

const paragraph = (align: string | null, content: string): string =>
  `<P${attribute('ALIGN', align ?? 'left')}>${content}</P>`;

function font(format: TextFormat, text: string): string {
  const attributes = [
    attribute('FACE', format.font ?? ''),
    attribute('SIZE', format.size ?? ''),
    attribute('COLOR', `#${format.color.toString(16)}`),
    attribute('LETTERSPACING', format.letterSpacing),
    attribute('KERNING', Number(format.kerning)),
  ];
  return `<FONT${attributes.join('')}>${escape(text)}</FONT>`;
}

/** A text that has one format. */
export const writeText = (format: TextFormat, text: string): string => paragraph(format.align, font(format, text));

/** A part of a text, with all that the field's default format doesn't say. */
function writeRun({ _format: format, _start, _end }: TextRange, { _text, _defaultTextFormat: rest }: TextFieldModel) {
  let html = font(format, _text.slice(_start, _end));
  if (format._underline && !rest._underline) html = `<U>${html}</U>`;
  if (format._italic && !rest._italic) html = `<I>${html}</I>`;
  if (format._bold && !rest._bold) html = `<B>${html}</B>`;
  if (format._url && format._url !== rest._url) html = `<A${attribute('HREF', format._url)}>${html}</A>`;
  const spaces = (['indent', 'leading', 'leftMargin', 'rightMargin'] as const).filter(
    name => format[name] !== rest[name],
  );
  if (!spaces.length) return html;
  return `<TEXTFORMAT${spaces.map(name => attribute(name.toUpperCase(), format[name] ?? 0)).join('')}>${html}</TEXTFORMAT>`;
}

/** The text of a field whose parts have formats of their own. */
export function writeFormattedText(field: TextFieldModel): string {
  field.__format();
  const paragraphs: { align: string | null; runs: TextRange[] }[] = [];
  for (const { _paragraph, _ranges } of field._lines) {
    if (_paragraph) paragraphs.push({ align: _ranges[0]!._format._align, runs: [] });
    const { runs } = paragraphs[paragraphs.length - 1]!;
    for (const { _format, _start, _end } of _ranges) {
      const last = runs[runs.length - 1];
      // Wrapping has cut a run in two.
      if (last?._format === _format) last._end = _end;
      else if (_start < _end) runs.push(new TextRange(_format, _start, _end));
    }
  }
  const contents = paragraphs.map(({ runs }) => runs.map(run => writeRun(run, field)).join(''));
  // The end of a paragraph breaks the line only in fields with several.
  if (!field._multiline) return paragraph(paragraphs[0]!.align, contents.join('\n'));
  return contents.map((content, i) => (content ? paragraph(paragraphs[i]!.align, content) : '\n')).join('');
}
