/** The three heroes as they stand about on screens; their feet are at (0, 0). */
import type { Character } from '../../../src/swf/author/Character';
import type { GameMovie } from '../GameMovie';
import { heroes } from '../units/puppets/heroes';

const names = ['HERO1_MONKEY', 'HERO2_SNOWBEAR', 'HERO3_TURTLE'] as const;

export const figures = (movie: GameMovie): readonly Character[] =>
  names.map(name => heroes[name].sheet.draw(movie, name));
