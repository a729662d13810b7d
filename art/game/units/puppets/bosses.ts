/** The two who are as high as the screen allows. */
import { Sheet } from '../../../drawing/svg';
import { quake } from '../bursts';
import type { Key } from './acting';
import type { Puppet } from './puppet';

/** It looks at its night-light, and the dead lamps in its horns swing. */
const demonStands: readonly Key[] = [
  { at: 0, tweaks: { 'head.lamp': { turn: -4 } } },
  { at: 20, breath: 1.5, tweaks: { head: { joints: [2] }, 'head.lamp': { turn: 0 } } },
  { at: 30, tweaks: { head: { joints: [3] }, 'head.lamp': { turn: 4 } }, isAsleep: true },
  { at: 33, tweaks: { head: { joints: [3] }, 'head.lamp': { turn: 4 } } },
  { at: 46, breath: 1.5, tweaks: { head: { joints: [1] }, 'head.lamp': { turn: 0 } } },
  { at: 60, tweaks: { 'head.lamp': { turn: -4 } } },
];

const demonWalks: readonly Key[] = [
  { at: 0, tweaks: { all: { turn: -3 }, 'head.lamp': { turn: 6 } } },
  { at: 6, breath: 2, tweaks: { all: { y: -8 }, foot: { y: -8 } } },
  { at: 12, tweaks: { all: { turn: 3 }, 'head.lamp': { turn: -6 } } },
  { at: 18, breath: 2, tweaks: { all: { y: -8 }, foot: { y: -8 } } },
  { at: 25, tweaks: { all: { turn: -3 }, 'head.lamp': { turn: 6 } } },
];

const demonStrikes: readonly Key[] = [
  { at: 0 },
  { at: 19, pose: 'windup', breath: 2 },
  { at: 29, pose: 'windup', breath: 3, tweaks: { 'head.lamp': { turn: 5 } } },
  { at: 32, pose: 'blow', ease: 'in', tweaks: { all: { turn: 5, x: 50 }, 'head.lamp': { turn: -10 } } },
  {
    at: 34,
    pose: 'blow',
    breath: -3,
    ease: 'out',
    tweaks: { all: { turn: 6, x: 52 }, 'head.lamp': { turn: 14 } },
  },
  { at: 40, pose: 'blow', tweaks: { all: { turn: 5, x: 50 }, 'head.lamp': { turn: -8 } } },
  { at: 48, pose: 'blow', tweaks: { all: { turn: 4, x: 46 } } },
  { at: 75 },
];

const demonSleeps: readonly Key[] = [
  { at: 0 },
  { at: 12, pose: 'asleep', isAsleep: true, ease: 'in' },
  { at: 20, pose: 'asleep', isAsleep: true, breath: 4 },
  { at: 32, pose: 'asleep', isAsleep: true },
];

/** The whole house tips; the hut on top follows late. */
const tipped = (angle: number, hut = 0, lunge = 0): Key['tweaks'] => ({
  // It rolls on its belly, and doesn't sink in.
  all: { turn: angle, x: lunge, y: -190 * (1 - Math.cos((angle * Math.PI) / 180)) },
  hut: { turn: hut },
  halo: { x: hut * 7 },
  smoke: { turn: -angle, x: hut * 8 },
});

const snowStands: readonly Key[] = [
  { at: 0, tweaks: tipped(-1.5, 1) },
  { at: 30, tweaks: tipped(1.5, -1) },
  { at: 60, tweaks: tipped(-1.5, 1) },
];

const snowWalks: readonly Key[] = [
  { at: 0, tweaks: tipped(-9, 3) },
  { at: 12, tweaks: tipped(9, -3) },
  { at: 25, tweaks: tipped(-9, 3) },
];

const snowBites: readonly Key[] = [
  { at: 0 },
  { at: 19, tweaks: tipped(-16, 3) },
  { at: 29, tweaks: tipped(-17) },
  { at: 32, ease: 'in', tweaks: tipped(28, -9, 50) },
  { at: 36, ease: 'in', tweaks: tipped(25, 1, 50) },
  { at: 41, tweaks: tipped(26, 0, 50) },
  { at: 62, tweaks: tipped(-5, 2) },
  { at: 75 },
];

const snowMelts: readonly Key[] = [
  { at: 0 },
  { at: 6, tweaks: tipped(-6, 2) },
  { at: 20, pose: 'asleep', ease: 'in' },
  { at: 24, pose: 'asleep', tweaks: { hut: { y: 5 } } },
  { at: 28, pose: 'asleep' },
];

export const bosses = {
  BOSS_DEMON: {
    sheet: new Sheet('art/game/units/puppets/demon.svg'),
    scale: 2.5,
    shadow: 500,
    bursts: quake(650),
    acts: { standby: demonStands, move: demonWalks, attack: demonStrikes, dead: demonSleeps },
  },
  BOSS_SNOW: {
    sheet: new Sheet('art/game/units/puppets/snowball.svg'),
    scale: 2.5,
    shadow: 420,
    bursts: quake(560),
    acts: { standby: snowStands, move: snowWalks, attack: snowBites, dead: snowMelts },
  },
} satisfies Record<string, Puppet>;
