/** Figures that are not dressed by the player: parts and key poses from a sheet, moved by keys. */
import { units as rows } from '../../../../src/game/symbols/contract';
import type { Placed } from '../../../../src/swf/author/Timeline';
import type { Sheet } from '../../../drawing/svg';
import { area, colors } from '../../boxes';
import type { Program } from '../../GameMovie';
import { builds, type UnitName } from '../build';
import { act, type Key, type Shown } from './acting';
import { orderOf, readPose, type Pose } from './poses';

export interface Puppet {
  sheet: Sheet;
  /** The clip's units in one of the sheet's. */
  scale?: number;
  /** Half the width of what it stands on, in the sheet's units. */
  shadow: number;
  /** By state. */
  acts: Readonly<Record<string, readonly Key[]>>;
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

export const puppet =
  (name: UnitName, { sheet, scale = 1, shadow, acts }: Puppet): Program =>
  movie => {
    const poses = new Map<string, Pose>();
    for (const { pose = '' } of Object.values(acts).flat())
      if (!poses.has(pose)) poses.set(pose, withLids(sheet, name, readPose(sheet, pose ? `${name}.${pose}` : name)));
    const order = orderOf([...poses.values()]);
    /** Of the two names of the first frame, the second one counts. */
    const starts = Object.entries(rows[name].labels!).reverse();

    return movie.clipOf(name, clip => {
      const width = shadow * scale;
      const ground = movie.shape(pen =>
        pen.fill([colors.ink, 0.35]).ellipse(-width, -width / 12, width * 2, width / 6),
      );
      clip.place(
        movie.clip(inner => inner.place(ground)),
        { name: 'shadow' },
      );
      const { scale: units, width: body, height, hit, range } = builds[name];
      const boxes = { bodyBox: [-body / 2, body / 2], hitBox: hit, rangeBox: range } as const;
      // All are as high as the unit, so that the clip always is.
      Object.entries(boxes).forEach(([box, [from, to]], i) =>
        clip.place(area(movie, from * units, -height * units, (to - from) * units, height * units), {
          name: box,
          depth: order.length + 2 + i,
        }),
      );

      const stage = new Map<int, { placed: Placed; drawing: string; look: string }>();
      /** Whole units and degrees keep the movie small. */
      const show = (depth: int, part: Shown): void => {
        const look = {
          x: round(part.x * scale, Math.min(1, scale)),
          y: round(part.y * scale, Math.min(1, scale)),
          rotation: Math.round(part.rotation) % 360,
          scaleX: round(part.scaleX * scale, 0.01),
          scaleY: round(part.scaleY * scale, 0.01),
          alpha: round(part.alpha, 0.05),
        };
        const text = JSON.stringify(look);
        const current = stage.get(depth);
        if (!current) {
          const placed = clip.place(sheet.draw(movie, part.drawing), { ...look, depth });
          stage.set(depth, { placed, drawing: part.drawing, look: text });
          return;
        }
        if (current.drawing !== part.drawing) current.placed.replace(sheet.draw(movie, part.drawing));
        if (current.look !== text) current.placed.change(look);
        Object.assign(current, { drawing: part.drawing, look: text });
      };

      return frame => {
        const [state, first] = starts.find(([, start]) => start <= frame)!;
        const keys = acts[state];
        if (!keys) throw new Error(`${name} has no acting for "${state}".`);
        const used = new Set<int>();
        let at = 0;
        for (const part of act(look => poses.get(look ?? '')!, keys, frame - first)) {
          at = order.indexOf(part.slot, at) + 1;
          show(at + 1, part);
          used.add(at + 1);
        }
        for (const [depth, { placed }] of stage)
          if (!used.has(depth)) {
            placed.remove();
            stage.delete(depth);
          }
      };
    });
  };
