/** Soldiers: paper puppets that wear any look and hold the weapons of their class. */
import type { Matrix } from '../../../src/core/geom/Matrix';
import type { TimelineSymbolName } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Point } from '../../../src/swf/author/styles';
import { Sheet } from '../../drawing/svg';
import type { GameMovie, Program } from '../GameMovie';
import type { UnitName } from './build';
import { star, streaks, swing, withBursts, type Burst } from './bursts';
import { joint, on, stretched } from './joints';
import { lookOf } from './looks';
import { gone, toLook, unit, type Figure, type Moment, type Place } from './rig';
import { stanceAt, type SoldierClass } from './stances';

export const sheet = new Sheet('art/game/units/soldiers.svg');

/** From the hips. */
const shoulder: Point = [-20, -70];
const farShoulder: Point = [24, -64];
const ARM = 58;
/** The frame on which a soldier who has fallen lies. */
const DOZED_OFF = 11;
/** Where the string is tied, from the middle of a bow. */
const tips: readonly Point[] = [
  [-20, -92],
  [-20, 92],
];
const STRING = 100;

const at = ({ a, b, c, d, tx, ty }: Matrix, [x, y]: Point): Point => [a * x + c * y + tx, b * x + d * y + ty];

/** What classes are made of, and how it is called on the sheet. */
const drawings = {
  quiver: 'quiver',
  robe: 'robe',
  sash: 'sash',
  basket: 'basket',
  farArm: 'HAND_275-far',
  book: 'book',
  farLeg: 'leg-far',
  leg: 'leg',
  ridingLeg: 'leg-riding',
  mask: 'sleep-mask',
  farHind: 'hoof-far',
  farFore: 'hoof-far',
  ram: 'ram',
  hind: 'hoof',
  fore: 'hoof',
  farWheel: 'WHEELS_274-far',
  farWheel2: 'WHEELS_274-far',
  tub: 'BODY_TANK_273',
  wheel: 'WHEELS_274',
  wheel2: 'WHEELS_274',
  upperString: 'string',
  lowerString: 'string',
  arrow: 'arrow',
  bundle: 'bundle',
  flash: 'muzzle',
  light: 'light',
  motes: 'motes',
  arm: 'HAND_275',
} as const;

type Part = keyof typeof drawings | 'skin' | 'weapon' | 'weapon2';

interface Kind {
  /** From back to front. A sleep mask lies right above the skin. */
  parts: readonly Part[];
  weapon?: TimelineSymbolName;
  weapon2?: TimelineSymbolName;
  /** How wide the shadow is, if it isn't that of a body alone. */
  shadow?: number;
  bursts?: readonly Burst[];
}

const words = (text: string): Part[] => text.split(' ') as Part[];

const kinds: Readonly<Record<SoldierClass, Kind>> = {
  WARRIOR: {
    parts: words('farArm weapon2 farLeg leg skin weapon arm'),
    weapon: 'WEAPON_SWORD_228',
    weapon2: 'WEAPON_SHIELD_SWORD_232',
    bursts: [swing('swoosh'), star(122, -102)],
  },
  ARCHER: {
    parts: words('quiver farLeg leg farArm upperString lowerString arrow weapon skin arm'),
    weapon: 'WEAPON_BOW_279',
  },
  MAGE: { parts: words('robe farArm book skin weapon arm light motes'), weapon: 'WEAPON_STAFF_283' },
  FIGHTER: {
    parts: words('farArm weapon2 farLeg leg skin arm weapon'),
    weapon: 'WEAPON_RIGHT_HAND_245',
    weapon2: 'WEAPON_LEFT_HAND_244',
    bursts: [swing('jab'), star(118, -102)],
  },
  CAVALRY: {
    parts: words('farHind farFore ram hind fore farArm weapon2 skin ridingLeg weapon arm'),
    weapon: 'WEAPON_SPEAR_237',
    weapon2: 'WEAPON_SHIELD_SPEAR_242',
    shadow: 260,
    bursts: [star(150, -105)],
  },
  SWORDMASTER: {
    parts: words('sash farArm farLeg leg weapon skin arm'),
    weapon: 'WEAPON_2HSWORD_234',
    bursts: [swing('swoosh-wide'), star(132, -102)],
  },
  THROWER: { parts: words('basket farArm farLeg leg skin bundle arm') },
  TANKER: {
    parts: words('farArm skin farWheel farWheel2 tub wheel wheel2 flash weapon arm'),
    weapon: 'WEAPON_GUN_272',
    shadow: 260,
    bursts: [streaks(102, -154, 5)],
  },
};

/** For three frames after the blow: how much of it is still to be seen. */
const trailOf = ({ state, frame, hit }: Moment): number =>
  state === 'attack' ? ([1, 0.7, 0.35][frame - hit] ?? 0) : 0;

/** How large the light is that a mage gathers: it grows, and draws itself together before the shot. */
const lightAt = (frame: int, hit: int): number =>
  frame < hit - 3 ? 0.3 + (0.9 * frame) / (hit - 3) : Math.max(0, 0.4 * (hit - frame));
/** Three motes get from the air into his light in so many frames; the last ones do before he swings his staff. */
const MOTES = 18;
const SWING = 6;

/** How somebody who has fallen on his back is turned. */
const FLAT = -88;

/** Where all parts are that any class may have. */
function placesOf(name: SoldierClass, moment: Moment): ReturnType<Figure<Part>['places']> {
  const stance = stanceAt(name, moment);
  const { hip, lean, size, hand, farHand, weapon, weapon2, cloth, gait } = stance;
  const { state, frame, hit } = moment;
  const trail = trailOf(moment);
  /** Up to 1 for whoever lies: what hung on his back is then beside him, not in the ground. */
  const lying = stance.turn / FLAT;
  const figure = joint(0, 0, stance.turn);
  const mount = joint(...stance.mount);
  const body = on(name === 'TANKER' ? mount : figure, joint(...hip, lean, ...size));
  const inBody = (x: number, y: number, turn = 0, scaleX = 1, scaleY = scaleX): Matrix =>
    on(body, joint(x, y, turn, scaleX, scaleY));
  const inMount = (x: number, y: number, turn = 0, scale = 1): Matrix => on(mount, joint(x, y, turn, scale));
  const places: ReturnType<typeof placesOf> = {
    shadow: joint(-50 * lying, 0, 0, 1 + 0.4 * lying, 1),
    farArm: on(body, stretched(farShoulder, farHand, ARM)),
    farLeg: on(figure, joint(...stance.farFoot)),
    leg: on(figure, joint(...stance.foot)),
    skin: body,
    // All faces have their eyes at the same place, and open.
    mask: state === 'dead' && frame >= DOZED_OFF ? body : undefined,
    weapon: inBody(...hand, weapon),
    weapon2: inBody(...farHand, weapon2),
    arm: on(body, stretched(shoulder, hand, ARM)),
  };
  /** Whether the hand holds what it will let go. */
  const isLoaded = state !== 'attack' || frame < hit || frame >= hit + 10;
  switch (name) {
    case 'WARRIOR':
      return places;
    case 'FIGHTER':
      return {
        ...places,
        weapon: inBody(hand[0] - 18, hand[1], weapon, 1.08),
        weapon2: inBody(farHand[0] - 20, farHand[1], weapon2, 0.92),
      };
    case 'SWORDMASTER':
      return { ...places, sash: inBody(-26, -16, cloth - 84 * lying) };
    case 'THROWER':
      return {
        ...places,
        basket: inBody(-62 + 80 * lying, -52, -10),
        bundle: isLoaded ? inBody(hand[0], hand[1] - 14, weapon) : undefined,
      };
    case 'MAGE': {
      const light = state === 'attack' ? lightAt(frame, hit) : 0;
      const tip = at(places.weapon as Matrix, [0, -125]);
      const atTip = (turn: number, size: number): Place =>
        light ? { matrix: joint(...tip, turn, size), visible: true } : gone;
      // They come from behind: from above they would make him taller than he is, in front they would cross his face.
      const left = hit - SWING - frame;
      const way = 1 - (left % MOTES || MOTES) / MOTES;
      return {
        ...places,
        light: atTip(0, light),
        motes: left > 0 ? atTip(-50 * way, 1.1 * (1 - way)) : gone,
        robe: inBody(0, 0, cloth, 1 - 0.6 * lying, 1),
        book: inBody(farHand[0] + 12, farHand[1] - 8, weapon2, 1.35),
      };
    }
    case 'ARCHER': {
      const bow = joint(...farHand, weapon, ...stance.bow);
      const [upper, lower] = tips.map(tip => at(bow, tip)) as [Point, Point];
      const drawn = (i: 0 | 1): number => {
        const middle = (upper[i] + lower[i]) / 2;
        return middle + (hand[i] - middle) * stance.pull;
      };
      const nock: Point = [drawn(0), drawn(1)];
      return {
        ...places,
        quiver: inBody(-44 + 28 * lying, -58, -22),
        weapon: on(body, bow),
        upperString: on(body, stretched(upper, nock, STRING)),
        lowerString: on(body, stretched(nock, lower, STRING)),
        arrow: state === 'attack' && frame >= hit * 0.2 && frame < hit ? inBody(...hand, weapon2) : undefined,
      };
    }
    case 'CAVALRY':
      return {
        ...places,
        farHind: inMount(-50, -42, gait[0]),
        farFore: inMount(60, -42, gait[1]),
        ram: mount,
        hind: inMount(-74, -40, gait[2]),
        fore: inMount(36, -40, gait[3]),
        ridingLeg: body,
      };
    case 'TANKER':
      return {
        ...places,
        farWheel: inMount(-46, -30, gait[0], 0.92),
        farWheel2: inMount(78, -30, gait[1], 0.92),
        tub: mount,
        wheel: inMount(-66, -31, gait[2]),
        wheel2: inMount(58, -31, gait[3]),
        // Light goes out by getting small.
        flash: trail ? inBody(...hand, weapon, 1.5 * trail, 1.25 * trail) : undefined,
        weapon: inBody(...hand, weapon, 1.12),
      };
  }
}

/** Draws the parts of a class; `look` gives those that a player chooses. */
function draw(
  movie: GameMovie,
  name: SoldierClass,
  look: (symbol: TimelineSymbolName) => Character,
): Record<Part, Character> {
  const { parts, ...chosen } = { skin: 'BODY_SKIN_231' as const, ...kinds[name] };
  return Object.fromEntries(
    parts
      .flatMap(part => (part === 'skin' ? [part, 'mask' as const] : part))
      .map(part => [
        part,
        part in drawings
          ? sheet.draw(movie, drawings[part as keyof typeof drawings])
          : look(chosen[part as 'skin' | 'weapon' | 'weapon2']!),
      ]),
  ) as Record<Part, Character>;
}

const soldier = (symbol: UnitName): Program => {
  const name = symbol.replace('_2', '') as SoldierClass;
  const { shadow = 140, bursts } = kinds[name];
  const places = (moment: Moment): ReturnType<Figure['places']> => placesOf(name, moment);
  return unit(symbol, movie =>
    withBursts(movie, { parts: draw(movie, name, look => movie.symbol(look)), shadow, places }, bursts),
  );
};

/** A soldier who stands still, for icons and scenes: in the units of the clips, with the feet on the origin. */
export function portrait(movie: GameMovie, name: SoldierClass, skin: int, weapon: int): Character {
  const places = placesOf(name, { state: 'standby', frame: 0, length: 30, hit: 0 });
  const parts = draw(movie, name, symbol => lookOf(movie, symbol, symbol === 'BODY_SKIN_231' ? skin : weapon));
  return movie.clip(clip => {
    for (const [part, drawn] of Object.entries(parts)) {
      const place = places[part as Part];
      if (place && place !== gone) clip.place(drawn, toLook(place));
    }
  });
}

/** Drawings that don't change, as clips of one frame. */
const fixed =
  (name: 'BODY_TANK_273' | 'WHEELS_274' | 'HAND_275'): Program =>
  (movie: GameMovie) =>
    movie.clipOf(name, clip => void clip.place(sheet.draw(movie, name)));

export const soldiers = {
  WARRIOR: soldier('WARRIOR'),
  WARRIOR_2: soldier('WARRIOR_2'),
  ARCHER: soldier('ARCHER'),
  MAGE: soldier('MAGE'),
  FIGHTER: soldier('FIGHTER'),
  FIGHTER_2: soldier('FIGHTER_2'),
  CAVALRY: soldier('CAVALRY'),
  CAVALRY_2: soldier('CAVALRY_2'),
  SWORDMASTER: soldier('SWORDMASTER'),
  SWORDMASTER_2: soldier('SWORDMASTER_2'),
  THROWER: soldier('THROWER'),
  TANKER: soldier('TANKER'),
  BODY_TANK_273: fixed('BODY_TANK_273'),
  WHEELS_274: fixed('WHEELS_274'),
  HAND_275: fixed('HAND_275'),
};
