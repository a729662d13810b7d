/** Spells, missiles, the grave and what battles write above the field, as plain boxes. */
import { effects as rows, pieces } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import { area, box, colorOf, colors } from '../boxes';
import type { Program, Programs } from '../GameMovie';

/** Half the width of what a spell reaches, its height, and the frames on which it acts. */
const spells = {
  FIRE: [60, 120, [13]],
  ICE: [75, 110, [15, 20, 25, 60, 78]],
  TORNADO: [65, 160, [1, 7]],
  METEOR: [115, 130, [41]],
  POISON: [75, 90, [16, 28, 40]],
  HEAL: [85, 110, [15, 20, 25]],
  REGEN: [85, 90, [15]],
  RESURRECT: [150, 100, [15]],
  HASTE: [90, 90, [30]],
  SLOW: [90, 90, [30]],
  STOP: [90, 110, [30]],
  RAGE: [90, 110, [30]],
  SHIELD: [85, 120, [30]],
  MINI: [75, 110, [30]],
  GIANT: [40, 150, [30]],
} as const;

const alpha = (color: uint, value: number) => [color, value] as const;

/** Rises until it acts, is a little larger on each frame that acts, and fades at the end. */
const spell =
  (name: keyof typeof spells, number: int): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const [reach, height, acts] = spells[name];
      const { frames } = rows[name];
      const look = clip.place(
        box(movie, [-reach, -height, 2 * reach, height], alpha(colorOf(number), 0.6), { label: name }),
      );
      clip.place(area(movie, -reach, -120, 2 * reach, 120), { name: 'hitBox' });
      return frame => {
        const rise = Math.min(1, frame / acts[0]);
        const scaleY = (acts as readonly int[]).includes(frame) ? 1.12 : 0.2 + 0.7 * rise;
        look.change({ scaleY, alpha: Math.min(1, (frames - frame + 2) / 10) });
      };
    });

/** From the sky to the ground. */
const thunder: Program = movie =>
  movie.clipOf('THUNDER', clip => {
    const bolt = clip.place(box(movie, [-20, 0, 40, 400], alpha(colors.light, 0.8)));
    clip.place(area(movie, -55, 200, 110, 200), { name: 'hitBox' });
    return frame => bolt.change({ scaleX: frame < 5 ? 0.1 : 1, alpha: frame < 8 ? 1 : (17 - frame) / 10 });
  });

const arrow =
  (name: keyof typeof rows, size: number, color: uint): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(
        movie.shape(pen =>
          pen
            .fill(color)
            .rect(-22 * size, -1.5 * size, 36 * size, 3 * size)
            .polygon([14 * size, -4 * size], [22 * size, 0], [14 * size, 4 * size]),
        ),
      );
      clip.place(area(movie, 6 * size, -5 * size, 16 * size, 10 * size), { name: 'hitBox' });
    });

/** Turns as it flies; from frame 9 on it bursts, over `reach` screen pixels to both sides. Drawn four times as large. */
const missile =
  (name: keyof typeof rows, label: string, color: uint, reach: number): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const { frames } = rows[name];
      const thing = clip.place(box(movie, [-40, -40, 80, 80], color, { label }));
      const blast = clip.place(
        movie.shape(pen => pen.fill(alpha(colors.light, 0.7)).circle(0, 0, 100)),
        { scale: 0 },
      );
      const hitBox = clip.place(area(movie, -40, -40, 80, 80), { name: 'hitBox' });
      return frame => {
        if (frame < 9) return void thing.change({ rotation: (frame - 1) * 45 });
        const size = Math.min(1, (frame - 8) / 5);
        if (frame === 9) {
          thing.change({ scale: 0 });
          hitBox.change({ scale: reach / 10 });
        }
        blast.change({ scale: (reach / 25) * size, alpha: Math.min(1, (frames - frame + 1) / 12) });
      };
    });

/** A thing that is thrown and only turns. */
const stone =
  (name: keyof typeof rows, label: string, color: uint): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const thing = clip.place(box(movie, [-36, -36, 72, 72], color, { label }));
      clip.place(area(movie, -36, -36, 72, 72), { name: 'hitBox' });
      return frame => thing.change({ rotation: (frame - 1) * 45 });
    });

/** Rises, stands, and sinks or floats away. */
const grave: Program = movie =>
  movie.clipOf('RIP', clip => {
    const look = clip.place(box(movie, [-14, -42, 28, 42], colors.thorn, { label: 'RIP' }));
    return frame => {
      if (frame <= 22) look.change({ scaleY: frame / 22 });
      else if (frame >= 30 && frame < 60) look.change({ scaleY: 1 - (frame - 30) / 30 });
      else if (frame >= 60) look.change({ scaleY: 1, y: 60 - frame, alpha: (100 - frame) / 40 });
    };
  });

const cursor: Program = movie =>
  movie.clipOf('cursor_spell_mc', clip => {
    const mark = (color: uint): Character =>
      movie.shape(pen => pen.fill(alpha(color, 0.7)).polygon([-44, -60], [44, -60], [0, 0]));
    const [bright, dark] = [mark(colors.light), mark(colors.wood)];
    const placed = clip.place(bright);
    return frame => {
      if (frame === 22) placed.replace(dark);
      placed.change({ y: -3 * (frame % 8 < 4 ? frame % 4 : 4 - (frame % 4)) });
    };
  });

/** A number or a word that rises from a unit. */
const pop =
  (name: keyof typeof pieces, size: int, color: uint): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const height = Math.round(size * 1.4);
      const text = movie.textField({
        width: 160,
        height,
        size,
        color,
        font: movie.wide,
        align: 'center',
        isHTML: true,
      });
      clip.place(text, { name: 'val', x: -80, y: -height / 2 });
    });

const elements = {
  MELEE: 0xd9c3a5,
  SLASH: 0xe4e2ec,
  PIERCE: 0x9a6244,
  FIRE: 0xe2674a,
  ICE: 0x6f9fc0,
  THUNDER: 0xffc45a,
};
const forElements = (make: (element: string, color: uint) => readonly [string, Program]) =>
  Object.fromEntries(Object.entries(elements).map(([element, color]) => make(element, color)));

export const effects = {
  ...(Object.fromEntries(
    (Object.keys(spells) as (keyof typeof spells)[]).map((name, i) => [name, spell(name, i)]),
  ) as Pick<Programs, keyof typeof spells>),
  THUNDER: thunder,
  ARROW: arrow('ARROW', 1, 0x9a6244),
  ...(forElements((element, color) => {
    const name = `ARROW_${element}` as 'ARROW_FIRE';
    return [name, arrow(name, 4, color)];
  }) as Pick<Programs, Extract<keyof typeof rows, `ARROW_${string}`>>),
  ...(forElements((element, color) => {
    const name = `MAGIC_${element}` as 'MAGIC_FIRE';
    return [name, missile(name, element[0]!, color, 40)];
  }) as Pick<Programs, Extract<keyof typeof rows, `MAGIC_${string}`>>),
  THROW_01_EGG: stone('THROW_01_EGG', 'egg', 0xfff6cf),
  THROW_02_POT: stone('THROW_02_POT', 'pot', 0x9a6244),
  THROW_03_GRENADE: missile('THROW_03_GRENADE', 'gren', 0x6f8a4e, 60),
  THROW_04_RADIO: stone('THROW_04_RADIO', 'radio', 0x84465a),
  THROW_05_POISON: missile('THROW_05_POISON', 'gas', 0x5b3a68, 60),
  THROW_06_TNT: missile('THROW_06_TNT', 'tnt', 0xe2674a, 70),
  THROW_07_ANIMAL: missile('THROW_07_ANIMAL', 'pet', 0xd0707a, 60),
  THROW_08_ROCK: stone('THROW_08_ROCK', 'rock', 0x6d7796),
  THROW_09_DYNAMIT: missile('THROW_09_DYNAMIT', 'dyn', 0xe2674a, 80),
  THROW_10_MELON: missile('THROW_10_MELON', 'melon', 0x6f8a4e, 60),
  THROW_11_TV: stone('THROW_11_TV', 'tv', 0x2c3558),
  THROW_12_NUCLEAR: missile('THROW_12_NUCLEAR', 'bomb', 0xffc45a, 140),
  RIP: grave,
  cursor_spell_mc: cursor,
  damage_info_mc: pop('damage_info_mc', 22, 0xfff6cf),
  damage_info_crit_mc: pop('damage_info_crit_mc', 34, 0xffe27a),
  damage_info_heal_mc: pop('damage_info_heal_mc', 23, 0xe9ffe4),
  damage_info_effect_mc: pop('damage_info_effect_mc', 17, 0xcdeee8),
} satisfies Partial<Programs>;
