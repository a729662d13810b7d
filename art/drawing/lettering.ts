/** Letters as outlines, for words that are part of a picture. */
import type { Outline } from '../../src/swf/author/Outline';

interface Knot {
  x: number;
  y: number;
  /** Lies on the line; otherwise the line bends towards it. */
  isOn: boolean;
}
interface Glyph {
  contours: Knot[][];
  advance: number;
}

/** Reads the outlines of a TrueType font; sizes are in parts of the font size, y grows downwards. */
function readGlyphs(file: Uint8Array<ArrayBuffer>): (character: string) => Glyph {
  const data = new DataView(file.buffer, file.byteOffset, file.length);
  const tables = new Map<string, number>();
  for (let i = 0, at = 12; i < data.getUint16(4); i++, at += 16)
    tables.set(String.fromCharCode(...file.subarray(at, at + 4)), data.getUint32(at + 8));
  const table = (name: string): number => tables.get(name)!;
  const em = data.getUint16(table('head') + 18);
  const hasLongOffsets = data.getUint16(table('head') + 50) === 1;
  const lastAdvance = data.getUint16(table('hhea') + 34) - 1;

  /** The table of 16-bit characters, in segments of codes: four lists one behind the other. */
  const indexOf = (code: number): number => {
    const cmap = table('cmap');
    let segments = 0;
    for (let i = 0; i < data.getUint16(cmap + 2); i++) {
      const at = cmap + data.getUint32(cmap + 8 + 8 * i);
      if (data.getUint16(at) === 4) segments = at;
    }
    const size = data.getUint16(segments + 6);
    for (let end = segments + 14; ; end += 2) {
      if (data.getUint16(end) < code) continue;
      const [start, delta, range] = [end + size + 2, end + 2 * size + 2, end + 3 * size + 2];
      if (data.getUint16(start) > code) return 0;
      const offset = data.getUint16(range);
      const index = offset ? data.getUint16(range + offset + 2 * (code - data.getUint16(start))) : code;
      return index && (index + data.getUint16(delta)) & 0xffff;
    }
  };

  const contoursOf = (index: number): Knot[][] => {
    const loca = table('loca');
    const offset = (i: number): number =>
      hasLongOffsets ? data.getUint32(loca + 4 * i) : 2 * data.getUint16(loca + 2 * i);
    if (offset(index) === offset(index + 1)) return [];
    let at = table('glyf') + offset(index);
    const count = data.getInt16(at);
    if (count < 0) throw new Error(`Glyph ${index} is put together from others; take a font with plain glyphs.`);
    const ends = Array.from({ length: count }, (_, i) => data.getUint16(at + 10 + 2 * i));
    at += 10 + 2 * count;
    at += 2 + data.getUint16(at);
    const total = ends[count - 1]! + 1;
    const flags: number[] = [];
    while (flags.length < total) {
      const flag = data.getUint8(at++);
      const repeats = flag & 8 ? data.getUint8(at++) : 0;
      for (let i = 0; i <= repeats; i++) flags.push(flag);
    }
    /** Steps from knot to knot: one byte with its sign among the flags, two bytes, or none. */
    const read = (short: number, same: number): number[] => {
      let value = 0;
      return flags.map(flag => {
        if (flag & short) value += data.getUint8(at++) * (flag & same ? 1 : -1);
        else if (!(flag & same)) {
          value += data.getInt16(at);
          at += 2;
        }
        return value / em;
      });
    };
    const xs = read(2, 16);
    const ys = read(4, 32);
    const knots = flags.map((flag, i) => ({ x: xs[i]!, y: -ys[i]!, isOn: (flag & 1) === 1 }));
    return ends.map((end, i) => knots.slice(i ? ends[i - 1]! + 1 : 0, end + 1));
  };

  return character => {
    const index = indexOf(character.charCodeAt(0));
    const advance = data.getUint16(table('hmtx') + 4 * Math.min(index, lastAdvance)) / em;
    return { contours: contoursOf(index), advance };
  };
}

const middle = (a: Knot, b: Knot): Knot => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2, isOn: true });

/** Writes words with a font: `write(pen, 'Thorn', 0, 20, 16)` has its baseline's middle at (0, 20); `align` names another point. */
export function letterer(file: Uint8Array<ArrayBuffer>, spacing = 0) {
  const glyphOf = readGlyphs(file);
  return (
    pen: Outline,
    text: string,
    x: number,
    y: number,
    size: number,
    align: 'left' | 'center' | 'right' = 'center',
  ): void => {
    const glyphs = Array.from(text, glyphOf);
    const width = size * (glyphs.reduce((sum, { advance }) => sum + advance + spacing, 0) - spacing);
    let left = x - { left: 0, center: width / 2, right: width }[align];
    for (const { contours, advance } of glyphs) {
      for (const knots of contours) {
        const place = (knot: Knot) => [left + size * knot.x, y + size * knot.y] as const;
        const first = knots.findIndex(({ isOn }) => isOn);
        const ring = [...knots.slice(first), ...knots.slice(0, first), knots[first]!];
        pen.moveTo(...place(ring[0]!));
        for (let i = 1; i < ring.length; i++) {
          const knot = ring[i]!;
          if (knot.isOn) pen.lineTo(...place(knot));
          else {
            const next = ring[i + 1]!;
            pen.curveTo(...place(knot), ...place(next.isOn ? next : middle(knot, next)));
            if (next.isOn) i++;
          }
        }
      }
      left += size * (advance + spacing);
    }
  };
}
