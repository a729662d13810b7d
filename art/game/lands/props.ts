/** The drawings that the lands are made of, and how each ground is furnished. */
import type { landNames } from '../../../src/game/symbols/contract';
import { Sheet } from '../../drawing/svg';

export const sheets = {
  jungle: new Sheet('art/game/lands/jungle.svg'),
  jungle2: new Sheet('art/game/lands/jungle2.svg'),
  snow: new Sheet('art/game/lands/snow.svg'),
  snow2: new Sheet('art/game/lands/snow2.svg'),
  color: new Sheet('art/game/lands/color.svg'),
  color2: new Sheet('art/game/lands/color2.svg'),
  final: new Sheet('art/game/lands/final.svg'),
};
export type SheetName = keyof typeof sheets;

/** A drawing that stands on the ground: its sheet, its name, and how large it is. Mirrored with a negative width. */
export type Prop = readonly [sheet: SheetName, id: string, scale: number, mirrored?: boolean];

const tree: Prop = ['jungle', 'jungle_tree', 1];
const fern = (scale: number): Prop => ['jungle', 'fern', scale];
const palm = (scale: number, mirrored = false): Prop => ['jungle2', 'jungle_palm', scale, mirrored];
const fir = (scale: number): Prop => ['snow', 'fir_near', scale];
const frozenThorns = (scale: number, mirrored = false): Prop => ['snow', 'ice_thorns', scale, mirrored];
const stone = (scale: number): Prop => ['snow2', 'snow_stone', scale];
const card = (scale: number): Prop => ['color', 'paper_tree', scale];
const redCard = (scale: number): Prop => ['color', 'paper_tree_red', scale];

/**
 * What stands together, in groups of two to four with free field between them; each thing is so many pixels from the middle of its
 * group.
 */
export type Group = readonly (readonly [dx: number, prop: Prop])[];
const hut: Group = [
  [0, ['jungle2', 'jungle_hut', 1.1]],
  [-84, palm(0.9)],
  [70, fern(0.9)],
];
const gate: Group = [
  [0, ['jungle2', 'jungle_gate', 1.05]],
  [-92, fern(1.1)],
  [96, palm(1)],
];
const cabin: Group = [
  [0, ['snow2', 'snow_cabin', 1.1]],
  [-96, fir(1.1)],
  [88, fir(1.5)],
];
const graves: Group = [
  [-60, stone(0.9)],
  [0, stone(1.1)],
  [54, stone(0.8)],
];
const firs: Group = [
  [-50, fir(1.05)],
  [4, fir(1.6)],
  [58, fir(1)],
];

type Ground = Exclude<(typeof landNames)[number], `${string}a`>;
export const groups: Record<Ground, readonly Group[]> = {
  jungle01: [
    [
      [0, palm(1.1)],
      [44, fern(1.1)],
      [98, fern(0.7)],
    ],
    [
      [0, tree],
      [-96, fern(0.8)],
      [-62, fern(1.2)],
      [84, fern(1)],
    ],
  ],
  jungle02: [
    gate,
    [
      [0, palm(1.2)],
      [48, palm(0.8, true)],
      [92, fern(0.9)],
    ],
  ],
  jungle03: [
    hut,
    [
      [0, palm(1.15)],
      [60, fern(1)],
    ],
    [
      [0, ['jungle2', 'jungle_hut', 0.85]],
      [64, palm(1, true)],
    ],
  ],
  jungle04: [
    gate,
    hut,
    [
      [0, tree],
      [74, fern(1.2)],
    ],
  ],
  snow01: [
    firs,
    [
      [0, frozenThorns(0.9)],
      [56, fir(1.05)],
    ],
    [
      [0, frozenThorns(0.7, true)],
      [-60, fir(1.5)],
    ],
  ],
  snow02: [cabin, firs],
  snow03: [
    graves,
    [
      [0, fir(1.4)],
      [60, frozenThorns(0.8)],
    ],
  ],
  snow04: [
    cabin,
    graves,
    [
      [0, fir(1.5)],
      [52, fir(1)],
    ],
  ],
  color01: [
    [
      [-40, card(1.1)],
      [10, redCard(0.8)],
    ],
    [
      [0, redCard(1.15)],
      [-44, card(0.9)],
    ],
  ],
  color02: [
    [
      [0, ['color2', 'color_stall', 1.1]],
      [-96, redCard(1)],
    ],
    [
      [0, ['color2', 'color_stall', 0.95]],
      [92, card(1.1)],
    ],
  ],
  color03: [
    [
      [0, ['color2', 'color_flat', 1.1]],
      [88, ['color2', 'color_flat', 0.8]],
    ],
    [
      [0, ['color2', 'color_flat', 1.3, true]],
      [-96, card(0.8)],
    ],
  ],
  final: [
    [
      [0, ['final', 'banner', 1.05]],
      [70, ['final', 'final_wheel', 1]],
    ],
    [
      [0, ['final', 'final_sword', 1]],
      [-66, ['final', 'banner', 0.9, true]],
    ],
  ],
};

/** On every post hangs a lamp. */
export const posts: Record<string, Prop> = {
  jungle: ['jungle', 'jungle_post', 1],
  snow: ['snow', 'snow_post', 1],
  color: ['color', 'color_post', 1],
  final: ['final', 'final_post', 1],
};
