/** Grounds, backdrops, fog and weather. */
import { landNames, terrain } from '../../../src/game/symbols/contract';
import { linear, type Color } from '../../../src/swf/author/styles';
import { colors } from '../boxes';
import type { Program, Programs } from '../GameMovie';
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

/** Wide phones show 158 px more on both sides than the drawing has: there the sky and the field go on. */
const backdrop =
  (sheet: SheetName, id: string, sky: readonly uint[], field: uint): Program =>
  movie =>
    movie.clip(clip => {
      for (const x of [-160, 690])
        clip.place(
          movie.shape(pen =>
            pen
              .fill(linear(sky, [0, 0], [0, 310]))
              .rect(x, 0, 170, 310)
              .fill(field)
              .rect(x, 309, 170, 161),
          ),
        );
      clip.place(sheets[sheet].draw(movie, id));
    });

const fog: Program = movie =>
  movie.clip(clip => {
    const night = (alpha: number): Color => [colors.night, alpha];
    const edge = linear([night(0), night(0.55), night(0.96)], [900, 0], [1600, 0]);
    clip.place(movie.shape(pen => pen.fill(edge).rect(900, 0, 700, HEIGHT)));
    const dark = movie.shape(pen => pen.fill(night(0.96)).rect(0, 0, 600, HEIGHT));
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
  backdrop_snow_mc: backdrop('snow', 'backdrop_snow_mc', [0x0f1538, 0x1b2c64, 0x355b98, 0x739bc2, 0xf0c3a4], 0x9aaccf),
  backdrop_snow2_mc: backdrop(
    'snow2',
    'backdrop_snow2_mc',
    [0x1d2452, 0x44488a, 0x8a74ac, 0xd99aae, 0xf6c4a0],
    0xc6a4bc,
  ),
  backdrop_jungle_mc: backdrop(
    'jungle',
    'backdrop_jungle_mc',
    [0x173c4c, 0x2f6a6c, 0x6aa083, 0xc3c98c, 0xf4dfa0],
    0x6f9d80,
  ),
  backdrop_jungle2_mc: backdrop(
    'jungle2',
    'backdrop_jungle2_mc',
    [0x17264c, 0x2c5670, 0x64939a, 0xb9bfa4, 0xf0c8a0],
    0x6c9a8c,
  ),
  backdrop_color_mc: backdrop('color', 'backdrop_color_mc', [0x3f8f9c, 0x79b8b0, 0xc9d8b6, 0xf6dcae], 0x8dbb9a),
  backdrop_color2_mc: backdrop('color2', 'backdrop_color2_mc', [0x1b2045, 0x34356e, 0x6a5494, 0xc27a90], 0x5f7f98),
  backdrop_color3_mc: backdrop(
    'final',
    'backdrop_color3_mc',
    [0x0e0b24, 0x28133f, 0x641f48, 0xb0404a, 0xf6b878],
    0xa8485a,
  ),
  fog_of_war_mc: fog,
  rain_drop_mc: particle(1, 10, [0xffd9c0, 0.3]),
  snow_particle_mc: particle(2, 2, [0xf4f7fa, 0.85]),
} satisfies Partial<Programs>;
