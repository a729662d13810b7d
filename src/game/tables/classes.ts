import type { CHRClassStat } from './CHRClassStat';
import { table } from './table';

const rows = table<CHRClassStat>();

/** What the units of each class are and do. What a row leaves out is 0, false or empty. */
export const classes = {
  // prettier-ignore
  ...rows(
    ['id', 'name', 'isSoldier', 'health', 'power', 'melee', 'slash', 'pierce', 'fire', 'ice', 'thunder', 'speed', 'hitFrame', 'hitActionDelay', 'hitCustom', 'costMana'],
    [1, 'Warrior',     true, 400, 50,  0,    0.2,  0.3,  0.3, -0.3, -0.2, 1.5, 112, 1.2, '',      20],
    [2, 'Archer',      true, 200, 20,  0,    0,    0,    0.2,  0.3,  0.2, 2,    87, 2,   'arrow', 20],
    [3, 'Mage',        true, 100, 30, -0.3, -0.3, -0.3,  0.3,  0.3,  0.3, 1,   139, 3,   'magic', 25],
    [4, 'Fighter',     true, 500, 60,  0.3,  0,    0,    0,   -0.2,  0.3, 1.5, 104, 1,   '',      20],
    [5, 'Cavalry',     true, 600, 40,  0,    0.3,  0.2, -0.3,  0.2,  0,   2.2,  82, 1.5, '',      30],
    [6, 'Swordmaster', true, 300, 70,  0,    0,    0,   -0.2, -0.2,  0.2, 1.8,  76, 1.5, '',      25],
    [7, 'Thrower',     true, 150, 30, -0.2, -0.2, -0.2,  0.3,  0,    0,   1.2,  75, 2.5, 'throw', 25],
    [8, 'Tanker',      true, 700, 20,  0.3,  0.3,  0.3, -0.3, -0.3, -0.3, 0.8, 106, 2,   '',      30],
  ),
  ...rows(
    ['id', 'name', 'isUndead', 'health', 'power', 'speed', 'hitFrame', 'hitActionDelay'],
    [101, 'Zombie', true, 400, 30, 0.5, 158, 3],
    [102, 'Skeleton', true, 550, 30, 1, 158, 2.5],
    [103, 'Ghost', true, 700, 30, 1.5, 158, 2],
  ),
  ...rows(
    ['id', 'name', 'isTower', 'isIgnorehit', 'health', 'power', 'hitFrame', 'hitActionDelay', 'hitCustom'],
    [201, 'Tower Bird', true, true, 2000, 30, 20, 3, 'tower_arrow'],
    [202, 'Tower Snake', true, true, 3000, 30, 20, 3, 'tower_magic'],
    [203, 'Tower Monkey', true, true, 4000, 30, 20, 3, 'tower_magic'],
  ),
  // The demon of the last mission (666) and the snow giant (667). What their battles say in `battles.ts` is added to this.
  ...rows(
    ['id', 'name', 'isBoss', 'isIgnorehit', 'health', 'power', 'speed', 'hitFrame', 'hitActionDelay'],
    [666, 'Super Snakeball', true, true, 100000, 350, 0.5, 118, 4],
    [667, 'Super Snowball', true, true, 200000, 700, 0.5, 118, 4],
  ),
  ...rows(
    ['id', 'name', 'isHero', 'isIgnorehit', 'health', 'power', 'hitFrame', 'hitActionDelay'],
    [1001, 'HeroMonkey', true, true, 2000, 50, 93, 3],
    [1002, 'HeroSnowBear', true, true, 2000, 50, 101, 3],
    [1003, 'HeroTurtle', true, true, 2000, 50, 100, 3],
    [1004, 'HeroClown', true, true, 2000, 50, 114, 3],
    [1005, 'HeroSnake', true, true, 2000, 50, 103, 3],
  ),
  ...rows(
    ['id', 'name', 'isPortal', 'isIgnorehit', 'health', 'hitFrame', 'hitActionDelay', 'hitCustom'],
    [2001, 'Portal Zombie', true, true, 4000, 20, 2, 'summon_zombie'],
    [2002, 'Portal Skeleton', true, true, 6000, 20, 2, 'summon_skeleton'],
    [2003, 'Portal Ghost', true, true, 9000, 20, 2, 'summon_ghost'],
  ),
};
