/** Key poses in time: what a figure does from frame to frame. */
import { between, type Joint, type Piece, type Pose } from './poses';

/** How a key differs from its pose. Angles are in degrees, lengths in the sheet's units. */
export interface Tweak {
  x?: number;
  y?: number;
  /** Around the part's own pivot. */
  turn?: number;
  /** For each joint from the outermost one in: shoulder and elbow. */
  joints?: readonly number[];
  /** Times as large. */
  size?: number;
  /** How much is left of its width: it folds. */
  width?: number;
  alpha?: number;
}

export interface Key {
  /** Frames from the beginning of the state. */
  at: number;
  /** The look of the pose on the sheet: `windup`; without one, the figure stands. */
  pose?: string;
  /** How the key is reached: gently; faster and faster; braking; evenly. */
  ease?: 'gentle' | 'in' | 'out' | 'even';
  /** The chest lifts by so many hundredths of the figure's height. */
  breath?: number;
  /** Eyes are closed from here to the next key. */
  isAsleep?: boolean;
  /** By words in the names of the parts; `all` moves the whole figure around its feet, but not the `ground`. */
  tweaks?: Readonly<Record<string, Tweak>>;
}

const curves = {
  gentle: (t: number) => t * t * (3 - 2 * t),
  in: (t: number) => t * t,
  out: (t: number) => 1 - (1 - t) * (1 - t),
  even: (t: number) => t,
};

const none: Required<Tweak> = { x: 0, y: 0, turn: 0, joints: [], size: 1, width: 1, alpha: 1 };

function mixTweaks(a: Tweak | undefined, b: Tweak | undefined, t: number): Required<Tweak> {
  const [from, to] = [
    { ...none, ...a },
    { ...none, ...b },
  ];
  const mix = (key: Exclude<keyof Tweak, 'joints'>): number => from[key] + (to[key] - from[key]) * t;
  const joints = Array.from(
    { length: Math.max(from.joints.length, to.joints.length) },
    (_, i) => (from.joints[i] ?? 0) * (1 - t) + (to.joints[i] ?? 0) * t,
  );
  return {
    x: mix('x'),
    y: mix('y'),
    turn: mix('turn'),
    size: mix('size'),
    width: mix('width'),
    alpha: mix('alpha'),
    joints,
  };
}

/** A part as it is placed. */
export interface Shown {
  slot: string;
  drawing: string;
  x: number;
  y: number;
  rotation: number;
  scaleX: number;
  scaleY: number;
  alpha: number;
}

/** All parts `frame` frames into a state, from back to front. */
export function act(poseOf: (look?: string) => Pose, keys: readonly Key[], frame: number): Shown[] {
  const next = keys.findIndex(({ at }) => at > frame);
  const to = keys[next < 0 ? keys.length - 1 : next]!;
  const from = next < 0 ? to : keys[next - 1]!;
  const t = to === from ? 0 : curves[to.ease ?? 'gentle']((frame - from.at) / (to.at - from.at));
  const breath = 1 + ((from.breath ?? 0) * (1 - t) + (to.breath ?? 0) * t) / 100;
  const names = new Set([...Object.keys(from.tweaks ?? {}), ...Object.keys(to.tweaks ?? {})]);
  const tweaks = Array.from(names, name => [name, mixTweaks(from.tweaks?.[name], to.tweaks?.[name], t)] as const);
  const figure = tweaks.find(([name]) => name === 'all')?.[1] ?? none;

  const place = ({ slot, drawing, joints }: Piece): Shown => {
    const whole = slot.startsWith('ground.') ? none : figure;
    let [x, y, rotation, scaleX, scaleY, alpha] = [whole.x, whole.y, whole.turn, whole.size, whole.size, whole.alpha];
    const own = tweaks.filter(([name]) => `.${slot}.`.includes(`.${name}.`)).map(([, tweak]) => tweak);
    joints.forEach((joint: Joint, n) => {
      const isRoot = n === 0;
      const dx = (joint.x + (isRoot ? own.reduce((sum, tweak) => sum + tweak.x, 0) : 0)) * scaleX;
      const dy =
        (joint.y * (isRoot ? breath : 1) + (isRoot ? own.reduce((sum, tweak) => sum + tweak.y, 0) : 0)) * scaleY;
      const [sin, cos] = [Math.sin((rotation * Math.PI) / 180), Math.cos((rotation * Math.PI) / 180)];
      x += dx * cos - dy * sin;
      y += dx * sin + dy * cos;
      rotation += joint.rotation + own.reduce((sum, tweak) => sum + (tweak.joints[n] ?? 0), 0);
      scaleX *= joint.scaleX;
      scaleY *= joint.scaleY;
    });
    for (const tweak of own) {
      rotation += tweak.turn;
      scaleX *= tweak.size * tweak.width;
      scaleY *= tweak.size;
      alpha *= tweak.alpha;
    }
    if (slot.endsWith('.body')) scaleY *= breath;
    return { slot, drawing, x, y, rotation, scaleX, scaleY, alpha };
  };

  const shown = between(poseOf(from.pose), poseOf(to.pose), t).map(place);
  // Lids go where the head goes.
  const head = shown.find(({ slot }) => slot.endsWith('.head'));
  return shown.flatMap(part => {
    if (!part.slot.endsWith('.lids')) return part.alpha > 0 ? part : [];
    return from.isAsleep ? { ...head!, slot: part.slot, drawing: part.drawing } : [];
  });
}
