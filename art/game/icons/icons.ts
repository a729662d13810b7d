/** What can be owned, learnt and earned, in the sizes that menus need. */
import { ColorTransform } from '../../../src/core/geom/ColorTransform';
import { badges, timelineSymbols } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear } from '../../../src/swf/author/styles';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { arrange } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import { place, rounded, type Box } from '../screens/materials';
import { write } from '../screens/words';
import { items } from './items';
import { iconSheet } from './sheet';

/** Icons are 100 wide and high around their middle. */
const SIZE = 100;

/** The frame with a label → its picture. */
const labelled =
  (labels: Readonly<Record<string, int>> = {}) =>
  (movie: GameMovie): ReadonlyMap<int, Character> =>
    new Map(Object.entries(labels).map(([label, frame]) => [frame, iconSheet.draw(movie, label)]));
const spellIcons = labelled({ locked: 1, ...timelineSymbols.spell_list_154.labels });
const boostIcons = (movie: GameMovie): ReadonlyMap<int, Character> =>
  new Map(
    ['attack', 'defense', 'mana'].map((name, i) => [
      i + 2,
      movie.clip(clip => {
        clip.place(iconSheet.draw(movie, name));
        write(movie, clip, ['Strength', 'Defense', 'Mana'][i]!, { x: 0, y: 74, size: 22, isCentered: true });
      }),
    ]),
  );

interface Shelf {
  icons: (movie: GameMovie) => ReadonlyMap<int, Character>;
  /** What the icon stands in, and what covers its lower end. */
  behind?: (pen: Outline, box: Box) => void;
  inFront?: (pen: Outline, box: Box) => void;
  /** The middle of the icon, from the corner, and its size. */
  at: readonly [x: number, y: number, size: number];
}

/** A place for an icon: each frame shows another one, below the children. */
function shelf(name: keyof typeof timelineSymbols, { icons, behind, inFront, at: [x, y, size] }: Shelf): Program {
  return movie =>
    movie.clipOf(name, clip => {
      const place = placeOf(name);
      const box = [0, 0, place.width, place.height] as const;
      if (behind) clip.place(movie.shape(pen => behind(pen, box)));
      const empty = movie.shape(() => {});
      const thing = clip.place(empty, { x, y, scale: size / SIZE });
      if (inFront) clip.place(movie.shape(pen => inFront(pen, box)));
      arrange(movie, clip, timelineSymbols[name].children ?? {}, place);
      let shown = empty;
      return frame => {
        const next = movie.share(icons).get(frame) ?? empty;
        if (next !== shown) thing.replace(next);
        shown = next;
      };
    });
}

/** The price in mana, on brass. */
const price = (pen: Outline, x: number, y: number, width: number, height: number): void =>
  rounded(pen.fill(linear([0xfffbe6, 0xffcf6c], [0, y], [0, y + height])), [x, y, width, height], 7);

/** What has not been earned is a shadow on the cloth. */
const faded = new ColorTransform(0, 0, 0, 1, 0x8d, 0x7c, 0xc0, 0);

/** Not earned, earned, new: each award with a sign of its own. */
const badge =
  (name: (typeof badges)[number], i: int): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const sign = iconSheet.draw(movie, `achievement.sign${i + 1}`);
      const states = [0, 1, 2].map(state =>
        movie.clip(cloth => {
          cloth.place(iconSheet.draw(movie, `achievement${state}`));
          cloth.place(sign, { y: -7, scale: 1.18, ...(state === 0 && { color: faded }) });
          if (state === 0) cloth.place(iconSheet.draw(movie, 'achievement0.thorn'));
        }),
      );
      const placed = clip.place(states[0]!, { y: 62, scale: 0.95 });
      return frame => frame > 1 && placed.replace(states[frame - 1]!);
    });

const levels: Program = movie =>
  movie.clipOf('star_level_155', clip => {
    const { width, height } = placeOf('star_level_155');
    const row = clip.place(iconSheet.draw(movie, 'level0'), { x: width / 2, y: height / 2, scale: 1.25 });
    return frame => frame > 1 && row.replace(iconSheet.draw(movie, `level${frame - 1}`));
  });

/** How hard a quest is; the coin stands before what it pays. Until one is chosen, the shield is empty. */
const ranks: Program = movie =>
  movie.clipOf('rank_star_level_143', clip => {
    const { width, height } = placeOf('rank_star_level_143');
    const shield = clip.place(iconSheet.draw(movie, 'rank0'), { x: width / 2, y: height / 2 });
    clip.place(iconSheet.draw(movie, 'coin'), { x: 114, y: 54, scale: 0.444 });
    return frame => frame > 1 && shield.replace(iconSheet.draw(movie, `rank${frame - 1}`));
  });

const slot = (pen: Outline, box: Box): void => place(pen, box);

export const icons = {
  ...items,
  spell_ico_106: shelf('spell_ico_106', {
    icons: spellIcons,
    inFront: (pen, [x, y]) => price(pen, x + 30, y + 46, 38, 22),
    at: [34, 34, 58],
  }),
  spell_list_154: shelf('spell_list_154', { icons: spellIcons, behind: slot, at: [43, 44, 66] }),
  boost_list_156: shelf('boost_list_156', { icons: boostIcons, behind: slot, at: [75, 38, 66] }),
  star_level_155: levels,
  rank_star_level_143: ranks,
  ...(Object.fromEntries(badges.map((name, i) => [name, badge(name, i)])) as Record<(typeof badges)[number], Program>),
} satisfies Partial<Programs>;
