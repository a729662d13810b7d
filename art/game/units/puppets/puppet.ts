/** Figures that the player doesn't dress: parts and key poses from a sheet, moved by keys. */
import type { Character } from '../../../../src/swf/author/Character';
import type { Look } from '../../../../src/swf/author/placement';
import type { Sheet } from '../../../drawing/svg';
import type { GameMovie, Program } from '../../GameMovie';
import type { UnitName } from '../build';
import { withBursts, type Burst } from '../bursts';
import { unit, type Figure } from '../rig';
import { act, type Key } from './acting';
import { orderOf, readPose, type Pose } from './poses';

export interface Puppet {
  sheet: Sheet;
  /** The clip's units in one of the sheet's. */
  scale?: number;
  /** The width of what it stands on, in the sheet's units. */
  shadow: number;
  /** By state. */
  acts: Readonly<Record<string, readonly Key[]>>;
  bursts?: readonly Burst[];
}

/** The pose with closed lids right above its head; they only show while the figure sleeps. */
function withLids(sheet: Sheet, name: string, pose: Pose): Pose {
  const lids = `${name}.lids`;
  if (!sheet.names.includes(lids) || pose.some(({ slot }) => slot === lids)) return pose;
  return pose.flatMap(piece =>
    piece.slot === `${name}.head` ? [piece, { ...piece, slot: lids, drawing: lids }] : piece,
  );
}

const round = (value: number, step: number): number => Math.round(value / step) * step;

/** The figure by itself. `name` is what its sheet calls the pose in which it stands. */
export const figureOf =
  (name: string, { sheet, scale = 1, shadow, acts }: Puppet) =>
  (movie: GameMovie): Figure => {
    const poses = new Map<string, Pose>();
    for (const { pose = '' } of Object.values(acts).flat()) {
      if (poses.has(pose)) continue;
      const drawing = pose ? `${name}.${pose}` : name;
      sheet.checkOrigin(drawing);
      poses.set(pose, withLids(sheet, name, readPose(sheet, drawing)));
    }
    const order = orderOf([...poses.values()]);

    // Each place in the order has a part for each drawing that is ever seen there, such as legs that stand and legs that sit.
    const parts: Record<string, Character> = {};
    const partOf = (depth: int, drawing: string): string => `${depth} ${drawing}`;
    order.forEach((slot, depth) => {
      for (const piece of [...poses.values()].flat())
        if (piece.slot === slot) parts[partOf(depth, piece.drawing)] ??= sheet.draw(movie, piece.drawing);
    });

    return {
      parts,
      shadow: shadow * scale,
      places({ state, frame }) {
        const places: Record<string, Look> = {};
        let depth = -1;
        for (const part of act(look => poses.get(look ?? '')!, acts[state]!, frame)) {
          depth = order.indexOf(part.slot, depth + 1);
          // Whole units and degrees repeat, which keeps the movie small.
          places[partOf(depth, part.drawing)] = {
            x: round(part.x * scale, Math.min(1, scale)),
            y: round(part.y * scale, Math.min(1, scale)),
            rotation: Math.round(part.rotation) % 360,
            scaleX: round(part.scaleX * scale, 0.01),
            scaleY: round(part.scaleY * scale, 0.01),
            alpha: round(part.alpha, 0.05),
          };
        }
        return places;
      },
    };
  };

export const puppet = (name: UnitName, made: Puppet): Program =>
  unit(name, movie => withBursts(movie, figureOf(name, made)(movie), made.bursts));
