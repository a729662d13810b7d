import type { Character } from '../../../src/swf/author/Character';
import { linear } from '../../../src/swf/author/styles';
import type { GameMovie } from '../GameMovie';

/** On both sides a picture ends in the dark. */
export const edges = (movie: GameMovie): Character => {
  const edge = movie.shape(pen => pen.fill(linear([0x0e0c22, [0x0e0c22, 0]], [-1, 0], [36, 0])).rect(-1, 0, 37, 470));
  return movie.clip(clip => {
    clip.place(edge);
    clip.place(edge, { x: 700, scaleX: -1 });
  });
};
