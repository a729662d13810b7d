/** What lies behind the children of each screen and dialog: land or evening, boards, and words that never change. */
import { Rectangle } from '../../../src/core/geom/Rectangle';
import { resisted } from '../../../src/game/tables/elements';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear, radial } from '../../../src/swf/author/styles';
import type { Character } from '../../../src/swf/author/Character';
import type { Timeline } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import { stageWindow, type GameMovie } from '../GameMovie';
import { iconSheet } from '../icons/sheet';
import { signs } from './buttons';
import { figures } from './figures';
import { glow, inks, oval, rounded, tube, wood, writeWide } from './materials';
import { inTurn, liven, town } from './town';
import { write } from './words';

const cover = new Sheet('art/game/screens/cover.svg');
const evening = new Sheet('art/game/screens/evening.svg');
const stairs = new Sheet('art/game/scenes/stories/hero3-opening.svg');

export type Back = (movie: GameMovie, clip: Timeline) => void;

/** What stands beside a number. */
const label = (movie: GameMovie, clip: Timeline, text: string, x: number, y: number, size: uint): void =>
  write(movie, clip, text, { x, y, size, color: inks.label, font: movie.sans });
const heading = (movie: GameMovie, clip: Timeline, text: string): void =>
  write(movie, clip, text, { x: 80, y: 47, size: 28, color: inks.heading });

/** The evening, with boards and a heading in front of it. What never moves is one shape: each costs phones time and memory. */
const board =
  (title?: string, draw?: (pen: Outline) => void, sky = 'sky'): Back =>
  (movie, clip) => {
    clip.place(
      movie.shape(pen => {
        evening.trace(pen, sky);
        draw?.(pen);
      }, stageWindow),
    );
    if (title) heading(movie, clip, title);
  };

const coin = (movie: GameMovie, clip: Timeline, x: number, y: number, scale: number): void => {
  clip.place(iconSheet.draw(movie, 'coin'), { x, y, scale: scale * 0.37 });
};

const flame = (movie: GameMovie): Character => {
  const tips = [
    [-1, -14],
    [2, -16],
    [0, -12],
    [-3, -15],
  ] as const;
  const shapes = tips.map(([x, y]) =>
    movie.shape(pen => {
      pen.fill(0xffffff).moveTo(x, y).curveTo(9, 0, 8, 6).curveTo(7, 14, 0, 14);
      pen.curveTo(-7, 14, -8, 6).curveTo(-8, 0, x, y);
    }),
  );
  return inTurn(movie, shapes, 3);
};

const thornsAndName = (movie: GameMovie) =>
  movie.shape(pen => {
    cover.trace(pen, 'thorns');
    cover.trace(pen, 'glow');
    const words = [
      ['Th', 59.6],
      ['rnwatch', 241.9],
    ] as const;
    for (const [text, x] of words) writeWide(pen.fill([0x15122a, 0.55]), text, x + 2, 155, 92, 'left');
    const colors = [0xfffdf0, 0xfff3c4, 0xffcf6c, 0xf59a55, 0xd0607a, 0x8a4f90];
    const light = radial(colors, [209.7, 127], 476.3, { places: [0, 0.12, 0.3, 0.55, 0.8, 1] });
    for (const [text, x] of words) writeWide(pen.fill(light), text, x, 150, 92, 'left');
  }, stageWindow);

/** The name among thorns, with a lantern for its o. */
function name(movie: GameMovie, clip: Timeline): void {
  clip.place(movie.share(thornsAndName));
  clip.place(cover.draw(movie, 'lantern'));
  clip.place(movie.share(flame), { x: 209.7, y: 124.7, scale: 0.92 });
}

const title: Back = (movie, clip) => {
  clip.place(cover.draw(movie, 'land', stageWindow));
  const { 1: nico, 2: hilma, 3: amos } = movie.share(figures);
  clip.place(hilma, { x: 188, y: 380, scale: 0.48 });
  clip.place(nico, { x: 330, y: 383, scale: 0.48 });
  clip.place(amos, { x: 72, y: 397, scale: 0.45 });
  name(movie, clip);
};

const loading: Back = (movie, clip) => {
  clip.place(cover.draw(movie, 'land', stageWindow));
  name(movie, clip);
  clip.place(movie.shape(pen => tube(pen, [202, 318, 296, 14])));
};

/** Darkens whatever the screen lies on. */
const veil = (pen: Outline, alpha: number): Outline => {
  const { x, y, width, height } = stageWindow;
  return pen.fill([0x15122a, alpha]).rect(x, y, width, height);
};

/** In practice nobody counts the soldiers. */
const practiceHud: Back = (movie, clip) => clip.place(signs.draw(movie, 'dusk', stageWindow));

const hud: Back = (movie, clip) => {
  practiceHud(movie, clip);
  clip.place(
    movie.shape(pen => {
      rounded(pen.fill([0x1b1738, 0.62]), [84, 45, 112, 25], 12);
      signs.trace(pen, 'people');
    }),
  );
};

const shop: Back = (movie, clip) => {
  const { left, width } = stageWindow;
  clip.place(
    movie.shape(pen => {
      evening.trace(pen, 'shop');
      for (const y of [196, 324]) {
        pen.fill([0x15122a, 0.3]).rect(left, y + 6, width, 12);
        pen.fill(linear([0x6b4a63, 0xe8a06a], [0, 0], [700, 0])).rect(left, y, width, 3);
        pen.fill(linear([0x4d3553, 0x342746], [0, y], [0, y + 12])).rect(left, y + 2.5, width, 9);
      }
      pen.fill(linear([0x523856, 0x45304f, 0x342746], [0, 352], [0, 470])).rect(left, 352, width, 118);
      pen.fill(linear([0xd98a4e, 0xffe0a0], [0, 0], [700, 0])).rect(left, 352, width, 4);
    }, stageWindow),
  );
  const stripes = evening.draw(movie, 'awning');
  for (let x = 0; x < 700; x += 100) clip.place(stripes, { x });
  heading(movie, clip, 'Shop');
  label(movie, clip, 'Price', 36, 393, 20);
  coin(movie, clip, 290, 384, 1.6);
  coin(movie, clip, 633, 31, 1.15);
};

const guild: Back = (movie, clip) => {
  board('Guild board', pen => {
    wood(pen, [14, 70, 672, 302], 8);
    pen.fill(
      oval(
        [
          [0xffc45a, 0.34],
          [0xffc45a, 0.12],
          [0xffc45a, 0],
        ],
        [200, 130],
        [330, 250],
      ),
    );
    pen.rect(16, 73, 524, 296);
  })(movie, clip);
  label(movie, clip, 'Task', 126, 403.2, 18);
};

const army = board('Hero and army', pen => {
  wood(pen, [12, 68, 676, 276]);
  pen
    .fill(
      oval(
        [
          [0xffc45a, 0.3],
          [0xffc45a, 0.1],
          [0xffc45a, 0],
        ],
        [103, 146],
        [300, 220],
      ),
    )
    .rect(14, 71, 406, 269);
});

const soldier: Back = (movie, clip) => {
  clip.place(
    movie.shape(pen => {
      evening.trace(pen, 'sky');
      wood(pen, [8, 88, 408, 376], 8);
      wood(pen, [418, 118, 276, 276], 8);
      for (const x of [20, 276]) pen.fill([0x241b3c, 0.7]).rect(x, 311, 128, 2);
    }, stageWindow),
  );
  ['Health', 'Power', 'Element', 'Speed', 'Mana'].forEach((text, i) =>
    label(movie, clip, text, 184, 117.3 + 42 * i, 16),
  );
  label(movie, clip, 'Protection from', 159, 317, 15);
  label(movie, clip, '/', 552, 438, 22);
  resisted.forEach((element, i) => {
    const [x, y] = [34 + 132 * (i % 3), 338 + 58 * Math.floor(i / 3)];
    clip.place(signs.draw(movie, element), { x, y });
    label(movie, clip, element, x + 18, y + 26, 15);
  });
};

const options: Back = (movie, clip) => {
  board('Options', pen => wood(pen, [40, 76, 620, 340]))(movie, clip);
  const rows = ['Music', 'Sounds', 'Health bars', 'Quality'];
  rows.forEach((text, i) => write(movie, clip, text, { x: 72, y: 131 + 81 * i, size: 22 }));
};

/** The stairs on which Amos came too late. Everybody sleeps now, the thief too. */
const credits: Back = (movie, clip) => {
  clip.place(
    movie.shape(pen => {
      for (const layer of ['wall', 'kitchen_light', 'shadow_asleep', 'stairs', 'door']) stairs.trace(pen, layer);
    }, stageWindow),
  );
  heading(movie, clip, 'Credits');
  write(movie, clip, 'Thornwatch', { x: 350, y: 406, size: 28, color: inks.gold, isCentered: true });
  const lines = {
    'Written, drawn and set to music by people who should have been asleep.': 431,
    'Thank you for keeping a light on.': 455,
  };
  for (const [text, y] of Object.entries(lines))
    write(movie, clip, text, { x: 350, y, size: 17, font: movie.sans, isCentered: true });
};

/** Nothing may stand out of a dialog: its size decides where it is shown. */
const dialog =
  (width: number, height: number): Back =>
  (movie, clip) =>
    clip.place(
      movie.shape(pen => {
        rounded(
          pen.fill(linear([0xffe9ad, 0xf2c274, 0xd79a45, 0x94603a], [width, 0], [0, height])),
          [0, 0, width, height],
          14,
        );
        rounded(
          pen.fill(linear([0x5d4062, 0x45304f, 0x342746], [0, 0], [0, height])),
          [3, 3, width - 6, height - 6],
          11,
        );
      }),
    );

/** As tall as what it says: only its middle grows and shrinks. */
export const tipBack = (movie: GameMovie): Character =>
  movie.clip(
    clip =>
      clip.place(
        movie.shape(pen => {
          const edge = linear([0xffe9ad, 0xf2c274, 0xd79a45, 0x94603a], [286, 0], [0, 190]);
          rounded(pen.fill(edge), [0, 0, 286, 190], 10);
          rounded(pen.fill(linear([0x3b2f5c, 0x241f45], [0, 0], [0, 190])), [3, 3, 280, 184], 8);
        }),
      ),
    { grid: new Rectangle(12, 12, 262, 166) },
  );

/** Cloth across the sky, so that words can be read on whatever lies behind it: below the battle's signs, above who fights there. */
export const messageCloth = (movie: GameMovie): Character =>
  movie.shape(pen => {
    const across = (color: uint, alpha: number) =>
      linear(
        [
          [color, 0],
          [color, alpha],
          [color, alpha],
          [color, 0],
        ],
        [0, 0],
        [700, 0],
        { places: [0, 0.05, 0.95, 1] },
      );
    pen.fill(across(0x15122a, 0.4)).rect(0, 76, 700, 44);
    pen.fill(across(0x24505f, 0.96)).rect(0, 72, 700, 42);
    pen.fill(across(0xffc45a, 1)).rect(0, 108, 700, 2);
  });

export const backs: Readonly<Record<string, Back>> = {
  preloader_mc: loading,
  cover_mc: title,
  save_mc: board(undefined, undefined, 'shelf'),
  select_mc: board('Who goes out tonight?'),
  worldmap_mc: (movie, clip) => {
    clip.place(
      movie.shape(pen => {
        town.trace(pen, 'land');
        town.trace(pen, 'grass');
      }, stageWindow),
    );
    liven(movie, clip);
  },
  guild_mc: guild,
  shop_mc: shop,
  formation_mc: army,
  formation2_mc: soldier,
  achievement_mc: board('Awards', pen => wood(pen, [14, 76, 672, 330])),
  option_mc: options,
  help_mc: board('Help', pen => wood(pen, [40, 76, 620, 312])),
  credit_mc: credits,
  battle_mc: hud,
  battle_tut_mc: practiceHud,
  pause_mc: (movie, clip) =>
    clip.place(
      movie.shape(pen => {
        veil(pen, 0.7);
        wood(pen, [190, 56, 320, 300], 12);
      }),
    ),
  intro_splash_mc: board('Thornwatch'),
  warning_mc: board('Thornwatch'),
  confirm_dialog_yesno_mc: dialog(360, 206),
  confirm_dialog_ok_mc: dialog(360, 206),
  confirm_select_mc: dialog(360, 250),
};

/** In front of the picture of the land, below the words of a result; messages have room above them. */
export const resultBoard: Back = (movie, clip) => {
  clip.place(
    movie.shape(pen => {
      wood(pen, [322, 70, 364, 298]);
      glow(pen, 504, 422, 72, 72, 0.5);
    }),
  );
  label(movie, clip, 'Kill bonus', 338, 198, 17);
  label(movie, clip, 'Reward', 338, 233, 17);
  coin(movie, clip, 664, 191, 1.1);
  coin(movie, clip, 664, 226, 1.1);
};

/** A land at sunset for those who won, and at night for the others. */
export const resultLands = (movie: GameMovie) => ['won', 'lost'].map(land => evening.draw(movie, land, stageWindow));
