/** The heroes as they stand about on screens; their feet are at (0, 0). */
import type { HeroId } from '../../../src/game/tables/heroes';
import type { Character } from '../../../src/swf/author/Character';
import { Sheet } from '../../drawing/svg';
import type { GameMovie } from '../GameMovie';
import { heroes } from '../units/puppets/heroes';

/** In battle his tail has joints, which would show on something that large. */
export const nico = new Sheet('art/game/screens/nico.svg');

export const figures = (movie: GameMovie): Readonly<Record<HeroId, Character>> => ({
  1: nico.draw(movie, 'nico'),
  2: heroes.HERO2_SNOWBEAR.sheet.draw(movie, 'HERO2_SNOWBEAR'),
  3: heroes.HERO3_TURTLE.sheet.draw(movie, 'HERO3_TURTLE'),
});
