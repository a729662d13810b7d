/** A battle's world: bank, props, path and what lies below it, with thorns in front. */
import type { landNames } from '../../../src/game/symbols/contract';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear } from '../../../src/swf/author/styles';
import type { Timeline } from '../../../src/swf/author/Timeline';
import type { GameMovie, Program } from '../GameMovie';
import { groundAt, WIDTH } from './grounds';
import { groups, posts, sheets, type Prop } from './props';

type LandName = (typeof landNames)[number];
type Kind = 'jungle' | 'snow' | 'color' | 'final';

const HEIGHT = 470;
/** One shape becomes one texture, and phones have no textures of 3000 pixels. */
const SECTION = 600;
/** The ground goes on for so much beyond both ends of the field. */
const BEYOND = 4;
const BRIAR = 350;
/** Where the drawing of the leaves has room for a trunk. */
const TREE_IN_CANOPY = 636;
const black = 0x15122a;

interface Soil {
  bank: uint;
  path: readonly [light: uint, dark: uint];
  front: readonly [uint, uint, uint];
  pebble: uint;
  /** What grows or hangs at the edge of the path: its colour, and how far it reaches up or down. */
  edge: readonly [color: uint, height: number];
}

const soils: Record<Kind, Soil> = {
  jungle: {
    bank: 0x5f9273,
    path: [0xb0a476, 0x857e5e],
    front: [0x2f6456, 0x1f4a50, 0x1d3450],
    pebble: 0xd3c792,
    edge: [0x2f6456, -9],
  },
  snow: {
    bank: 0x8fb0d8,
    path: [0xa6bede, 0x86a4d0],
    front: [0x5479b4, 0x34548f, 0x293a76],
    pebble: 0xc6d6ea,
    edge: [0xc3d7ea, 16],
  },
  color: {
    bank: 0x5aa396,
    path: [0xe6bd8c, 0xcb966e],
    front: [0x4a9a90, 0x2f7480, 0x28506a],
    pebble: 0xf6d9a8,
    edge: [0x4a9a90, -8],
  },
  final: {
    bank: 0x84405c,
    path: [0xc07a66, 0x7c4652],
    front: [0x5a2a50, 0x3d2050, 0x33204f],
    pebble: 0xe8a080,
    edge: [0x4c2348, -8],
  },
};

/** A number from 0 up to 1 that is always the same for the same place. */
const noise = (n: number): number => {
  const value = Math.sin(n * 127.1 + 11.7) * 43758.5453;
  return value - Math.floor(value);
};

/** Fills from a line down to the lower edge. */
function under(pen: Outline, left: number, right: number, y: (x: number) => number, step = 15): void {
  const top: [number, number][] = [];
  for (let x = left; x < right; x += step) top.push([x, y(x)]);
  pen.polygon([left, HEIGHT], ...top, [right, y(right)], [right, HEIGHT]);
}

function front(
  pen: Outline,
  land: LandName,
  { path, front: soil, pebble, edge }: Soil,
  begin: number,
  end: number,
): void {
  // At the seams each fill goes a pixel further than the one below, which would shine through.
  const [left, right] = [begin - 2, end + 1];
  const y = (x: number): number => groundAt(land, x);
  pen.fill(linear(path, [0, 358], [0, 392]));
  under(pen, left, right, x => y(x) - 7);
  pen.fill([pebble, 0.8]);
  for (let x = left + 20; x < right - 20; x += 24 + 30 * noise(x))
    pen.ellipse(x, y(x) - 4 + 9 * noise(x + 5), 6 + 9 * noise(x + 1), 1.6 + noise(x + 2));
  pen.fill(linear(soil, [0, 380], [0, HEIGHT]));
  under(pen, left - 1, right + 1, x => y(x) + 10 + 2 * Math.sin(x / 23));
  const [color, height] = edge;
  pen.fill(color);
  for (let x = left + 4; x < right - 8; x += height < 0 ? 9 + 14 * noise(x) : 22 + 46 * noise(x)) {
    const foot = y(x) + 11;
    const width = 2 + 2 * noise(x + 3);
    pen.polygon([x, foot], [x + width, foot + height * (0.5 + 0.6 * noise(x + 4))], [x + 2 * width, foot]);
  }
  // Large and pale, so that nobody looks there during a battle.
  for (let x = left + 60; x < right - 90; x += 150 + 60 * noise(x + 6)) {
    const [at, size] = [412 + 18 * noise(x + 7), 22 + 16 * noise(x + 8)];
    pen.fill([pebble, 0.09]);
    pen.polygon(
      [x, at + size * 0.7],
      [x + size * 0.2, at],
      [x + size * 1.2, at - 5],
      [x + size * 1.9, at + size * 0.2],
      [x + size * 1.6, at + size],
    );
  }
  pen.fill(black).rect(left - 2, 462, right - left + 4, HEIGHT - 462);
}

function stand(movie: GameMovie, clip: Timeline, land: LandName, x: number, prop: Prop): void {
  const [sheet, id, scale, mirrored] = prop;
  clip.place(sheets[sheet].draw(movie, id), {
    x,
    y: groundAt(land, x) - 5,
    scale,
    ...(mirrored ? { scaleX: -1 } : {}),
  });
  // Its trunk goes on above the picture, and leaves hang down around it.
  if (id === 'jungle_tree') clip.place(sheets.jungle.draw(movie, 'jungle_canopy'), { x: x - TREE_IN_CANOPY });
}

/** Lands with an "a" show the same things in another order, every third group gives way to thorns. */
export const ground =
  (land: LandName): Program =>
  movie => {
    const isOther = land.endsWith('a');
    const name = (isOther ? land.slice(0, -1) : land) as keyof typeof groups;
    const kind = /^[a-z]+/.exec(land)![0] as Kind;
    const soil = soils[kind];
    const choice = isOther ? [...groups[name]].reverse() : groups[name];
    return movie.clip(clip => {
      for (let i = 0; i < WIDTH / SECTION; i++) {
        const left = i * SECTION;
        const begin = left || -BEYOND;
        const end = left + SECTION < WIDTH ? left + SECTION : WIDTH + BEYOND;
        const section = movie.clip(part => {
          const bank = (x: number): number => groundAt(land, x) - 12 - 3 * Math.sin(x / 17) * Math.sin(x / 41);
          part.place(movie.shape(pen => under(pen.fill(soil.bank), begin - 1, end, bank)));
          const middle = left + 150 + 120 * noise(i + name.length);
          if (!isOther || i % 3 < 2)
            for (const [dx, prop] of choice[i % choice.length]!) stand(movie, part, land, middle + dx, prop);
          stand(movie, part, land, left + 470 + 60 * noise(i + 3), posts[kind]!);
          part.place(movie.shape(pen => front(pen, land, soil, begin, end)));
        });
        clip.place(section);
      }
      clip.place(
        movie.share(function thorns(all: GameMovie) {
          return all.clip(row => {
            for (let x = -BRIAR / 2, i = 0; x < WIDTH + BEYOND; x += BRIAR, i++)
              row.place(sheets.jungle.draw(all, i % 2 ? 'briars_b' : 'briars_a'), { x, y: 410 });
          });
        }),
      );
    });
  };
