const REFERENCES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  '\t': '&#9;',
  '\n': '&#10;',
  '\r': '&#13;',
};
const escape = (text: string, characters: RegExp): string => text.replace(characters, found => REFERENCES[found]!);

/** A text that is a CDATA section, perhaps with more behind it; the first group is its content. */
export const CDATA_TEXT = /^[\xa0 \t\n\r]*<!\[CDATA\[([^]+)\]\]>/;

/** Character data. CDATA sections stay as they are, and what stands around them is escaped. */
export function escapeElementValue(text: string): string {
  const parts = CDATA_TEXT.test(text) ? text.split(/(<!\[CDATA\[[^]*?\]\]>)/) : [text];
  return parts.map((part, i) => (i % 2 ? part : escape(part, /[&<>\r]/g))).join('');
}

/** For attribute values between double quotation marks; readers would turn line breaks and tabs into blanks. */
export const escapeAttributeValue = (text: string): string => escape(text, /[&<>"\t\n\r]/g);
