import type { Character } from '../../../src/swf/author/Character';
import { Sheet } from '../../drawing/svg';
import type { Look } from '../screens/arrange';
import source from './results.svg?raw';

const sheet = new Sheet(source);

/** Six pictures of the end of a battle: three heroes who won, three who lost. */
export const resultPicture: Look = (movie): Character =>
  movie.clip(clip => {
    const [first, ...others] = [1, 2, 3, 4, 5, 6].map(nth => sheet.draw(movie, `result_pic.${nth}`));
    const picture = clip.place(first!);
    for (const next of others) {
      clip.frame();
      picture.replace(next);
    }
  });
