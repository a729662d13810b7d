/** A battle's world: bank, props, path and what lies below it, with thorns in front. */
import type { landNames } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear } from '../../../src/swf/author/styles';
import type { Timeline } from '../../../src/swf/author/Timeline';
import type { GameMovie, Program } from '../GameMovie';
import { groundAt, WIDTH } from './grounds';
import { groups, posts, sheets, type Prop } from './props';
import { noise, soils, under, wider, type Kind, type Soil, type Stretch } from './soils';

type LandName = (typeof landNames)[number];

const HEIGHT = 470;
/** One shape becomes one texture, and phones have no textures of 3000 pixels. */
const SECTION = 600;
/** The ground goes on for so much beyond both ends of the field. */
const BEYOND = 4;
const BRIAR = 350;
/** Where the drawing of the leaves has room for a trunk. */
const TREE_IN_CANOPY = 636;
const black = 0x15122a;

/** The path with what lies on it, and the soil below. */
function front(pen: Outline, { path, marks, front: drawSoil }: Soil, stretch: Stretch): void {
  pen.fill(linear(path, [0, 358], [0, 392]));
  under(pen, wider(stretch, 1), 7);
  marks(pen, stretch);
  drawSoil(pen, wider(stretch, 2));
  pen.fill(black).rect(stretch.left - 5, 462, stretch.right - stretch.left + 10, HEIGHT - 462);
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
    const y = (x: number): number => groundAt(land, x);
    const bank = (x: number): number => y(x) - 12 - 3 * Math.sin(x / 17) * Math.sin(x / 41);
    return movie.clip(clip => {
      const fronts: Character[] = [];
      for (let i = 0; i < WIDTH / SECTION; i++) {
        const left = i * SECTION;
        const begin = left || -BEYOND;
        const end = left + SECTION < WIDTH ? left + SECTION : WIDTH + BEYOND;
        const behind = movie.clip(part => {
          const low = movie.shape(pen => {
            soil.bank.forEach(([paint, rise], layer) =>
              under(pen.fill(paint), wider({ left: begin, right: end, y: bank }, layer), rise),
            );
          });
          part.place(low);
          // Where a battle begins, the backdrop's landmark is to be seen between the first two groups.
          const middle = left + 44 + 30 * noise(i + name.length);
          if (!isOther || i % 3 < 2)
            for (const [dx, prop] of choice[i % choice.length]!) stand(movie, part, land, middle + dx, prop);
          stand(movie, part, land, left + 336 + 40 * noise(i + 3), posts[kind]!);
        });
        clip.place(behind);
        fronts.push(movie.shape(pen => front(pen, soil, { left: begin, right: end, y })));
      }
      // Some things reach into the next section, and all stand behind the path.
      for (const section of fronts) clip.place(section);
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
