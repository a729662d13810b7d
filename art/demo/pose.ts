/** Where the watchman's limbs are at a moment of his gait. Lengths are in pixels, y points down, he looks to the right. */
import type { Look } from '../../src/swf/author/placement';
import type { Gait } from './gaits';

export const THIGH = 27;
export const SHIN = 27;
const HIPS = -60;
/** The sole seen from the ankle. */
const TOE = 11;
const HEEL = -4;
const SOLE = 6;

interface Point {
  x: number;
  y: number;
}

const { PI, sin, cos, sqrt, atan2, min, max } = Math;
const degrees = (radians: number): number => (radians * 180) / PI;
const mix = (from: number, to: number, share: number): number => from + (to - from) * share;
/** From 0 to 1 with a gentle start and end. */
const ease = (share: number): number => (1 - cos(PI * min(1, max(0, share)))) / 2;

/** A bone that hangs down when it isn't turned. */
const towards = (from: Point, to: Point): number => degrees(atan2(from.x - to.x, to.y - from.y));

interface Foot extends Point {
  /** Degrees, heel up. */
  pitch: number;
}

/** The ankle of a foot. Its round begins when the heel comes down. */
function footAt({ reach, grounded, lift }: Gait, round: number): Foot {
  if (reach === 0) return { x: 0, y: -SOLE, pitch: 0 };
  const turned = (x: number, pitch: number, pivot: number): Foot => {
    // The foot turns around its heel when it comes down, and around its toe when it leaves.
    const angle = (pitch * PI) / 180;
    return {
      x: x + pivot - (pivot * cos(angle) - SOLE * sin(angle)),
      y: -(pivot * sin(angle) + SOLE * cos(angle)),
      pitch,
    };
  };
  const share = round / grounded;
  if (share < 1) {
    const x = mix(reach, -reach, share);
    if (share < 0.2) return turned(x, mix(-18, 0, share / 0.2), HEEL);
    return turned(x, 40 * ease((share - 0.55) / 0.45), TOE);
  }
  const flight = (round - grounded) / (1 - grounded);
  const start = turned(-reach, 40, TOE);
  const end = turned(reach, -18, HEEL);
  return {
    x: mix(start.x, end.x, ease(flight)),
    y: mix(start.y, end.y, flight) - lift * sin(PI * flight),
    pitch: mix(40, -18, ease(flight)) + 25 * sin(PI * flight) * (lift / 19),
  };
}

export interface Leg {
  thigh: Look;
  shin: Look;
  boot: Look;
}

/** Two bones between hip and ankle; the knee points forward. */
function legTo(hip: Point, foot: Foot): Leg {
  const [dx, dy] = [foot.x - hip.x, foot.y - hip.y];
  const distance = min(sqrt(dx * dx + dy * dy), THIGH + SHIN - 0.2);
  const along = (THIGH * THIGH - SHIN * SHIN + distance * distance) / (2 * distance);
  const aside = sqrt(THIGH * THIGH - along * along);
  const [ux, uy] = [dx / sqrt(dx * dx + dy * dy), dy / sqrt(dx * dx + dy * dy)];
  const knee = { x: hip.x + ux * along + uy * aside, y: hip.y + uy * along - ux * aside };
  const ankle = { x: hip.x + ux * distance, y: hip.y + uy * distance };
  return {
    thigh: { ...hip, rotation: towards(hip, knee) },
    shin: { ...knee, rotation: towards(knee, ankle) },
    boot: { ...ankle, rotation: foot.pitch },
  };
}

export interface Pose {
  near: Leg;
  far: Leg;
  /** The upper body, with everything that hangs on it. */
  body: Look;
  farArm: Look;
  nearArm: Look;
  lantern: Look;
  /** How far the cloak is blown back, from 0 to 1. */
  cloak: number;
}

/** `round` goes from 0 to 1. At 0 and at one half a foot passes the other, as if he stood. */
export function poseAt(gait: Gait, round: number): Pose {
  const { bounce, lean, swing, reach, grounded } = gait;
  const phase = (shift: number): number => (round + grounded / 2 + shift) % 1;
  const beat = 2 * PI * round;
  const isStanding = reach === 0;
  const hips = {
    x: 0,
    y: HIPS + bounce * (isStanding ? cos(beat) : -cos(2 * beat)) + (reach > 20 ? 4 : isStanding ? 0.8 : 1.6),
  };
  const stance = isStanding ? 5 : 0;
  const foot = (shift: number, x: number): Foot => {
    const at = footAt(gait, phase(shift));
    return { ...at, x: at.x + x };
  };
  const shoulder = { x: 2, y: -38 };
  return {
    near: legTo({ x: hips.x - 1, y: hips.y }, foot(0, -stance)),
    far: legTo({ x: hips.x + 2, y: hips.y }, foot(0.5, stance + 2)),
    body: { ...hips, rotation: lean + (isStanding ? 0.6 * sin(beat) : 1.2 * cos(2 * beat)) },
    farArm: { x: shoulder.x + 3, y: shoulder.y, rotation: -8 - swing * sin(beat) },
    nearArm: { x: shoulder.x - 3, y: shoulder.y, rotation: -52 + 0.22 * swing * sin(beat) - lean },
    lantern: { rotation: 52 + (isStanding ? 2.5 * sin(beat) : 0.3 * swing * cos(beat + 0.8)) },
    cloak: isStanding ? 0.08 + 0.08 * ease(1 - Math.abs(2 * round - 1)) : min(1, reach / 27 + 0.16 * cos(2 * beat)),
  };
}
