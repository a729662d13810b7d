/** What can be owned: classes, looks and weapons, each drawn once and shown in the shop, the army, the loot and the battle. */
import { timelineSymbols } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import { Sheet } from '../../drawing/svg';
import { colors } from '../boxes';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { arrange, type Look } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import { lookOf, weapons } from '../units/looks';
import { portrait } from '../units/soldiers';
import type { SoldierClass } from '../units/stances';
import thrownSource from '../units/thrown.svg?raw';
import placeSource from './places.svg?raw';

/** Things to throw, by the names of their symbols: "THROW_01_EGG", and "….icon". */
export const thrown = new Sheet(thrownSource);
/** The places that things lie on, with their corner at the origin. */
const places = new Sheet(placeSource);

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
const families = {
  81: 'WEAPON_SWORD_228',
  101: 'WEAPON_2HSWORD_234',
  121: 'WEAPON_SPEAR_237',
  141: 'WEAPON_BOW_279',
  161: 'WEAPON_STAFF_283',
  181: 'WEAPON_RIGHT_HAND_245',
  201: 'WEAPON_GUN_272',
};
const SKINS = 21;

/** Item number → its picture, 100 wide and high around its middle. Hats may look out above. */
export function itemIcons(movie: GameMovie): ReadonlyMap<int, Character> {
  const icons = new Map<int, Character>();
  classes.forEach((name, i) => {
    const figure = portrait(movie, name, 1, 1);
    icons.set(
      i + 2,
      movie.clip(clip => clip.place(figure, { x: i === 7 ? -4 : 0, y: 44, scale: 0.36 })),
    );
  });
  for (let skin = 1; skin <= timelineSymbols.BODY_SKIN_231.frames; skin++) {
    const look = lookOf(movie, 'BODY_SKIN_231', skin);
    icons.set(
      SKINS + skin - 1,
      movie.clip(clip => clip.place(look, { x: -2, y: 28, scale: 0.45 })),
    );
  }
  for (const [first, family] of Object.entries(families))
    for (let i = 0; i < timelineSymbols.WEAPON_SWORD_228.frames; i++)
      icons.set(Number(first) + i, weapons.draw(movie, `${family}-${i + 1}.icon`));
  thrown.names
    .filter(name => name.endsWith('.icon'))
    .forEach((name, i) => icons.set(221 + i, thrown.draw(movie, name)));
  return icons;
}

interface Shelf {
  /** What an empty place looks like, and one with a thing. */
  empty: string;
  full?: string;
  looks?: Readonly<Record<string, Look>>;
}

/** A place for a thing: each frame shows another one, above the mark of what is chosen and below texts. */
const shelf =
  (name: 'item_list_88' | 'item_purchase_166' | 'slot_item_159', { empty, full = empty, looks }: Shelf): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const layout = placeOf(name);
      const { width, height, originX, originY } = layout;
      const children = timelineSymbols[name].children ?? {};
      const nothing = movie.shape(() => {});
      const ground = clip.place(places.draw(movie, empty), { x: -originX, y: -originY });
      arrange(movie, clip, children, layout, { looks, only: child => child === 'select' });
      const thing = clip.place(nothing, {
        x: width / 2 - originX,
        y: height / 2 - originY,
        scale: (Math.min(width, height) - 8) / 100,
      });
      arrange(movie, clip, children, layout, { looks, only: child => child !== 'select' });
      let shown = nothing;
      return frame => {
        const next = movie.share(itemIcons).get(frame) ?? nothing;
        if (next === shown) return;
        if (full !== empty && (next === nothing) !== (shown === nothing))
          ground.replace(places.draw(movie, next === nothing ? empty : full));
        thing.replace(next);
        shown = next;
      };
    });

/** The price of a soldier, dark on a lit plate. */
const price: Look = (movie, { width, height, letters }) =>
  movie.textField({
    width,
    height,
    font: movie.wide,
    size: letters!.size,
    align: letters!.align,
    color: colors.ink,
    isHTML: true,
  });

/** Light of seven colours, so that neighbours are told apart before their faces are seen. */
const GLASSES = 7;

/** A soldier at his window, with his price on the sill. */
const unitIcon: Program = movie =>
  movie.clipOf('unit_skin_ico_109', clip => {
    const empty = places.draw(movie, 'unit-empty');
    const frame = clip.place(empty);
    const nothing = movie.shape(() => {});
    const glass = clip.place(nothing);
    const soldier = clip.place(nothing, { x: 42, y: 57, scale: 0.34 });
    const sill = clip.place(nothing);
    const plate = clip.place(nothing);
    arrange(movie, clip, timelineSymbols.unit_skin_ico_109.children!, placeOf('unit_skin_ico_109'), {
      looks: { manacost: price },
    });
    return at => {
      const skin = at - 1;
      if (skin === 0) return;
      glass.replace(places.draw(movie, `unit-glass-${(skin % GLASSES) + 1}`));
      soldier.replace(lookOf(movie, 'BODY_SKIN_231', skin));
      if (skin > 1) return;
      frame.replace(places.draw(movie, 'unit-frame'));
      sill.replace(places.draw(movie, 'unit-sill'));
      plate.replace(places.draw(movie, 'unit-price'));
    };
  });

/** Warm light and a golden frame. */
const chosen: Look = movie => movie.clip(clip => clip.place(places.draw(movie, 'shop-chosen'), { x: 4, y: 4 }));

export const items = {
  item_list_88: shelf('item_list_88', { empty: 'loot-empty', full: 'loot' }),
  item_purchase_166: shelf('item_purchase_166', { empty: 'shop', looks: { select: chosen } }),
  slot_item_159: shelf('slot_item_159', { empty: 'army' }),
  unit_skin_ico_109: unitIcon,
} satisfies Partial<Programs>;
