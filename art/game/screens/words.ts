/** Words that never change, as texts: phones draw large shapes with fewer pixels than they have, and letters in them would blur. */
import type { Font } from '../../../src/swf/author/Font';
import type { Timeline } from '../../../src/swf/author/Timeline';
import type { GameMovie } from '../GameMovie';
import { inks } from './materials';

interface Words {
  /** The left end of the baseline, or its middle. */
  x: number;
  y: number;
  size: uint;
  color?: uint;
  font?: Font;
  isCentered?: boolean;
}

export function write(
  movie: GameMovie,
  clip: Timeline,
  text: string,
  { x, y, size, color = inks.cream, font = movie.wide, isCentered = false }: Words,
): void {
  const words = movie.text(text, { font, size, color });
  clip.place(words, { x: isCentered ? x - words.bounds!.width / 2 : x, y: y - font.ascent * size });
}
