/** Everybody whose clothes and weapons the player doesn't choose. */
import type { Programs } from '../../GameMovie';
import type { UnitName } from '../build';
import { bosses } from './bosses';
import { buildings } from './buildings';
import { heroes } from './heroes';
import { puppet } from './puppet';
import { undead } from './undead';

const all = { ...heroes, ...bosses, ...undead, ...buildings };

export const puppets = Object.fromEntries(
  Object.entries(all).map(([name, made]) => [name, puppet(name as UnitName, made)]),
) as Pick<Programs, keyof typeof all>;
