/** The five heroes, and three actors who play them for the other side. */
import { units } from '../../../../src/game/symbols/contract';
import { Sheet } from '../../../drawing/svg';
import { hitFrameOf, type UnitName } from '../build';
import type { Key } from './acting';
import clown from './clown.svg?raw';
import monkey from './monkey.svg?raw';
import monkey2 from './monkey2.svg?raw';
import type { Puppet } from './puppet';
import snake from './snake.svg?raw';
import snowbear from './snowbear.svg?raw';
import snowbear2 from './snowbear2.svg?raw';
import turtle from './turtle.svg?raw';
import turtle2 from './turtle2.svg?raw';

/** Two breaths, with the eyes closed for a moment; lights swing. */
const standby: readonly Key[] = [
  { at: 0, tweaks: { lantern: { turn: [-3] } } },
  { at: 15, breath: 1.5, tweaks: { lantern: { turn: [0] }, head: { turn: [-2] } } },
  { at: 30, tweaks: { lantern: { turn: [3] } } },
  { at: 38, breath: 1, tweaks: { lantern: { turn: [1.5] }, head: { turn: [-1] } }, isAsleep: true },
  { at: 41, breath: 1.3, tweaks: { lantern: { turn: [1] }, head: { turn: [-2] } } },
  { at: 45, breath: 1.5, tweaks: { lantern: { turn: [0] }, head: { turn: [-2] } } },
  { at: 60, tweaks: { lantern: { turn: [-3] } } },
];

/** Wind-up, blow and the way back of a hero, who strikes on the `hit`th of `length` frames. */
const attack = (hit: int, length: int): readonly Key[] => [
  { at: 0 },
  { at: Math.round(hit * 0.6), pose: 'windup' },
  { at: hit - 3, pose: 'windup', tweaks: { all: { turn: [-2] } } },
  { at: hit, pose: 'blow', ease: 'in' },
  { at: hit + 2, pose: 'blow', ease: 'out', tweaks: { all: { turn: [2] } } },
  { at: hit + 5, pose: 'blow' },
  { at: length },
];

const dead: readonly Key[] = [
  { at: 0 },
  { at: 8, pose: 'asleep', ease: 'in', isAsleep: true },
  { at: 11, pose: 'asleep', breath: 4, isAsleep: true },
  { at: 16, pose: 'asleep', isAsleep: true },
];

function hero(name: UnitName, source: string, shadow: number): Puppet {
  const { attack: first, dead: end } = units[name].labels! as Record<string, int>;
  const hit = hitFrameOf(name) - first!;
  return { sheet: new Sheet(source), shadow, acts: { standby, attack: attack(hit, end! - first!), dead } };
}

export const heroes = {
  HERO1_MONKEY: hero('HERO1_MONKEY', monkey, 100),
  HERO1_MONKEY2: hero('HERO1_MONKEY2', monkey2, 100),
  HERO2_SNOWBEAR: hero('HERO2_SNOWBEAR', snowbear, 120),
  HERO2_SNOWBEAR2: hero('HERO2_SNOWBEAR2', snowbear2, 120),
  HERO3_TURTLE: hero('HERO3_TURTLE', turtle, 110),
  HERO3_TURTLE2: hero('HERO3_TURTLE2', turtle2, 110),
  HERO4_CLOWN: hero('HERO4_CLOWN', clown, 100),
  HERO5_SNAKE: hero('HERO5_SNAKE', snake, 110),
} satisfies Partial<Record<UnitName, Puppet>>;
