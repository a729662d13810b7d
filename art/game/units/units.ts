/** Everybody who fights, and what they carry. */
import type { GameMovie, Program, Programs } from '../GameMovie';
import { parts } from './looks';
import { puppets } from './puppets/puppets';
import { sheet, soldiers } from './soldiers';

/** The mark of a side under the feet, and the bar above the head, in the unit's own units: the game scales the bar. */
const healthBar =
  (name: 'player_hbar_mc' | 'enemy_hbar_mc', filling: string): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(sheet.draw(movie, name));
      clip.place(
        movie.clip(bar => bar.place(sheet.draw(movie, filling))),
        { name: 'bar', x: -54, y: -306 },
      );
    });

export const units = {
  ...soldiers,
  ...puppets,
  ...parts,
  zombie_HAND1_333: (movie: GameMovie) => movie.clip(clip => clip.place(sheet.draw(movie, 'zombie_HAND1_333'))),
  player_hbar_mc: healthBar('player_hbar_mc', 'player-bar'),
  enemy_hbar_mc: healthBar('enemy_hbar_mc', 'enemy-bar'),
} satisfies Partial<Programs>;
