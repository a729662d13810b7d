/** The game's sounds: files that `npm run sounds` makes of what `render.ts` gives, and recordings beside them. */
import { sounds as rows } from '../../../src/game/symbols/contract';
import rendered from '../../built/sounds/score.md5?raw';
import type { Programs } from '../GameMovie';
import { scoreSum } from './score';

type Name = keyof typeof rows;
const files = import.meta.glob<() => Uint8Array>('../../built/sounds/*.mp3', {
  query: '?bytes',
  import: 'default',
  eager: true,
});

if (rendered !== scoreSum)
  throw new Error('art/game/sounds/score.json has changed since the sounds were rendered: run "npm run sounds".');

export const sounds = Object.fromEntries(
  (Object.keys(rows) as Name[]).map(name => [
    name,
    (movie: Parameters<Programs[Name]>[0]) => {
      const load = files[`../../built/sounds/${name}.mp3`];
      if (!load)
        throw new Error(
          `There is no art/built/sounds/${name}.mp3. Write the sound into score.json and run "npm run sounds", or put a recording there.`,
        );
      // They are most of what there is to load, and few are needed at once.
      return movie.sound(load(), { isLeftOut: true });
    },
  ]),
) as Pick<Programs, Name>;
