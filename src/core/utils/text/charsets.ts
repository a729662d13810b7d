import { utf8Length, writeUtf8 } from './utf8';

const decoders = new Map<string, TextDecoder>();

/** The page's decoder of a character set; sets it does not know are read as UTF-8. */
function decoderOf(charSet: string): TextDecoder {
  let decoder = decoders.get(charSet);
  if (decoder) return decoder;
  try {
    decoder = new TextDecoder(charSet);
  } catch {
    decoder = new TextDecoder();
  }
  decoders.set(charSet, decoder);
  return decoder;
}

/** Text in a character set; a byte order mark at its start is left out. */
export const decodeText = (bytes: Uint8Array, charSet: string): string => decoderOf(charSet).decode(bytes);

/** The bytes of a text in a character set. What the set cannot express becomes a question mark. */
export function encodeText(text: string, charSet: string): Uint8Array {
  const decoder = decoderOf(charSet);
  if (decoder.encoding === 'utf-8') {
    const bytes = new Uint8Array(utf8Length(text));
    writeUtf8(text, bytes, 0);
    return bytes;
  }
  if (decoder.encoding.startsWith('utf-16')) {
    const view = new DataView(new ArrayBuffer(text.length * 2));
    for (let i = 0; i < text.length; i++) view.setUint16(i * 2, text.charCodeAt(i), decoder.encoding === 'utf-16le');
    return new Uint8Array(view.buffer);
  }
  const table = tableOf(decoder);
  const bytes: number[] = [];
  for (const character of text) {
    if (character < '\x80') bytes.push(character.charCodeAt(0));
    else bytes.push(...(table.get(character) ?? [0x3f]));
  }
  return new Uint8Array(bytes);
}

type Range = readonly [from: number, to: number];

/** The shapes of characters outside ASCII: what each of their bytes may be. */
const oneByte: Range[] = [[0x80, 0xff]];
const twoBytes: Range[] = [
  [0x81, 0xfe],
  [0x40, 0xfe],
];
const longer: Record<string, Range[]> = {
  'euc-jp': [
    [0x8f, 0x8f],
    [0xa1, 0xfe],
    [0xa1, 0xfe],
  ],
  gb18030: [
    [0x81, 0x84],
    [0x30, 0x39],
    [0x81, 0xfe],
    [0x30, 0x39],
  ],
};

const tables = new Map<string, Map<string, number[]>>();

/** Pages only decode these sets, so the way back is found by decoding all there is, once. */
function tableOf(decoder: TextDecoder): Map<string, number[]> {
  let table = tables.get(decoder.encoding);
  if (table) return table;
  tables.set(decoder.encoding, (table = new Map()));
  for (const shape of [oneByte, twoBytes, longer[decoder.encoding] ?? []]) {
    let candidates: number[][] = [[]];
    for (const [from, to] of shape)
      candidates = candidates.flatMap(start => Array.from({ length: to - from + 1 }, (_, i) => [...start, from + i]));
    // Separated by line feeds, which no character contains.
    const texts = decoder.decode(new Uint8Array(candidates.flatMap(bytes => [...bytes, 10]))).split('\n');
    candidates.forEach((bytes, i) => {
      const text = texts[i]!;
      if (
        text !== '\ufffd' &&
        text.codePointAt(0)! > 0x7f &&
        text.length === (text.codePointAt(0)! > 0xffff ? 2 : 1) &&
        !table.has(text)
      )
        table.set(text, bytes);
    });
  }
  return table;
}
