import { linear } from '../../../src/swf/author/styles';
import type { Character } from '../../../src/swf/author/Character';
import type { GameMovie } from '../GameMovie';

/** Wide phones show 158 px more on both sides: there a picture ends in the dark. */
export const edges = (movie: GameMovie): Character =>
  movie.shape(pen => {
    const [night, none] = [0x0e0c22, [0x0e0c22, 0] as const];
    pen.fill(night).rect(-162, 0, 162, 470).rect(700, 0, 162, 470);
    pen.fill(linear([night, none], [-1, 0], [36, 0])).rect(-1, 0, 37, 470);
    pen.fill(linear([none, night], [664, 0], [701, 0])).rect(664, 0, 37, 470);
  });
