/** Poses of a figure, as its sheet shows them, and the way from one to the next. */
import { matrixOf } from '../../../drawing/elements';
import type { Sheet } from '../../../drawing/svg';

/** Lengths are in the sheet's units, angles in degrees clockwise. */
export interface Joint {
  x: number;
  y: number;
  rotation: number;
  scaleX: number;
  scaleY: number;
}

export interface Piece {
  /** What stays the same from pose to pose: `leg.near` is drawn as `leg.near.stand` and `leg.near.sit`. */
  slot: string;
  drawing: string;
  /** From the outermost one inwards: a forearm turns around the elbow, and with the upper arm around the shoulder. */
  joints: readonly Joint[];
}
/** From back to front. */
export type Pose = readonly Piece[];

/** Looks of a part that changes its drawing. */
const looks = /\.(stand|crouch|leap|sit|standby|windup|blow|asleep|open|shut|up|in|out|flat|calm)$/;

/** What a transform does, however it is written. */
export function jointOf(transform: string): Joint {
  const { a, b, c, d, tx, ty } = matrixOf(transform);
  // Editors round; lengths and angles are to come out as they were.
  const exact = (n: number): number => Number(n.toFixed(4));
  // As it is told, if possible: an elbow may turn more than half way round.
  const told = Array.from(transform.matchAll(/rotate\(([^\s,)]+)/g), ([, angle]) => parseFloat(angle!));
  for (const rotation of [told.reduce((sum, angle) => sum + angle, 0), (Math.atan2(b, a) * 180) / Math.PI]) {
    const { a: cos, b: sin } = matrixOf(`rotate(${rotation})`);
    if (Math.max(Math.abs(a * sin - b * cos), Math.abs(c * cos + d * sin)) > 1e-4) continue;
    return {
      x: exact(tx),
      y: exact(ty),
      rotation: exact(rotation),
      scaleX: exact(a * cos + b * sin),
      scaleY: exact(d * cos - c * sin),
    };
  }
  throw new Error(`transform="${transform}" slants. Parts of figures can be turned, and stretched before that.`);
}

export function readPose(sheet: Sheet, id: string): Pose {
  const count = new Map<string, int>();
  return sheet.in(id, () =>
    sheet.uses(id).map(({ id: drawing, transforms, opacity }) => {
      if (!drawing)
        throw new Error(
          'poses only place what is drawn elsewhere. Move the path into a part, like a hat into the head.',
        );
      if (opacity !== 1) throw new Error(`poses do not fade "${drawing}". Fade what is drawn in it.`);
      const name = drawing.replace(looks, '');
      const nth = (count.get(name) ?? 0) + 1;
      count.set(name, nth);
      return {
        slot: nth > 1 ? `${name}.${nth}` : name,
        drawing,
        joints: (transforms.length ? transforms : ['']).map(jointOf),
      };
    }),
  );
}

const mix = (from: number, to: number, t: number): number => from + (to - from) * t;

function mixJoints(from: Joint, to: Joint, t: number, isRoot: boolean): Joint {
  // Limbs turn the short way; elbows never turn inside out.
  const turn = to.rotation - from.rotation;
  const way = isRoot ? turn - 360 * Math.round(turn / 360) : turn;
  return {
    x: mix(from.x, to.x, t),
    y: mix(from.y, to.y, t),
    rotation: from.rotation + way * t,
    scaleX: mix(from.scaleX, to.scaleX, t),
    scaleY: mix(from.scaleY, to.scaleY, t),
  };
}

/** On the way between two poses everybody has the pieces, and the order, of the one that is nearer. */
export function between(from: Pose, to: Pose, t: number): Pose {
  if (t === 0 || from === to) return from;
  if (t === 1) return to;
  const [near, far] = t < 0.5 ? [from, to] : [to, from];
  return near.map(piece => {
    const other = far.find(({ slot }) => slot === piece.slot);
    if (!other || other.joints.length !== piece.joints.length) return piece;
    const [a, b] = near === from ? [piece, other] : [other, piece];
    return { ...piece, joints: a.joints.map((joint, i) => mixJoints(joint, b.joints[i]!, t, i === 0)) };
  });
}

/**
 * The slots of all poses in one order that has each pose's own in it. A slot that comes forward, or goes back, stands there more than
 * once.
 */
export function orderOf(poses: readonly Pose[]): string[] {
  return poses.map(pose => pose.map(({ slot }) => slot)).reduce(weave);
}

/** The shortest order that has both in it. */
function weave(a: readonly string[], b: readonly string[]): string[] {
  const lengths = Array.from({ length: a.length + 1 }, () => Array.from({ length: b.length + 1 }, () => 0));
  for (let i = a.length - 1; i >= 0; i--)
    for (let j = b.length - 1; j >= 0; j--)
      lengths[i]![j] = a[i] === b[j] ? lengths[i + 1]![j + 1]! + 1 : Math.max(lengths[i + 1]![j]!, lengths[i]![j + 1]!);
  const woven: string[] = [];
  let [i, j] = [0, 0];
  while (i < a.length && j < b.length)
    if (a[i] === b[j]) {
      woven.push(a[i++]!);
      j++;
    } else woven.push(lengths[i + 1]![j]! >= lengths[i]![j + 1]! ? a[i++]! : b[j++]!);
  return [...woven, ...a.slice(i), ...b.slice(j)];
}
