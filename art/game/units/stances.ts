/**
 * How soldiers stand, walk, strike and fall. y goes down, forwards is to the right, and (0, 0) is on the ground between the feet of a
 * body at rest; hands count from the hips and turn with them.
 */
import { blow, breath, BREATH, poseAt, settle, swingHome, type Key } from './motion';
import type { Moment } from './rig';

type Pair = readonly [number, number];
/** Where something is, and how it is turned. */
type Turned = readonly [x: number, y: number, turn: number];

/** Everything that a soldier can move. */
export type Stance = {
  hip: Pair;
  /** Forwards is positive. */
  lean: number;
  /** Width and height: the body squashes and stretches. */
  size: Pair;
  hand: Pair;
  farHand: Pair;
  /** The angle of what the hand holds, and of what the far hand holds. */
  weapon: number;
  weapon2: number;
  foot: Turned;
  farFoot: Turned;
  /** The whole figure around its feet. */
  turn: number;
  /** Of a robe or a sash, against the body. */
  cloth: number;
  /** The ram or the tub that carries the soldier. */
  mount: Turned;
  /** Of hooves, far hind, far fore, hind and fore, or of wheels. */
  gait: readonly [number, number, number, number];
  /** Width and height of a bow. */
  bow: Pair;
  /** How far the string is drawn, up to 1. */
  pull: number;
};

const upright: Stance = {
  hip: [0, -52],
  lean: 0,
  size: [1, 1],
  hand: [-58, -34],
  farHand: [50, -38],
  weapon: 0,
  weapon2: 0,
  foot: [-24, 0, 0],
  farFoot: [26, -2, 0],
  turn: 0,
  cloth: 0,
  mount: [0, 0, 0],
  gait: [0, 0, 0, 0],
  bow: [1, 1],
  pull: 0,
};

type Change = Partial<Stance>;
type Reaction = 'hit' | 'fly' | 'freeze' | 'fall' | 'win' | 'dead';

/** What happens to anybody who stands on his feet. */
const reactions: Readonly<Record<Reaction, Change>> = {
  hit: {
    hand: [-70, -52],
    farHand: [24, -84],
    lean: -20,
    hip: [-16, -50],
    size: [0.95, 1.04],
    foot: [-36, 0, 0],
    farFoot: [14, -8, -26],
  },
  fly: {
    hand: [-70, -84],
    farHand: [66, -84],
    lean: -6,
    hip: [0, -70],
    size: [0.94, 1.06],
    foot: [-50, -54, 50],
    farFoot: [46, -60, -50],
  },
  freeze: {
    hand: [-40, -88],
    farHand: [40, -84],
    lean: -6,
    hip: [0, -50],
    size: [0.93, 1.05],
    foot: [-10, 0, 0],
    farFoot: [12, 0, 0],
  },
  fall: {
    hand: [-74, -44],
    farHand: [70, -44],
    hip: [6, -26],
    lean: 0,
    size: [1.16, 0.8],
    foot: [-46, 0, -14],
    farFoot: [54, 0, -34],
  },
  win: {
    hand: [-30, -128],
    farHand: [62, -84],
    lean: -5,
    hip: [0, -74],
    size: [0.96, 1.05],
    foot: [-24, -20, 24],
    farFoot: [26, -26, -10],
  },
  dead: {
    hand: [-26, -118],
    farHand: [38, -44],
    lean: 0,
    hip: [46, -36],
    foot: [18, 10, 0],
    farFoot: [52, -8, 0],
    turn: -88,
  },
};

/** What is a class's own. Whatever a pose leaves out is as in `rest`. */
interface Manner {
  rest: Change;
  /** On the way to the wind-up. */
  before?: readonly Change[];
  windup: Change;
  strike: Change;
  /** Where the force carries the body; without it the strike is held. */
  follow?: Change;
  /** On the way back to rest. */
  after?: Change;
  /** How many frames the blow takes; what is let go goes in one. */
  swift?: int;
  /** How long the steps are: so that feet on the ground stay where they are, while the body goes on. */
  stride?: number;
  reactions?: Partial<Record<Reaction, Change>>;
}

const manners = {
  WARRIOR: {
    stride: 1.2,
    rest: { weapon: -24, weapon2: 6, lean: -2 },
    windup: {
      hand: [-62, -92],
      weapon: -74,
      farHand: [56, -48],
      weapon2: -8,
      lean: -15,
      hip: [-10, -46],
      size: [1.04, 0.95],
      foot: [-32, 0, 0],
      farFoot: [28, -4, -14],
    },
    strike: {
      hand: [62, -56],
      weapon: 86,
      farHand: [-2, -40],
      weapon2: 0,
      lean: 17,
      hip: [22, -46],
      size: [1.05, 0.96],
      foot: [-30, -4, 22],
      farFoot: [56, 0, 0],
    },
    follow: {
      hand: [46, -18],
      weapon: 82,
      farHand: [-8, -34],
      weapon2: 0,
      lean: 24,
      hip: [20, -42],
      size: [1.06, 0.93],
      foot: [-34, -4, 24],
      farFoot: [54, 0, 0],
    },
    reactions: {
      hit: { weapon: -58, weapon2: -30 },
      fly: { weapon: -96, weapon2: 40 },
      freeze: { weapon: -10, weapon2: 0 },
      fall: { weapon: -100, weapon2: 60 },
      win: { weapon: 8, weapon2: -16 },
      dead: { weapon: -2, weapon2: 84 },
    },
  },
  ARCHER: {
    stride: 1.4,
    rest: { farHand: [72, -38], hand: [18, -34], weapon: 8, lean: 2, foot: [-22, 0, 0], farFoot: [22, -2, 0] },
    // Takes an arrow out of the quiver and lays it on the string.
    before: [
      { hand: [-50, -100], weapon2: 100, lean: -4, foot: [-28, 0, 0], farFoot: [26, -2, 0] },
      { farHand: [82, -76], hand: [30, -74], weapon: 2, weapon2: 0, foot: [-34, 0, 0], farFoot: [30, -2, 0] },
    ],
    // Looks along the arrow: the game lets it fly from the middle between the feet and the health bar.
    windup: {
      farHand: [88, -116],
      hand: [-44, -128],
      weapon: 5,
      weapon2: 5,
      bow: [1.25, 0.9],
      pull: 1,
      lean: -10,
      hip: [-4, -48],
      foot: [-34, 0, 0],
      farFoot: [30, -2, 0],
    },
    strike: {
      farHand: [90, -116],
      hand: [-58, -124],
      weapon: -4,
      bow: [0.85, 1.05],
      lean: 0,
      hip: [2, -50],
      foot: [-34, 0, 0],
      farFoot: [32, -2, 0],
    },
    swift: 1,
    reactions: {
      hit: { farHand: [60, -70], weapon: -20 },
      win: { farHand: [54, -118], hand: [-50, -100], weapon: -10 },
    },
  },
  MAGE: {
    rest: { hip: [0, -70], hand: [-48, -30], weapon: -6, farHand: [54, -36], weapon2: -8, lean: 3 },
    windup: {
      hip: [-8, -84],
      hand: [-44, -92],
      weapon: -26,
      farHand: [58, -66],
      weapon2: -20,
      lean: -12,
      cloth: 14,
      size: [0.96, 1.05],
    },
    strike: {
      hip: [12, -58],
      hand: [54, -62],
      weapon: 44,
      farHand: [-4, -30],
      weapon2: 20,
      lean: 15,
      cloth: -16,
      size: [1.05, 0.95],
    },
    reactions: {
      hit: { hip: [-16, -66], cloth: 16, weapon: -30 },
      fly: { cloth: 20, weapon: -50 },
      freeze: { hip: [0, -68] },
      fall: { hip: [6, -44], weapon: -60 },
      win: { hip: [0, -92], cloth: 10 },
      dead: { hip: [44, -36], weapon: -6 },
    },
  },
  FIGHTER: {
    stride: 1.45,
    rest: {
      hip: [0, -44],
      hand: [34, -36],
      weapon: -26,
      farHand: [80, -66],
      weapon2: -38,
      lean: 9,
      size: [1.04, 0.96],
      foot: [-38, 0, 0],
      farFoot: [38, -2, 0],
    },
    windup: {
      hip: [-12, -42],
      hand: [-66, -50],
      weapon: -8,
      farHand: [64, -78],
      weapon2: -30,
      lean: -14,
      size: [1.06, 0.93],
      foot: [-42, 0, 0],
      farFoot: [34, -2, 0],
    },
    strike: {
      hip: [26, -46],
      hand: [92, -74],
      weapon: 4,
      farHand: [10, -54],
      weapon2: -40,
      lean: 22,
      size: [0.96, 1.02],
      foot: [-40, -6, 30],
      farFoot: [58, 0, 0],
    },
    reactions: {
      hit: { weapon: -150, weapon2: -60 },
      fly: { weapon: -160, weapon2: -20 },
      freeze: { weapon: -100, weapon2: -80 },
      fall: { weapon: -190, weapon2: 10 },
      win: { weapon: -90, weapon2: -60 },
      dead: { weapon: -90, weapon2: 40 },
    },
  },
  CAVALRY: {
    rest: {
      hip: [-12, -98],
      size: [0.84, 0.84],
      hand: [40, -22],
      weapon: 28,
      farHand: [52, -46],
      weapon2: 4,
      lean: 2,
      gait: [-7, 5, 6, -6],
    },
    windup: {
      hand: [-46, -40],
      weapon: 70,
      farHand: [44, -44],
      weapon2: 0,
      lean: -10,
      mount: [-10, 0, -8],
      gait: [20, -30, 14, -40],
    },
    strike: {
      hand: [26, -36],
      weapon: 92,
      farHand: [40, -40],
      weapon2: 10,
      lean: 15,
      hip: [0, -100],
      mount: [14, -6, 5],
      gait: [40, -50, 32, -40],
    },
    reactions: {
      hit: {
        hip: [-24, -98],
        size: [0.8, 0.87],
        hand: [-30, -50],
        weapon: -10,
        mount: [-10, 0, -8],
        gait: [16, -24, 12, -30],
      },
      fly: { hip: [-16, -124], size: [0.8, 0.88], hand: [-40, -90], mount: [0, -24, -8], gait: [50, -50, 40, -60] },
      freeze: { hip: [-12, -98], size: [0.79, 0.88], weapon: 0, gait: [12, -12, 10, -14] },
      fall: {
        hip: [-12, -76],
        size: [0.96, 0.68],
        hand: [-50, -50],
        weapon: -40,
        mount: [0, 18, 0],
        gait: [62, -62, 66, -66],
      },
      win: {
        hip: [-34, -112],
        size: [0.82, 0.87],
        hand: [-10, -124],
        weapon: 12,
        mount: [-6, -2, -16],
        gait: [20, -56, 14, -66],
      },
      dead: {
        hip: [-22, -72],
        lean: 52,
        turn: 0,
        hand: [30, -10],
        farHand: [70, -50],
        weapon: 40,
        weapon2: 30,
        mount: [0, 24, 0],
        gait: [78, -78, 80, -80],
      },
    },
  },
  SWORDMASTER: {
    stride: 1.5,
    rest: { hand: [10, -34], weapon: -62, farHand: [30, -22], lean: -3, foot: [-30, 0, 0], farFoot: [30, -2, 0] },
    windup: {
      hand: [-44, -104],
      weapon: -110,
      farHand: [-10, -108],
      lean: -16,
      hip: [-10, -44],
      size: [1.04, 0.95],
      foot: [-38, 0, 0],
      farFoot: [30, -4, -12],
      cloth: 14,
    },
    strike: {
      hand: [60, -46],
      weapon: 88,
      farHand: [72, -40],
      lean: 20,
      hip: [24, -44],
      size: [1.05, 0.95],
      foot: [-38, -6, 26],
      farFoot: [60, 0, 0],
      cloth: -10,
    },
    follow: {
      hand: [48, -22],
      weapon: 96,
      farHand: [62, -20],
      lean: 27,
      hip: [24, -40],
      size: [1.07, 0.92],
      foot: [-42, -6, 28],
      farFoot: [60, 0, 0],
      cloth: 12,
    },
    reactions: {
      hit: { weapon: -80, cloth: 16 },
      fly: { weapon: -96, cloth: 24 },
      freeze: { weapon: -30 },
      fall: { weapon: -100 },
      win: { weapon: 8, cloth: 18 },
      dead: { weapon: -4 },
    },
  },
  THROWER: {
    rest: { hand: [-6, -22], weapon: -8, farHand: [46, -30], lean: 7, foot: [-18, 0, 0], farFoot: [24, -2, 0] },
    windup: {
      hand: [-74, -112],
      weapon: -30,
      farHand: [66, -72],
      lean: -18,
      hip: [-10, -48],
      foot: [-26, 0, 0],
      farFoot: [44, -26, -26],
    },
    strike: {
      hand: [74, -74],
      weapon: 40,
      farHand: [-4, -20],
      lean: 20,
      hip: [16, -46],
      foot: [-34, -8, 34],
      farFoot: [48, 0, 0],
    },
    // The next one comes out of the basket.
    after: { hand: [-64, -84], lean: 0 },
  },
  TANKER: {
    rest: { hip: [-24, -76], hand: [60, -48], weapon: -4, farHand: [66, -40] },
    // Aims at the chest; only the shot throws the barrel up.
    windup: { hand: [54, -58], weapon: 11, farHand: [60, -48], lean: -4, mount: [-4, 0, -2] },
    strike: { hand: [50, -58], weapon: 11, farHand: [56, -48], lean: -4, mount: [-7, 0, -2] },
    follow: { hand: [44, -54], weapon: -9, farHand: [50, -44], lean: -13, mount: [-16, 0, -6] },
    swift: 1,
    reactions: {
      hit: { hip: [-30, -76], hand: [44, -60], farHand: [50, -50], lean: -16, weapon: -24, mount: [-8, 0, -5] },
      fly: { hip: [-24, -92], hand: [40, -84], farHand: [56, -76], weapon: -40, mount: [0, -6, -6] },
      freeze: { hip: [-24, -78], hand: [46, -80], farHand: [56, -70], weapon: -30 },
      fall: { hip: [-24, -56], size: [1.1, 0.86], hand: [62, -50], farHand: [70, -44], weapon: 6, mount: [0, 0, 2] },
      win: { hip: [-24, -96], hand: [30, -112], farHand: [52, -104], weapon: -56, mount: [0, -8, -4] },
      // Falls asleep in the tub, with an arm on its rim.
      dead: { hip: [-32, -48], lean: -16, turn: 0, hand: [38, -66], farHand: [56, -58], weapon: 14 },
    },
  },
} satisfies Record<string, Manner>;

export type SoldierClass = keyof typeof manners;

/** Where a foot is on its round, at even steps: it comes down in front, carries the body, pushes off and swings forwards. */
const steps: readonly Turned[] = [
  [38, -6, -16],
  [1, 0, 0],
  [-36, -10, 34],
  [-8, -14, 24],
];
function footAt(round: number, stride: number): Turned {
  const at = (round % 1) * steps.length;
  const [from, to] = [steps[Math.floor(at)]!, steps[(Math.floor(at) + 1) % steps.length]!];
  const between = (i: 0 | 1 | 2): number => from[i] + (to[i] - from[i]) * (at % 1);
  return [stride * between(0), between(1), between(2)];
}

const moved = ([x, y]: Pair, dx: number, dy: number): Pair => [x + dx, y + dy];
const sine = (rounds: number): number => Math.sin(2 * Math.PI * rounds);

/** `depth` is how deeply, up to 1. */
function breathing(pose: Stance, frame: number, length: number, depth = 1): Stance {
  const air = depth * breath(frame, length);
  // Hands follow the chest.
  const late = depth * breath(frame - 4, length);
  return {
    ...pose,
    hip: moved(pose.hip, 0, 2 * air),
    size: [pose.size[0] * (1 + 0.015 * air), pose.size[1] * (1 - 0.02 * air)],
    hand: moved(pose.hand, 0, 3 * late),
    farHand: moved(pose.farHand, 0, 3 * late),
    weapon: pose.weapon + 2 * late,
    cloth: pose.cloth + 4 * late,
  };
}

/** Two hops a round: up and stretched on each step, down and squashed between them. */
function walking(name: SoldierClass, rest: Stance, frame: int, length: int): Stance {
  const round = (frame / length) * Math.max(1, Math.round(length / 18));
  const hop = Math.cos(4 * Math.PI * round);
  const sway = sine(round);
  const { stride = 1 }: Manner = manners[name];
  const base: Stance = {
    ...rest,
    hip: moved(rest.hip, 4, -1 - 4 * hop),
    size: [rest.size[0] * (1 - 0.02 * hop), rest.size[1] * (1 + 0.02 * hop)],
    lean: rest.lean + 7,
    hand: moved(rest.hand, 5 * sway, 3 * hop),
    farHand: moved(rest.farHand, -4 * sway, 2 * hop),
    weapon: rest.weapon + 10 + 4 * sway,
    weapon2: rest.weapon2 + 3 * sway,
    cloth: 10 + 6 * sway,
    foot: footAt(round + 0.5, stride),
    farFoot: footAt(round, stride),
  };
  if (name === 'CAVALRY') {
    const leg = (late: number): number => 36 * sine(round - late);
    return {
      ...base,
      hip: moved(rest.hip, 2, -5 * sine(round - 0.1)),
      weapon: rest.weapon + 3 * sway,
      mount: [0, -6 * Math.max(0, sway), -4 * sine(round + 0.25)],
      gait: [leg(0), leg(0.4), leg(0.1), leg(0.5)],
    };
  }
  if (name !== 'TANKER') return base;
  const wheel = (360 * frame) / length;
  return {
    ...base,
    hip: moved(rest.hip, 0, 2 * hop),
    lean: 2 * sway,
    weapon: rest.weapon + 2 * hop,
    mount: [0, hop > 0.5 ? -2 : 0, 0],
    gait: [wheel, wheel, wheel, wheel],
  };
}

function flailing(pose: Stance, frame: int, length: int): Stance {
  const swing = sine(frame / length);
  const kick = ([x, y, turn]: Turned, by: number): Turned => [x, y + 8 * by, turn + 15 * by];
  return {
    ...pose,
    hand: moved(pose.hand, 8 * swing, 14 * swing),
    farHand: moved(pose.farHand, 8 * swing, -14 * swing),
    foot: kick(pose.foot, swing),
    farFoot: kick(pose.farFoot, -swing),
  };
}

/** How high a happy soldier leaps: it has to be seen on a phone. */
const LEAP = 44;
function leapt(name: SoldierClass, pose: Stance): Stance {
  const up = ([x, y, turn]: Turned): Turned => [x, y - LEAP, turn];
  return {
    ...pose,
    // Who sits in a tub goes up with it.
    hip: name === 'TANKER' ? pose.hip : moved(pose.hip, 0, -LEAP),
    foot: up(pose.foot),
    farFoot: up(pose.farFoot),
    mount: up(pose.mount),
  };
}

/** How a soldier of a class is at a moment of his life. */
export function stanceAt(name: SoldierClass, { state, frame, length, hit }: Moment): Stance {
  const manner: Manner = manners[name];
  const rest: Stance = { ...upright, ...manner.rest };
  const pose = (...changes: (Change | undefined)[]): Stance => Object.assign({}, rest, ...changes);
  const reacting = (reaction: Reaction): Stance => pose(reactions[reaction], manner.reactions?.[reaction]);
  const sunk = (from: Stance, by: number): Stance => ({ ...from, hip: moved(from.hip, 0, by) });
  const play = (...keys: Key<Stance>[]): Stance => poseAt(keys, frame);
  switch (state) {
    case 'standby':
      return breathing(rest, frame, length);
    case 'move':
      return walking(name, rest, frame, length);
    case 'attack': {
      const { before, follow, after, swift } = manner;
      const windup = pose(manner.windup);
      const poses = {
        rest,
        before: before?.map(change => pose(change)),
        windup,
        sunk: sunk(windup, 3),
        strike: pose(manner.strike),
      };
      const keys = blow({ ...poses, follow: follow && pose(follow), after: after && pose(after) }, hit, length, swift);
      // Home again, he gets his breath back, until he stands as before.
      const home = keys[keys.length - 1]!.at;
      const depth = Math.min(1, Math.max(0, (frame - home) / 8));
      return breathing(poseAt(keys, frame), frame - length, BREATH, depth);
    }
    case 'hit': {
      const struck = reacting('hit');
      return play({ at: 4, pose: struck }, { at: length, pose: rest, ease: swingHome });
    }
    case 'fly':
      return flailing(reacting('fly'), frame, length);
    case 'freeze': {
      const stiff = reacting('freeze');
      return { ...stiff, hip: moved(stiff.hip, frame % 4 < 2 ? 0 : 2, 0) };
    }
    case 'fall': {
      const flat = reacting('fall');
      return play(
        { at: 8, pose: flat },
        { at: 14, pose: sunk(rest, -12), ease: settle },
        { at: 18, pose: sunk(rest, 4) },
        { at: 22, pose: rest },
      );
    }
    case 'win': {
      // Long ones cheer twice.
      const round = length / Math.max(1, Math.round(length / 20));
      const top = leapt(name, reacting('win'));
      const crouch: Stance = { ...sunk(rest, 8), size: [rest.size[0] * 1.06, rest.size[1] * 0.93] };
      return poseAt(
        [
          { at: 0, pose: rest },
          { at: 3, pose: crouch },
          { at: 6, pose: top, ease: settle },
          { at: 9, pose: top },
          { at: 12, pose: crouch },
          { at: round, pose: rest },
        ],
        frame % round,
      );
    }
    case 'dead': {
      const asleep = reacting('dead');
      const bounced: Stance = { ...asleep, turn: asleep.turn && asleep.turn + 6, lean: asleep.lean - 2 };
      const lying = play(
        { at: 3, pose: reacting('hit') },
        { at: 11, pose: asleep, ease: t => t * t },
        { at: 13, pose: bounced },
        { at: 15, pose: asleep },
      );
      // The chest rises towards the sky, also of those who sit.
      const air = 0.06 * sine(Math.max(0, frame - 15) / 24);
      const { hip, size } = lying;
      return asleep.turn
        ? { ...lying, hip: moved(hip, 40 * air, 0), size: [size[0] * (1 + air), size[1]] }
        : { ...lying, size: [size[0], size[1] * (1 + air)] };
    }
  }
}
