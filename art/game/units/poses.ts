/** How a unit made of boxes moves. */

export interface Pose {
  /** The whole unit, in its own units. */
  x: number;
  y: number;
  /** Around its feet; forwards is positive. */
  lean: number;
  /** The weapon around its grip. */
  weapon: number;
}

const wave = (t: number): number => Math.sin(2 * Math.PI * t);
/** From 0 to 1 between two moments. */
const ramp = (t: number, from: number, to: number): number => Math.min(1, Math.max(0, (t - from) / (to - from)));

/** `t` goes from 0 to 1 through the state; `hit` is the moment at which an attack lands. */
export function poseAt(state: string, t: number, hit: number): Pose {
  const still = { x: 0, y: 0, lean: 0, weapon: 0 };
  switch (state) {
    case 'standby':
      return { ...still, y: 2 * wave(t), weapon: 3 * wave(t) };
    case 'move':
      return { ...still, y: -10 * Math.abs(wave(t)), lean: 6, weapon: 8 * wave(2 * t) };
    case 'attack': {
      const back = ramp(t, 0, hit * 0.6);
      const blow = ramp(t, hit - 0.06, hit);
      const home = 1 - ramp(t, hit + 0.12, 1);
      return { ...still, lean: (-12 * back + 26 * blow) * home, weapon: (-50 * back + 130 * blow) * home };
    }
    case 'hit':
      return { ...still, lean: -18 * (1 - t) };
    case 'fly':
      return { ...still, lean: 8 * wave(t), weapon: 30 * wave(t) };
    case 'freeze':
      return { ...still, x: 2 * wave(t * 3), weapon: -70 };
    case 'fall':
      return { ...still, lean: -80 * (1 - ramp(t, 0.3, 0.9)) };
    case 'win':
      return { ...still, y: -22 * Math.abs(wave(t)), weapon: -30 };
    case 'dead':
      return { ...still, lean: -88 * ramp(t, 0, 0.25), weapon: 40 * ramp(t, 0, 0.25) };
  }
  throw new Error(`There is no pose for "${state}".`);
}
