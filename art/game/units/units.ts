/** Everybody who fights, and what they carry. */
import type { GameMovie, Program, Programs } from '../GameMovie';
import { parts } from './looks';
import { puppets } from './puppets/puppets';
import { sheet, soldiers } from './soldiers';

/**
 * The mark of a side under the feet, and above it the bar over the head, in the unit's own units. The game scales what fills the bar, and
 * lifts all but the mark for those who are taller than a soldier.
 */
const healthBar =
  (name: 'player_hbar_mc' | 'enemy_hbar_mc', tube: string, filling: string): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(sheet.draw(movie, name));
      clip.place(sheet.draw(movie, tube), { y: -306 });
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
  player_hbar_mc: healthBar('player_hbar_mc', 'player-tube', 'player-bar'),
  enemy_hbar_mc: healthBar('enemy_hbar_mc', 'enemy-tube', 'enemy-bar'),
} satisfies Partial<Programs>;
