/** Everybody whose clothes and weapons the player doesn't choose. */
import type { Character } from '../../../../src/swf/author/Character';
import type { GameMovie, Programs } from '../../GameMovie';
import type { UnitName } from '../build';
import { bosses } from './bosses';
import { buildings } from './buildings';
import { heroes } from './heroes';
import { puppet } from './puppet';
import { undead } from './undead';

const all = { ...heroes, ...bosses, ...undead, ...buildings };

/** Somebody in a pose of his sheet (`windup`, `asleep`; standing without one), who stays still: for scenes and pictures. */
export const portrait = (movie: GameMovie, name: keyof typeof all, pose?: string): Character =>
  all[name].sheet.draw(movie, pose ? `${name}.${pose}` : name);

export const puppets = Object.fromEntries(
  Object.entries(all).map(([name, made]) => [name, puppet(name as UnitName, made)]),
) as Pick<Programs, keyof typeof all>;
