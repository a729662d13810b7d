/** Grounds, backdrops, fog and weather, as plain boxes. */
import { landNames, terrain } from '../../../src/game/symbols/contract';
import { linear, type Color } from '../../../src/swf/author/styles';
import { box, colors } from '../boxes';
import type { Program, Programs } from '../GameMovie';
import { groundAt, STEP, WIDTH } from './grounds';

const HEIGHT = 470;
type LandName = (typeof landNames)[number];

const soils: Record<string, Color> = { snow: 0x5479b4, jungle: 0x2f6456, color: 0x4a9a90, final: 0x5a2a50 };
const kindOf = (land: string): string => /^[a-z]+/.exec(land)![0];

/** What is drawn lies in sections: one shape becomes one texture, and phones have no textures of 3000 pixels. */
const SECTION = 600;
const ground =
  (land: LandName): Program =>
  movie =>
    movie.clip(clip => {
      for (let left = 0; left < WIDTH; left += SECTION) {
        const right = left + SECTION + (left + SECTION < WIDTH ? 1 : 0);
        const points: [number, number][] = [];
        for (let x = left; x <= left + SECTION; x += STEP) points.push([Math.min(x, right), groundAt(land, x)]);
        clip.place(
          movie.shape(pen => pen.fill(soils[kindOf(land)]!).polygon([left, HEIGHT], ...points, [right, HEIGHT])),
        );
      }
      clip.place(box(movie, [20, 430, 300, 30], [0, 0], { label: land }));
    });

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

/** The sky, and a field below it. Wide phones show 158 px more on both sides. */
const backdrop =
  (name: string, sky: readonly uint[], field: uint): Program =>
  movie =>
    movie.clip(clip => {
      for (const x of [-160, 350]) {
        clip.place(
          movie.shape(pen =>
            pen
              .fill(linear(sky, [0, 0], [0, 310]))
              .rect(x, 0, 510, 310)
              .fill(field)
              .rect(x, 309, 510, 161),
          ),
        );
      }
      clip.place(box(movie, [200, 120, 300, 40], [0, 0], { label: name }));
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
  backdrop_snow_mc: backdrop('snow', [0x0f1538, 0x355b98, 0xf0c3a4], 0x9aaccf),
  backdrop_snow2_mc: backdrop('snow2', [0x1d2452, 0x8a74ac, 0xf6c4a0], 0xc6a4bc),
  backdrop_jungle_mc: backdrop('jungle', [0x173c4c, 0x6aa083, 0xf4dfa0], 0x6f9d80),
  backdrop_jungle2_mc: backdrop('jungle2', [0x17264c, 0x64939a, 0xf0c8a0], 0x6c9a8c),
  backdrop_color_mc: backdrop('color', [0x3f8f9c, 0xc9d8b6, 0xf6dcae], 0x8dbb9a),
  backdrop_color2_mc: backdrop('color2', [0x1b2045, 0x6a5494, 0xc27a90], 0x5f7f98),
  backdrop_color3_mc: backdrop('color3', [0x0e0b24, 0x641f48, 0xf6b878], 0xa8485a),
  fog_of_war_mc: fog,
  rain_drop_mc: particle(1, 10, [0xffd9c0, 0.3]),
  snow_particle_mc: particle(2, 2, [0xf4f7fa, 0.85]),
} satisfies Partial<Programs>;
