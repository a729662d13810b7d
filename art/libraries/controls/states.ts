import type { Character } from '../../../src/swf/author/Character';
import type { Movie } from '../../../src/swf/author/Movie';
import type { Outline } from '../../../src/swf/author/Outline';
import type { Placed, Timeline } from '../../../src/swf/author/Timeline';
import type { Coat } from '../forms';
import { states, type Look } from '../looks';

type State = (typeof states)[number];

/** A clip with one frame for each state: a picture in its colours, and whatever `add` changes about the frame. */
export function stateful(
  movie: Movie,
  look: Look,
  draw: (pen: Outline, coat: Coat) => unknown,
  add?: (clip: Timeline, state: State, picture: Placed) => void,
): Character {
  const pictures = states.map(state => movie.shape(pen => draw(pen, look[state])));
  return movie.clip(clip => {
    let shown: Placed | undefined;
    states.forEach((state, i) => {
      shown?.remove();
      shown = clip.place(pictures[i]!, { depth: 1 });
      add?.(clip, state, shown);
      clip.frame();
    });
  });
}
