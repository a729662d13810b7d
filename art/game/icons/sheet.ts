/** Spells, boosts, levels, ranks, awards and the coin. */
import { Sheet } from '../../drawing/svg';

export const iconSheet = new Sheet('art/game/icons/icons.svg');
