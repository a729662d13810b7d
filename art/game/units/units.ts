/** Everybody who fights, as boxes that move. */
import { units as rows } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Placed } from '../../../src/swf/author/Timeline';
import { area, box, colorOf, colors } from '../boxes';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { builds, hitFrameOf, type UnitName } from './build';
import { parts } from './parts';
import { poseAt } from './poses';
import { puppets } from './puppets/puppets';

/** From the feet, while the unit stands upright: where the hips are, and where it holds what. */
const joints: Record<string, readonly [x: number, y: number]> = {
  body: [0, 0],
  skin: [0, -52],
  weapon: [44, -92],
  weapon2: [-30, -92],
};

/** The state that each frame belongs to, with its first frame and its length. */
function statesOf(name: UnitName): { state: string; first: int; length: int }[] {
  const { labels = {}, frames } = rows[name];
  // Of the two names of the first frame, the second one counts.
  const starts = Object.entries(labels).filter(([label]) => label !== 'stand');
  return starts.map(([state, first], i) => ({ state, first, length: (starts[i + 1]?.[1] ?? frames + 1) - first }));
}

const degrees = Math.PI / 180;

const unit =
  (name: UnitName): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const { scale, width, height, hit, range } = builds[name];
      const hitFrame = hitFrameOf(name);
      const { children = {} } = rows[name];
      /** Over the whole height, so that the clip is always as high as the unit. */
      const reach = ([from, to]: readonly [number, number]): Character =>
        area(movie, from * scale, -height * scale, (to - from) * scale, height * scale);
      const looks: Record<string, () => Character> = {
        shadow: () => movie.clip(shadow => shadow.place(shadowOf(movie, width * scale))),
        bodyBox: () => reach([-width / 2, width / 2]),
        hitBox: () => reach(hit),
        rangeBox: () => reach(range),
      };
      const moving = new Map<string, Placed>();
      if (!('skin' in children)) {
        const size = [(-width * scale) / 2, -height * scale, width * scale, height * scale] as const;
        const label = name.replace(/^(HERO\d|CREATURE|BOSS|TOWER|PORTAL)_/, '');
        moving.set('body', clip.place(box(movie, size, colorOf(name.length), { label, size: 9 * scale })));
      }
      for (const [child, kind] of Object.entries(children)) {
        const symbol = typeof kind === 'string' && kind.startsWith('=') ? kind.slice(1) : '';
        const placed = clip.place(symbol ? movie.symbol(symbol as keyof typeof parts) : looks[child]!(), {
          name: child,
        });
        if (symbol) moving.set(child, placed);
      }
      const states = statesOf(name);
      return frame => {
        const { state, first, length } = states.find(({ first, length }) => frame < first + length)!;
        const pose = poseAt(state, (frame - first) / length, (hitFrame - first) / length);
        const angle = Math.round(pose.lean * (scale === 1 ? 0.1 : 1));
        const [sin, cos] = [Math.sin(angle * degrees), Math.cos(angle * degrees)];
        for (const [part, placed] of moving) {
          const [x, y] = joints[part]!;
          placed.change({
            x: Math.round(pose.x + x * cos - y * sin),
            y: Math.round(pose.y + x * sin + y * cos),
            rotation: angle + (part === 'weapon' ? Math.round(pose.weapon) : 0),
          });
        }
      };
    });

const shadowOf = (movie: GameMovie, width: number): Character =>
  movie.shape(pen => pen.fill([colors.ink, 0.35]).ellipse(-width * 0.6, -width * 0.1, width * 1.2, width * 0.2));

/** Above a unit's head, in its units: the game scales the bar. */
const healthBar =
  (name: 'player_hbar_mc' | 'enemy_hbar_mc', color: uint): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(box(movie, [-58, -310, 116, 20], colors.ink));
      clip.place(
        movie.clip(bar => bar.place(box(movie, [0, 0, 108, 12], color))),
        { name: 'bar', x: -54, y: -306 },
      );
    });

const names = Object.keys(rows) as UnitName[];

export const units = {
  ...(Object.fromEntries(names.map(name => [name, unit(name)])) as Pick<Programs, UnitName>),
  ...puppets,
  ...parts,
  player_hbar_mc: healthBar('player_hbar_mc', colors.light),
  enemy_hbar_mc: healthBar('enemy_hbar_mc', colors.thorn),
} satisfies Partial<Programs>;
