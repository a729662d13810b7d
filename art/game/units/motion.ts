/** How units get from one pose to the next. */

/** What a pose tells of a body: angles, lengths, or places as [x, y]. */
export type Pose = Readonly<Record<string, number | readonly number[]>>;

/** How a way from 0 to 1 is covered. */
export type Ease = (t: number) => number;
/** Leaves softly and arrives softly. */
export const glide: Ease = t => t * t * (3 - 2 * t);
/** Starts at once and takes its time to arrive: a wind-up, a landing. */
export const settle: Ease = t => 1 - (1 - t) ** 2;
/** Gathers speed until it hits. */
export const rush: Ease = t => t * t;
/** Goes a little too far and comes back. */
export const swingHome: Ease = t => 1 - Math.cos(t * Math.PI) * (1 - t) ** 2;

/** A pose that is reached at a frame. */
export interface Key<P> {
  at: number;
  pose: P;
  /** How the body comes here from the pose before. */
  ease?: Ease;
}

const mixNumbers = (a: number, b: number, t: number): number => a + (b - a) * t;

/** Between two poses: 0 is the first, 1 the second. */
export function mix<P extends Pose>(a: P, b: P, t: number): P {
  const mixed: Record<string, number | readonly number[]> = {};
  for (const [key, from] of Object.entries(a)) {
    const to = b[key]!;
    mixed[key] =
      typeof from === 'number'
        ? mixNumbers(from, to as number, t)
        : from.map((n, i) => mixNumbers(n, (to as readonly number[])[i]!, t));
  }
  return mixed as P;
}

/** The pose at a frame. Before the first key and behind the last one the body holds still. */
export function poseAt<P extends Pose>(keys: readonly Key<P>[], frame: number): P {
  const next = keys.findIndex(({ at }) => at > frame);
  if (next === 0) return keys[0]!.pose;
  if (next < 0) return keys[keys.length - 1]!.pose;
  const [from, to] = [keys[next - 1]!, keys[next]!];
  return mix(from.pose, to.pose, (to.ease ?? glide)((frame - from.at) / (to.at - from.at)));
}

export interface Blow<P> {
  rest: P;
  /** On the way to the wind-up. */
  before?: readonly P[];
  windup: P;
  /** The last gathering before the blow; without it the wind-up is held. */
  sunk?: P;
  strike: P;
  /** Where the force carries the body; without it the strike is held. */
  follow?: P;
  /** On the way back to rest. */
  after?: P;
}

/**
 * A blow that lands exactly on the frame `hit` and comes down in `swift` frames. It is wound up over 60 % of the way there; after
 * `length` frames the body is at rest again.
 */
export function blow<P>(
  { rest, before = [], windup, sunk = windup, strike, follow = strike, after }: Blow<P>,
  hit: int,
  length: int,
  swift = 3,
): Key<P>[] {
  const ready = hit * 0.6;
  const end = Math.min(length, hit + 18);
  return [
    { at: 0, pose: rest },
    ...before.map((pose, i) => ({ at: Math.round((ready * (i + 1)) / (before.length + 1)), pose })),
    { at: Math.round(ready), pose: windup, ease: settle },
    { at: hit - swift, pose: sunk },
    { at: hit, pose: strike, ease: rush },
    { at: hit + 5, pose: follow, ease: settle },
    ...(after ? [{ at: hit + 10, pose: after }] : []),
    { at: end, pose: rest, ease: swingHome },
  ];
}

/** In frames. */
export const BREATH = 30;

/** From -1 to 1 and back, in rounds of about that length that go into the state's `length` without a rest. */
export function breath(frame: number, length: int): number {
  const rounds = Math.max(1, Math.round(length / BREATH));
  return Math.sin((2 * Math.PI * rounds * frame) / length);
}
