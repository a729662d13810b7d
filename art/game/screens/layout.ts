/** Reads `layout.txt`, which tells how it is written. */
import { checkLetters } from '../letters';
import text from './layout.txt?raw';
import { inks } from './materials';

export interface Place {
  /** From the corner of the parent to this one's. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** From its own corner. */
  originX: number;
  originY: number;
  letters?: { size: number; isWide: boolean; align: 'left' | 'center' | 'right'; color: uint };
  label?: string;
  /** The button that matters most on its screen. */
  isLit: boolean;
  children: Map<string, Place>;
}

const line = new RegExp(
  [
    /^(?<indent> *)(?<names>[\w…]+(?: [a-zA-Z]\w+)*)/,
    /(?: +\+(?<stepX>\d+),(?<stepY>\d+)(?:\/(?<columns>\d+))?)?/,
    /(?: +(?<x>-?\d+),(?<y>-?\d+))?/,
    / +(?<width>\d+)x(?<height>\d+)(?: @(?<originX>\d+),(?<originY>\d+))?/,
    /(?: +(?<size>\d+)(?: (?<face>[WS]) (?<align>[lcr])(?: (?<ink>\w+))?)?)?/,
    /(?: "(?<label>.+)"(?<lit> lit)?)?$/,
  ]
    .map(part => part.source)
    .join(''),
);

const aligns = { l: 'left', c: 'center', r: 'right' } as const;

/** "hero1…3_select" is hero1_select, hero2_select and hero3_select. */
function namesOf(text: string): string[] {
  const [, stem, first, last, end] = /^(.*?)(\d+)…(\d+)(.*)$/.exec(text) ?? [];
  if (first === undefined) return text.split(' ');
  return Array.from({ length: Number(last) }, (_, i) => stem + `${i + 1}`.padStart(first.length, '0') + end);
}

function read(): Map<string, Place> {
  const symbols = new Map<string, Place>();
  /** The lists that are open, the innermost last. */
  const lists = [symbols];
  for (const [i, row] of text.split('\n').entries()) {
    if (/^(#.*)?$/.test(row)) continue;
    const found = line.exec(row)?.groups;
    if (!found) throw new Error(`layout.txt: "${row}" is no place; the top of the file tells how they are written.`);
    checkLetters(`layout.txt, line ${i + 1}`, found.label ?? '');
    const n = (key: string): number => Number(found[key] ?? 0);
    const depth = found.indent!.length / 2;
    const names = namesOf(found.names!);
    const columns = n('columns') || Infinity;
    const children = new Map<string, Place>();
    names.forEach((name, i) => {
      const isRow = columns === Infinity;
      lists[depth]!.set(name, {
        x: n('x') + n('stepX') * (isRow ? i : i % columns),
        y: n('y') + n('stepY') * (isRow ? i : Math.floor(i / columns)),
        width: n('width'),
        height: n('height'),
        originX: n('originX'),
        originY: n('originY'),
        letters: found.size
          ? {
              size: n('size'),
              isWide: found.face !== 'S',
              align: aligns[(found.align ?? 'c') as 'l' | 'c' | 'r'],
              color: inks[(found.ink ?? 'cream') as keyof typeof inks],
            }
          : undefined,
        label: found.label,
        isLit: found.lit !== undefined,
        children,
      });
    });
    lists.length = depth + 1;
    lists.push(children);
  }
  return symbols;
}

const places = read();

/** Where a symbol's children stand, and how large it is. */
export function placeOf(symbol: string): Place {
  const place = places.get(symbol);
  if (!place) throw new Error(`layout.txt has no list for ${symbol}.`);
  return place;
}
