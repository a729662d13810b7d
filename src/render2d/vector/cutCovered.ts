import { BEGIN_FILL } from './graphicsCommands';
import { PIECE } from './SimpleGraphics';

/** Neighbours in movies may lie so much over each other. */
const TWIP = 1 / 20;
/** When cutting makes more than so many parts of each piece, one picture of them all is drawn faster. */
const MOST_PARTS = 4;

/**
 * The pieces of a drawing without what other rectangles cover. When the drawing is faded, that would shine through. None where a translucent
 * rectangle lies over another one: both are seen there.
 */
export function cutCovered(commands: any[], pieces: readonly number[]): readonly number[] {
  const shown: number[] = [];
  for (let i = 0; i < pieces.length; i += PIECE) {
    const style = pieces[i]!;
    const left = pieces[i + 1]!;
    const top = pieces[i + 2]!;
    const right = pieces[i + 3]!;
    const bottom = pieces[i + 4]!;
    for (let j = commands[style] === BEGIN_FILL ? shown.length - PIECE : -1; j >= 0; j -= PIECE) {
      const under = shown[j]!;
      const x1 = shown[j + 1]!;
      const y1 = shown[j + 2]!;
      const x2 = shown[j + 3]!;
      const y2 = shown[j + 4]!;
      const upper = Math.max(top, y1);
      const lower = Math.min(bottom, y2);
      const width = Math.min(right, x2) - Math.max(left, x1);
      if (commands[under] !== BEGIN_FILL || Math.min(width, lower - upper) <= TWIP) continue;
      if (commands[style + 2] < 1) return [];
      const parts: number[] = [];
      if (y1 < upper) parts.push(under, x1, y1, x2, upper);
      if (x1 < left) parts.push(under, x1, upper, left, lower);
      if (right < x2) parts.push(under, right, upper, x2, lower);
      if (lower < y2) parts.push(under, x1, lower, x2, y2);
      shown.splice(j, PIECE, ...parts);
    }
    shown.push(style, left, top, right, bottom);
    if (shown.length > MOST_PARTS * pieces.length) return [];
  }
  return shown;
}
