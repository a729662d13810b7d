/** Everybody who fights, and what they carry. */
import { units as rows } from '../../../src/game/symbols/contract';
import { box, colorOf } from '../boxes';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { builds, type UnitName } from './build';
import { joint } from './joints';
import { parts } from './looks';
import { blow, breath, poseAt } from './poses';
import { unit, type Figure } from './rig';
import { sheet, soldiers } from './soldiers';

/** A unit that nobody has drawn yet: a box that leans. */
const plain = (name: UnitName): Program =>
  unit(name, (movie): Figure<'body'> => {
    const { scale, width, height } = builds[name];
    const size = [(-width * scale) / 2, -height * scale, width * scale, height * scale] as const;
    const label = name.replace(/^(HERO\d|CREATURE|BOSS|TOWER|PORTAL)_/, '');
    const reach = scale === 1 ? 0.1 : 1;
    return {
      parts: { body: box(movie, size, colorOf(name.length), { label, size: 9 * scale }) },
      places({ state, frame, length, hit }) {
        const leaning = blow({ rest: { lean: 0 }, windup: { lean: -12 }, strike: { lean: 14 } }, hit, length);
        const lean =
          state === 'attack' ? poseAt(leaning, frame).lean : state === 'dead' ? -Math.min(88, frame * 11) : 0;
        return { body: joint(0, state === 'standby' ? 2 * breath(frame, length) : 0, lean * reach) };
      },
    };
  });

/** Above a unit's head and under its feet, in its units: the game scales the bar. */
const healthBar =
  (name: 'player_hbar_mc' | 'enemy_hbar_mc'): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(sheet.draw(movie, name));
      const bar = sheet.draw(movie, name === 'player_hbar_mc' ? 'player-bar' : 'enemy-bar');
      clip.place(
        movie.clip(inner => inner.place(bar)),
        { name: 'bar', x: -54, y: -306 },
      );
    });

const names = Object.keys(rows) as UnitName[];

export const units = {
  ...(Object.fromEntries(names.map(name => [name, plain(name)])) as Pick<Programs, UnitName>),
  ...soldiers,
  ...parts,
  zombie_HAND1_333: (movie: GameMovie) => movie.clip(clip => clip.place(sheet.draw(movie, 'zombie_HAND1_333'))),
  player_hbar_mc: healthBar('player_hbar_mc'),
  enemy_hbar_mc: healthBar('enemy_hbar_mc'),
} satisfies Partial<Programs>;
