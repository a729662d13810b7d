/** What can be owned: classes, looks and weapons, each drawn once and shown in the shop, the army, the loot and the battle. */
import { timelineSymbols } from '../../../src/game/symbols/contract';
import { itemOf, kinds, thrownThings, type ItemKind, type Kind } from '../../../src/game/tables/items';
import type { Character } from '../../../src/swf/author/Character';
import { Sheet } from '../../drawing/svg';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { arrange, type Look } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import { frame, inks, place, writeWide } from '../screens/materials';
import { lookOf, weapons } from '../units/looks';
import { portrait } from '../units/soldiers';
import type { SoldierClass } from '../units/stances';

/** Things to throw, by the names of their symbols: "THROW_01_EGG", and "….icon". */
export const thrown = new Sheet('art/game/units/thrown.svg');
/** The window that soldiers are called from, with its corner at the origin. */
const window = new Sheet('art/game/icons/window.svg');

const classes: readonly SoldierClass[] = [
  'WARRIOR',
  'ARCHER',
  'MAGE',
  'FIGHTER',
  'CAVALRY',
  'SWORDMASTER',
  'THROWER',
  'TANKER',
];

/** How far hats may look out above: there are other things, feet and numbers. */
const HAT = 15;

/** How large a look is shown whose hips are so far below the upper edge: smaller if its hat is high. */
const sizeOf = (look: Character, usual: number, hips: number): number =>
  Math.min(usual, (hips + HAT) / -look.bounds!.top);

function lookIcon(movie: GameMovie, number: int): Character {
  const look = lookOf(movie, 'BODY_SKIN_231', number);
  return movie.clip(clip => clip.place(look, { x: -2, y: 28, scale: sizeOf(look, 0.45, 78) }));
}

/** Item number → its picture, 100 wide and high around its middle. */
function itemIcons(movie: GameMovie): ReadonlyMap<int, Character> {
  const icons = new Map<int, Character>();
  classes.forEach((name, i) => {
    const figure = portrait(movie, name, 1, 1);
    icons.set(
      itemOf('class', i + 1),
      movie.clip(clip => clip.place(figure, { x: i === 7 ? -4 : 0, y: 44, scale: 0.36 })),
    );
  });
  for (const kind of Object.keys(kinds) as ItemKind[]) {
    const { symbols }: Kind = kinds[kind];
    for (let n = 1; symbols && n <= kinds[kind].count; n++) {
      const [symbol] = symbols.split(' ');
      icons.set(itemOf(kind, n), kind === 'look' ? lookIcon(movie, n) : weapons.draw(movie, `${symbol}-${n}.icon`));
    }
  }
  thrownThings.forEach((name, i) => icons.set(itemOf('thrown', i + 1), thrown.draw(movie, `${name}.icon`)));
  return icons;
}

/** The mark of what is chosen, with warm light where the thing lies. */
const chosen: Look = (movie, { width, height }) =>
  movie.clip(clip =>
    clip.place(
      movie.shape(pen => {
        frame(pen, [0, 0, width, height]);
        place(pen, [4, 4, width - 8, height - 8], true);
      }),
    ),
  );

/** A place for a thing: each frame shows another one, above the mark of what is chosen and below texts. Loot without a thing is nothing. */
const shelf =
  (
    name: 'item_list_88' | 'item_purchase_166' | 'slot_item_159',
    { isLoot = false, isCollection = false } = {},
  ): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const layout = placeOf(name);
      const { width, height, originX, originY } = layout;
      const children = timelineSymbols[name].children ?? {};
      const cell = (light: boolean): Character =>
        movie.shape(pen => place(pen, [-originX, -originY, width, height], light));
      const [empty, full] = isLoot ? [movie.shape(() => {}), cell(true)] : [cell(false), null];
      // In a collection it tells that there is more to find.
      const nothing = movie.shape(pen => {
        if (isCollection) writeWide(pen.fill([inks.cream, 0.12]), '?', 0, 21, 56);
      });
      const ground = clip.place(empty);
      arrange(movie, clip, children, layout, { looks: { select: chosen }, only: child => child === 'select' });
      const thing = clip.place(nothing, {
        x: width / 2 - originX,
        y: height / 2 - originY,
        scale: (Math.min(width, height) - 8) / 100,
      });
      arrange(movie, clip, children, layout, { only: child => child !== 'select' });
      let shown = nothing;
      return number => {
        const next = movie.share(itemIcons).get(number) ?? nothing;
        if (next === shown) return;
        if (full && (next === nothing || shown === nothing)) ground.replace(next === nothing ? empty : full);
        thing.replace(next);
        shown = next;
      };
    });

/** Light of seven colours, so that neighbours are told apart before their faces are seen. */
const GLASSES = 7;

/** How large soldiers are at their windows, and where their hips are. */
const BUST = 0.3;
const SILL = 57;

/** A soldier at his window, with his price on the sill. */
const unitIcon: Program = movie =>
  movie.clipOf('unit_skin_ico_109', clip => {
    const empty = window.draw(movie, 'empty');
    const frame = clip.place(empty);
    const nothing = movie.shape(() => {});
    const glass = clip.place(nothing);
    const soldier = clip.place(nothing, { x: 42, y: SILL, scale: BUST });
    const sill = clip.place(nothing);
    const plate = clip.place(nothing);
    arrange(movie, clip, timelineSymbols.unit_skin_ico_109.children!, placeOf('unit_skin_ico_109'));
    return at => {
      const skin = at - 1;
      if (skin === 0) return;
      glass.replace(window.draw(movie, `glass-${(skin % GLASSES) + 1}`));
      const look = lookOf(movie, 'BODY_SKIN_231', skin);
      soldier.replace(look).change({ scale: sizeOf(look, BUST, SILL) });
      if (skin > 1) return;
      frame.replace(window.draw(movie, 'frame'));
      sill.replace(window.draw(movie, 'sill'));
      plate.replace(window.draw(movie, 'price'));
    };
  });

export const items = {
  item_list_88: shelf('item_list_88', { isLoot: true }),
  item_purchase_166: shelf('item_purchase_166'),
  slot_item_159: shelf('slot_item_159', { isCollection: true }),
  unit_skin_ico_109: unitIcon,
} satisfies Partial<Programs>;
