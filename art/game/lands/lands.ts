/** Grounds, backdrops, fog and weather. */
import { landNames, terrain } from '../../../src/game/symbols/contract';
import { linear, type Color } from '../../../src/swf/author/styles';
import { colors } from '../boxes';
import { stageWindow, type Program, type Programs } from '../GameMovie';
import { ground } from './drawGround';
import { groundAt, STEP, WIDTH } from './grounds';
import { sheets, type SheetName } from './props';

const HEIGHT = 470;
type LandName = (typeof landNames)[number];

/**
 * What units stand on: a rectangle for each step. The game asks for every column, which is exact and quick for rectangles whose
 * neighbours have another fill.
 */
const collision =
  (land: LandName): Program =>
  movie =>
    movie.clip(clip =>
      clip.place(
        movie.shape(pen => {
          for (const first of [0, 1]) {
            pen.fill(first ? colors.cloth : colors.wood);
            for (let x = first * STEP; x < WIDTH; x += 2 * STEP) {
              const y = Math.round(groundAt(land, x + STEP / 2));
              pen.rect(x, y, STEP, HEIGHT - y);
            }
          }
        }),
      ),
    );

const backdrop =
  (sheet: SheetName, id: string): Program =>
  movie =>
    movie.clip(clip => clip.place(sheets[sheet].draw(movie, id, stageWindow)));

const fog: Program = movie =>
  movie.clip(clip => {
    const night = (alpha: number): Color => [colors.night, alpha];
    // At first nothing can be cast beyond x 900, so the edge there is to be seen.
    const edge = linear([night(0), night(0.22), night(0.55), night(1)], [900, 0], [1600, 0], {
      places: [0, 0.05, 0.5, 1],
    });
    clip.place(movie.shape(pen => pen.fill(edge).rect(900, 0, 700, HEIGHT)));
    // What covers an edge must let nothing through, or the two make a line.
    const dark = movie.shape(pen => pen.fill(colors.night).rect(-2, 0, 602, HEIGHT));
    for (let x = 1600; x < 4000; x += 600) clip.place(dark, { x });
  });

const particle =
  (width: number, height: number, color: Color): Program =>
  movie =>
    movie.clip(clip => clip.place(movie.shape(pen => pen.fill(color).rect(-width / 2, -height / 2, width, height))));

export const lands = {
  ...(Object.fromEntries(
    landNames.flatMap(land => [
      [`land_${land}_mc`, ground(land)],
      [`coll_${land}_mc`, collision(land)],
    ]),
  ) as Pick<Programs, Extract<keyof typeof terrain, `${'land' | 'coll'}_${string}`>>),
  backdrop_snow_mc: backdrop('snow', 'backdrop_snow_mc'),
  backdrop_snow2_mc: backdrop('snow2', 'backdrop_snow2_mc'),
  backdrop_jungle_mc: backdrop('jungle', 'backdrop_jungle_mc'),
  backdrop_jungle2_mc: backdrop('jungle2', 'backdrop_jungle2_mc'),
  backdrop_color_mc: backdrop('color', 'backdrop_color_mc'),
  backdrop_color2_mc: backdrop('color2', 'backdrop_color2_mc'),
  backdrop_color3_mc: backdrop('final', 'backdrop_color3_mc'),
  fog_of_war_mc: fog,
  rain_drop_mc: particle(1, 10, [0xffd9c0, 0.3]),
  snow_particle_mc: particle(2, 2, [0xf4f7fa, 0.85]),
} satisfies Partial<Programs>;
