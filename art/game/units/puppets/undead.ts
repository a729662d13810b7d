/** Sleepwalkers, who swing what they took to bed. */
import { Sheet } from '../../../drawing/svg';
import { star } from '../bursts';
import type { Key } from './acting';
import type { Puppet } from './puppet';

type Tweaks = NonNullable<Key['tweaks']>;

const standby: readonly Key[] = [
  { at: 0, tweaks: { head: { turn: 3 } } },
  { at: 20, breath: 2, tweaks: { head: { turn: -4 }, arm: { joints: [3] } } },
  { at: 40, tweaks: { head: { turn: 3 } } },
];

/** One leg ahead, the other one passing it; then the same with the other one. `reach` is how far ahead. */
const steps = (reach: number): readonly Tweaks[] => [
  { 'leg.near': { x: reach }, 'leg.far': { x: -reach }, all: { turn: 3 }, head: { turn: 5 }, arm: { joints: [5] } },
  { 'leg.near': { x: 2 }, 'leg.far': { x: 2, y: -12 }, all: { y: -4 }, lamp: { turn: 8 } },
  { 'leg.near': { x: -reach }, 'leg.far': { x: reach }, all: { turn: -2 }, head: { turn: -5 }, arm: { joints: [-5] } },
  { 'leg.near': { x: 2, y: -12 }, 'leg.far': { x: 2 }, all: { y: -4 }, lamp: { turn: -8 } },
];
const move = (reach: number): readonly Key[] =>
  Array.from({ length: 13 }, (_, i) => ({ at: Math.round(i * 7.5), tweaks: steps(reach)[i % 4]! }));

const lying = { turn: -84, x: 100, y: -40 } as const;
const asleep: Tweaks = { all: lying, 'arm.near': { joints: [-40] }, ground: { size: 0.1, alpha: 0 } };
const hands: Tweaks = { arm: { joints: [-60] } };

/** What all of them do. They fly and freeze for as long as it takes. */
const common: Puppet['acts'] = {
  standby,
  hit: [
    { at: 0 },
    { at: 3, ease: 'out', tweaks: { all: { turn: -18, x: -8 }, head: { turn: -12 }, arm: { joints: [-25] } } },
    { at: 14 },
  ],
  fly: [
    { at: 0, tweaks: { all: { turn: -24, y: -10 }, ...hands } },
    { at: 8, tweaks: { all: { turn: -36, y: -10 }, arm: { joints: [-90] } } },
    { at: 17, tweaks: { all: { turn: -24, y: -10 }, ...hands } },
  ],
  freeze: [0, 2, 4, 6, 9].map((at, i) => ({ at, ease: 'even', tweaks: { all: { x: i % 2 ? 2 : -2 }, ...hands } })),
  fall: [
    { at: 0, tweaks: { all: { turn: -60, x: 60, y: -24 }, ...hands } },
    { at: 4, ease: 'in', tweaks: { ...asleep, ...hands } },
    { at: 7, ease: 'out', tweaks: { ...asleep, all: { ...lying, y: -54 } } },
    { at: 10, ease: 'in', tweaks: asleep },
    { at: 18, tweaks: asleep },
    { at: 30 },
  ],
  win: [
    { at: 0 },
    { at: 6, ease: 'out', tweaks: { all: { y: -26 }, arm: { joints: [-80] }, head: { turn: -8 } } },
    { at: 12, ease: 'in' },
    { at: 18, ease: 'out', tweaks: { all: { y: -26 }, arm: { joints: [-80] }, head: { turn: 8 } } },
    { at: 25, ease: 'in' },
  ],
  // The earth closes over them.
  dead: [
    { at: 0 },
    { at: 9, pose: 'asleep', ease: 'in', tweaks: asleep, isAsleep: true },
    { at: 14, pose: 'asleep', breath: 4, tweaks: asleep, isAsleep: true },
    { at: 20, pose: 'asleep', tweaks: asleep, isAsleep: true },
    { at: 21, pose: 'asleep', tweaks: { ...asleep, ground: { size: 0.2 } }, isAsleep: true },
    { at: 27, pose: 'asleep', tweaks: { ...asleep, ground: { size: 1 } }, isAsleep: true },
    { at: 32, pose: 'asleep', tweaks: { ...asleep, all: { ...lying, alpha: 0 }, ground: { size: 1.2 } } },
  ],
};

/** Strikes on the 27th of 35 frames. */
const attack = (windup: Tweaks, blow: Tweaks, home: Tweaks = {}): readonly Key[] => [
  { at: 0 },
  { at: 15, tweaks: windup },
  { at: 24, tweaks: windup },
  { at: 27, ease: 'in', tweaks: blow },
  { at: 30, tweaks: blow },
  { at: 35, tweaks: home },
];

const sheet = new Sheet('art/game/units/puppets/undead.svg');
const creature = (reach: number, strikes: readonly Key[]): Puppet => ({
  sheet,
  shadow: 130,
  bursts: [star(126, -82, 0.85)],
  acts: { ...common, move: move(reach), attack: strikes },
});

export const undead = {
  // The pillow comes over his head, and comes home all the way round.
  CREATURE_ZOMBIE: creature(
    18,
    attack(
      { all: { turn: -8 }, 'arm.near': { joints: [112, 10] }, head: { turn: -6 } },
      { all: { turn: 14, x: 10 }, 'arm.near': { joints: [256, -10] }, head: { turn: 6 } },
      { 'arm.near': { joints: [360] } },
    ),
  ),
  CREATURE_SKELETON: creature(
    29,
    attack(
      { all: { turn: -10 }, 'arm.far': { joints: [-52, 36] }, 'arm.near': { joints: [24] }, head: { turn: -6 } },
      { all: { turn: 14, x: 12 }, 'arm.far': { joints: [34, -16] }, 'arm.near': { joints: [60] }, head: { turn: 8 } },
    ),
  ),
  CREATURE_GHOST: creature(
    14,
    attack(
      { all: { turn: -16, x: -14 }, lamp: { x: -30, turn: 30 }, arm: { joints: [-40] } },
      { all: { turn: 16, x: 24 }, lamp: { x: 84, y: -30, turn: -74 }, arm: { joints: [20] } },
    ),
  ),
} satisfies Record<string, Puppet>;
