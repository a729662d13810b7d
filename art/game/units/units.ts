/** Everybody who fights, and what they carry. */
import type { Character } from '../../../src/swf/author/Character';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { parts } from './looks';
import { puppets } from './puppets/puppets';
import { sheet, soldiers } from './soldiers';

/**
 * What hangs above a head: the bar, and on top the arrow of a target. The game scales what fills the bar, and lays the mark of the side,
 * which is drawn first, under the feet.
 */
const healthBar =
  (name: 'player_hbar_mc' | 'enemy_hbar_mc', tube: string, filling: string): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(sheet.draw(movie, name));
      clip.place(sheet.draw(movie, tube));
      clip.place(
        movie.clip(bar => bar.place(sheet.draw(movie, filling))),
        { name: 'bar', x: -54 },
      );
      return frame => {
        if (frame === 2) clip.place(movie.share(target), { y: -30 });
      };
    });

/** A lit arrow above the one whom the player must beat. */
const target = (movie: GameMovie): Character =>
  movie.shape(pen => {
    pen.fill([0xffc45a, 0.35]).circle(0, -42, 74);
    for (const [color, edge] of [
      [0x1b2045, 12],
      [0xffc45a, 0],
    ] as const)
      pen
        .fill(color)
        .moveTo(-20 - edge, -92 - edge)
        .lineTo(20 + edge, -92 - edge)
        .lineTo(20 + edge, -48 - edge)
        .lineTo(52 + 2 * edge, -48 - edge)
        .lineTo(0, 8 + 1.6 * edge)
        .lineTo(-52 - 2 * edge, -48 - edge)
        .lineTo(-20 - edge, -48 - edge);
  });

export const units = {
  ...soldiers,
  ...puppets,
  ...parts,
  zombie_HAND1_333: (movie: GameMovie) => movie.clip(clip => clip.place(sheet.draw(movie, 'zombie_HAND1_333'))),
  player_hbar_mc: healthBar('player_hbar_mc', 'player-tube', 'player-bar'),
  enemy_hbar_mc: healthBar('enemy_hbar_mc', 'enemy-tube', 'enemy-bar'),
} satisfies Partial<Programs>;
