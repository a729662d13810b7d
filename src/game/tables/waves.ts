import type { EnemyClass, EnemyLook } from './enemies';

type Kind = readonly [className: EnemyClass, skinName: EnemyLook];

/** Who comes to the enemy's help, by the level of the wave. All units of a wave are of one kind. */
export const waves: Readonly<Record<int, readonly [Kind, Kind, Kind, Kind]>> = {
  1: [
    ['warrior', 'peasant'],
    ['archer', 'hobbit'],
    ['fighter', 'cubbyboy'],
    ['warrior', 'druid'],
  ],
  2: [
    ['warrior', 'totem'],
    ['archer', 'robin'],
    ['swordmaster', 'shinobi'],
    ['fighter', 'maid'],
  ],
  3: [
    ['thrower', 'killer'],
    ['archer', 'ninjagirl'],
    ['swordmaster', 'ninjaboy'],
    ['mage', 'phantom'],
  ],
  4: [
    ['fighter', 'mike'],
    ['warrior', 'boxer'],
    ['swordmaster', 'samurai'],
    ['cavalry', 'roman'],
  ],
  5: [
    ['fighter', 'demon'],
    ['archer', 'valkyrie'],
    ['swordmaster', 'knight'],
    ['cavalry', 'templar_ex'],
  ],
  6: [
    ['warrior', 'elephant_ex'],
    ['archer', 'angel_ex'],
    ['swordmaster', 'superhero_ex'],
    ['cavalry', 'knight_ex'],
  ],
};

/** At which part of his health the enemy hero calls for help, by how often he still will. */
export const revengeAt: Readonly<Record<int, number>> = { 3: 0.7, 2: 0.5, 1: 0.3 };
