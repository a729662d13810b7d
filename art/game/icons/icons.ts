/** What can be owned, learnt and earned, in the sizes that menus need. */
import { timelineSymbols } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import { box, colorOf, colors } from '../boxes';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { arrange } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import { items } from './items';

/** Icons are 100 wide and high around their middle. */
const SIZE = 100;
const icon = (movie: GameMovie, label: string, color: uint): Character =>
  box(movie, [-SIZE / 2, -SIZE / 2, SIZE, SIZE], color, { label, size: Math.min(32, 130 / label.length) });

/** The frame with a label → its picture. */
const labelled =
  (labels: Readonly<Record<string, int>> = {}) =>
  (movie: GameMovie): ReadonlyMap<int, Character> =>
    new Map(Object.entries(labels).map(([label, frame]) => [frame, icon(movie, label, colorOf(frame))]));
const spellIcons = labelled(timelineSymbols.spell_list_154.labels);
const boostIcons = labelled(timelineSymbols.boost_list_156.labels);

/** A place for a thing: each frame shows another one, above the mark of what is chosen and below texts. */
function shelf(name: keyof typeof timelineSymbols, icons: (movie: GameMovie) => ReadonlyMap<int, Character>): Program {
  return movie =>
    movie.clipOf(name, clip => {
      const place = placeOf(name);
      const { width, height, originX, originY } = place;
      const children = timelineSymbols[name].children ?? {};
      arrange(movie, clip, children, place, { only: child => child === 'select' });
      clip.place(box(movie, [-originX, -originY, width, height], colors.ink));
      const empty = movie.shape(() => {});
      const thing = clip.place(empty, {
        x: width / 2 - originX,
        y: height / 2 - originY,
        scale: (Math.min(width, height) - 12) / SIZE,
      });
      arrange(movie, clip, children, place, { only: child => child !== 'select' });
      let shown = empty;
      return frame => {
        const next = movie.share(icons).get(frame) ?? empty;
        if (next !== shown) thing.replace(next);
        shown = next;
      };
    });
}

/** Not earned, earned, new. */
function badge(number: int): Program {
  const name = `achive_${`${number}`.padStart(2, '0')}_${118 + number}` as 'achive_01_119';
  return movie =>
    movie.clipOf(name, clip => {
      const { width, height, originX } = placeOf(name);
      const looks = [colors.ink, colors.wood, colors.light].map((color, i) =>
        box(movie, [-originX, 0, width, height], color, { label: `${number}${i === 2 ? '!' : ''}`, ink: colors.cream }),
      );
      const placed = clip.place(looks[0]!);
      return frame => frame > 1 && placed.replace(looks[frame - 1]!);
    });
}

/** Lights in a row, as many as the frame before has. */
const lights =
  (name: 'star_level_155' | 'rank_star_level_143', count: int): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const { width, height } = placeOf(name);
      const step = width / count;
      const light = (color: uint) =>
        movie.shape(pen => pen.fill(color).circle(step / 2, height / 2, Math.min(step, height) * 0.4));
      const [dark, bright] = [light(colors.ink), light(colors.light)];
      const row = Array.from({ length: count }, (_, i) => clip.place(dark, { x: i * step }));
      return frame => frame > 1 && row[frame - 2]!.replace(bright);
    });

export const icons = {
  ...items,
  spell_ico_106: shelf('spell_ico_106', spellIcons),
  spell_list_154: shelf('spell_list_154', spellIcons),
  boost_list_156: shelf('boost_list_156', boostIcons),
  star_level_155: lights('star_level_155', 3),
  rank_star_level_143: lights('rank_star_level_143', 7),
  achive_01_119: badge(1),
  achive_02_120: badge(2),
  achive_03_121: badge(3),
  achive_04_122: badge(4),
  achive_05_123: badge(5),
  achive_06_124: badge(6),
  achive_07_125: badge(7),
  achive_08_126: badge(8),
  achive_09_127: badge(9),
  achive_10_128: badge(10),
} satisfies Partial<Programs>;
