import { TextFormat } from '../TextFormat';

/** A format that only says this, and nothing of the spacing of letters. */
export function format(values: Partial<TextFormat>): TextFormat {
  const made = new TextFormat();
  made._letterSpacing = null;
  return Object.assign(made, values);
}
