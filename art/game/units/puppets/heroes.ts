/** The five heroes, and three actors who play them for the other side. */
import { units } from '../../../../src/game/symbols/contract';
import { Sheet } from '../../../drawing/svg';
import { hitFrameOf, type UnitName } from '../build';
import { star, swing, type Burst } from '../bursts';
import type { Key } from './acting';
import type { Puppet } from './puppet';

type Tweaks = NonNullable<Key['tweaks']>;

/** How long it takes until everybody stands as he did at first. */
export const LOOP = 60;
const wave = (frame: number): number => Math.sin((2 * Math.PI * frame) / LOOP);

/** Two breaths, while the lights swing once; and in between something that only this hero does. */
export function standby(own: readonly Key[]): Key[] {
  const first = own[0]!.at;
  const last = own[own.length - 1]!.at;
  const quiet = [0, 7, 15, 22, 30, 37, 45, 52, LOOP].filter(at => at < first || at > last);
  return [...quiet.map((at): Key => ({ at, ease: 'even' })), ...own]
    .sort((a, b) => a.at - b.at)
    .map(key => ({
      ...key,
      breath: 0.8 - 0.8 * Math.cos((4 * Math.PI * key.at) / LOOP),
      tweaks: { lantern: { turn: 4 * wave(key.at) }, head: { turn: -2 * wave(key.at + 8) }, ...key.tweaks },
    }));
}

interface Role {
  shadow: number;
  /** A small act in each loop of standing. */
  act: readonly Key[];
  /** The pose from which it goes into the wind-up. */
  ready?: string;
  held?: Tweaks;
  /** On the way back from a blow, in frames after it. */
  back?: readonly Key[];
  /** After the last breath. */
  end?: readonly Key[];
  bursts: readonly Burst[];
}

/** Small pieces fly up from a blow, and are gone before the hero stands again. */
const flying = (size: number, alpha: number): Tweaks => ({ embers: { size, alpha }, sheets: { size, alpha } });

/** Wind-up, blow and the way back. It strikes on the `hit`th of `length` frames; `held` is what happens until then. */
const attack = (hit: int, length: int, { ready = 'windup', held, back = [] }: Role): readonly Key[] => [
  { at: 0 },
  { at: Math.round(hit * 0.6) - 1, pose: ready },
  { at: Math.round(hit * 0.6), pose: 'windup' },
  { at: hit - 3, pose: 'windup', ease: 'even', tweaks: { all: { turn: -2 }, ...held } },
  { at: hit, pose: 'blow', ease: 'in', tweaks: { ...flying(0.6, 1), ...held } },
  { at: hit + 2, pose: 'blow', ease: 'out', tweaks: { all: { turn: 2 }, ...flying(1, 1), ...held } },
  { at: hit + 5, pose: 'blow', tweaks: { ...flying(1.2, 0.7), ...held } },
  ...back.map(key => ({ ...key, at: hit + key.at })),
  { at: length, tweaks: { ...flying(1.3, 0), ...held } },
];

const dead: readonly Key[] = [
  { at: 0 },
  { at: 8, pose: 'asleep', ease: 'in', isAsleep: true },
  { at: 11, pose: 'asleep', breath: 4, isAsleep: true },
  { at: 16, pose: 'asleep', isAsleep: true },
];

function hero(name: UnitName, role: Role): Puppet {
  const { attack: first, dead: last } = units[name].labels! as Record<string, int>;
  return {
    sheet: new Sheet(`art/game/units/puppets/${name.split('_')[1]!.toLowerCase()}.svg`),
    shadow: role.shadow,
    bursts: role.bursts,
    acts: {
      standby: standby(role.act),
      attack: attack(hitFrameOf(name) - first!, last! - first!, role),
      dead: [...dead, ...(role.end ?? [])],
    },
  };
}

export const blink: readonly Key[] = [{ at: 38, isAsleep: true }, { at: 41 }];

/** Flicks his hand from the cap, and back. */
const nico: Role = {
  shadow: 220,
  bursts: [{ ...swing('swoosh-wide', { x: -60, y: -10, size: 1.25 }), isBehind: true }, star(205, -115, 1.4)],
  act: [
    { at: 20 },
    { at: 24, ease: 'out', tweaks: { 'forearm.near': { joints: [0, -26] } } },
    { at: 30, tweaks: { 'forearm.near': { joints: [0, -22] } }, isAsleep: true },
    { at: 33, tweaks: { 'forearm.near': { joints: [0, -10] } } },
    { at: 37, ease: 'in' },
  ],
};

/** Nods off, and starts up. */
const hilma: Role = {
  shadow: 270,
  bursts: [star(210, -90, 1.4)],
  act: [
    { at: 16 },
    { at: 28, tweaks: { head: { turn: 5 } }, isAsleep: true },
    { at: 38, tweaks: { head: { turn: 11, y: 4 } }, isAsleep: true },
    { at: 41, ease: 'out', tweaks: { head: { turn: -4 } } },
    { at: 47 },
  ],
};

/** Writes a line. */
const amos: Role = {
  shadow: 250,
  bursts: [star(240, -46, 1.1)],
  act: [
    { at: 8 },
    ...[12, 16, 20, 24, 28, 32, 36].map((at, i): Key => {
      const side = i % 2 ? 1 : -1;
      return { at, tweaks: { 'forearm.near': { joints: [0, 3 * side] }, pencil: { x: i + 3 * side, turn: 6 * side } } };
    }),
    ...blink,
    { at: 44 },
  ],
};

const pomp: Role = {
  shadow: 220,
  bursts: [star(225, -135, 1.4)],
  act: [
    { at: 10 },
    { at: 16, tweaks: { 'upperarm.far': { joints: [-8] }, 'forearm.far': { joints: [-8, -22] } } },
    { at: 22, tweaks: { 'upperarm.far': { joints: [4] }, 'forearm.far': { joints: [4, 14] } } },
    { at: 28, tweaks: { 'upperarm.far': { joints: [-8] }, 'forearm.far': { joints: [-8, -22] } } },
    { at: 34 },
    ...blink,
  ],
  // He turns the crank; afterwards the tongs go back behind the curtain.
  held: { crank: { turn: 720 } },
  back: [{ at: 12, pose: 'windup', tweaks: { crank: { turn: 720 } } }],
};

const shiver = [20, 22, 24, 26, 28, 30, 32].map((at, i): Key => ({
  at,
  ease: 'even',
  tweaks: { head: { x: i % 2 ? 2 : -2 }, collar: { x: i % 2 ? -2 : 2 } },
}));
const sera: Role = {
  shadow: 250,
  bursts: [star(225, -125, 1.4)],
  act: [{ at: 18 }, ...shiver, { at: 34 }, ...blink],
  // The umbrella folds on its way down, and opens again.
  ready: 'closing',
  back: [{ at: 10, pose: 'opening' }],
  // She only pretends.
  end: [
    { at: 18, pose: 'asleep', isAsleep: true },
    { at: 19, pose: 'peeping', isAsleep: true },
  ],
};

export const heroes = {
  HERO1_MONKEY: hero('HERO1_MONKEY', nico),
  HERO1_MONKEY2: hero('HERO1_MONKEY2', nico),
  HERO2_SNOWBEAR: hero('HERO2_SNOWBEAR', hilma),
  HERO2_SNOWBEAR2: hero('HERO2_SNOWBEAR2', hilma),
  HERO3_TURTLE: hero('HERO3_TURTLE', amos),
  HERO3_TURTLE2: hero('HERO3_TURTLE2', amos),
  HERO4_CLOWN: hero('HERO4_CLOWN', pomp),
  HERO5_SNAKE: hero('HERO5_SNAKE', sera),
} satisfies Partial<Record<UnitName, Puppet>>;
