/** Spells, boosts, levels, ranks, awards and the coin. */
import { Sheet } from '../../drawing/svg';
import source from './icons.svg?raw';

export const iconSheet = new Sheet(source);
