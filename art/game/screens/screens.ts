/** Screens, dialogs and what they place, as plain boxes. */
import { pieces, screens as screenRows, symbols, timelineSymbols } from '../../../src/game/symbols/contract';
import type { Color } from '../../../src/swf/author/styles';
import { box, colorOf, colors } from '../boxes';
import type { GameMovie, Program, Programs } from '../GameMovie';
import { resultPicture } from '../scenes/scenes';
import { arrange, type Look } from './arrange';
import { placeOf } from './layout';

const looks: Record<string, Look> = { result_pic: resultPicture };

/** What lies behind the children; the battle's field shows through its screens. */
function backOf(name: string): Color | null {
  if (/^(battle|msg_pop|kong)/.test(name)) return null;
  if (name === 'pause_mc') return [colors.ink, 0.8];
  return name in pieces ? colors.wood : colors.night;
}

/** A screen or dialog: its back, its name above it, and its children where `layout.txt` has them. */
function panel(name: keyof typeof screenRows | keyof typeof pieces): Program {
  return movie =>
    movie.clipOf(name, clip => {
      const place = placeOf(name);
      const { width, height } = place;
      const back = backOf(name);
      if (back !== null) {
        clip.place(box(movie, [0, 0, width, height], back));
        // Texts are written by the game; here one sees where they will stand.
        const texts = [...place.children.values()].filter(({ letters, label }) => letters && !label);
        clip.place(
          movie.shape(pen => {
            pen.fill([colors.cream, 0.12]);
            for (const text of texts) pen.rect(text.x, text.y, text.width, text.height);
          }),
        );
        if (width === 700)
          clip.place(box(movie, [80, 20, 300, 36], [0, 0], { label: name.replace('_mc', ''), size: 22 }));
      }
      arrange(movie, clip, symbols[name].children ?? {}, place, { looks });
    });
}

/** A clip whose frames are states: a box with the state's name, below or above its children. */
function states(name: keyof typeof timelineSymbols, names: readonly string[]): Program {
  return movie =>
    movie.clipOf(name, clip => {
      const place = placeOf(name);
      const { width, height, originX, originY } = place;
      const pictures = names.map((label, i) =>
        box(movie, [-originX, -originY, width, height], label ? colorOf(i) : [colors.ink, 0.6], { label }),
      );
      const picture = clip.place(pictures[0]!);
      arrange(movie, clip, timelineSymbols[name].children ?? {}, place);
      return frame => frame > 1 && picture.replace(pictures[frame - 1]!);
    });
}

/** A button that several screens place. */
const shared = (name: 'btnClose' | 'buyButton', label: string): Program => {
  return movie => {
    const { width, height } = placeOf(name);
    const state = (color: Color, y = 0) =>
      box(movie, [0, y, width, height], color, { label, ink: colors.ink, size: 28 });
    return movie.button({
      up: state(colors.light),
      over: state(colors.cream),
      down: state(0xf3ab48, 2),
      hit: state(0),
    });
  };
};

/** The mark of a chosen soldier. The game turns its lowest child upside down, so that one is the same both ways. */
const mark: Program = movie => {
  const { width, height } = placeOf('slot_char_tab_Select_152');
  return movie.clip(clip => clip.place(box(movie, [-width / 2, -height / 2, width, height], [colors.light, 0.6])));
};

/** Plays once: a light fades in. */
const intro =
  (name: keyof typeof timelineSymbols, size: number): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const light = clip.place(box(movie, [0, 0, size, size], colors.light), { alpha: 0 });
      return frame => light.change({ alpha: Math.min(1, frame / 20) });
    });

const panels = [
  ...(Object.keys(screenRows) as (keyof typeof screenRows)[]),
  ...(['confirm_dialog_ok_mc', 'confirm_dialog_yesno_mc', 'confirm_select_mc'] as const),
  ...(['info_tip_mc', 'msg_pop_mc', 'kong_ads_mc'] as const),
];

export const screens = {
  ...(Object.fromEntries(panels.map(name => [name, panel(name)])) as Pick<Programs, (typeof panels)[number]>),
  btnClose: shared('btnClose', 'x'),
  buyButton: shared('buyButton', 'Buy'),
  hero_select_131: states('hero_select_131', ['Nico', 'Hilma', 'Amos']),
  save_pic_440: states('save_pic_440', ['', 'Nico', 'Hilma', 'Amos']),
  result_bg_85: states('result_bg_85', ['won', 'lost']),
  volume_bar_90: states('volume_bar_90', ['0', '1', '2', '3', '4', '5']),
  select_onoff_94: states('select_onoff_94', ['off', 'on']),
  quality_Setting_93: states('quality_Setting_93', ['low', 'medium', 'high']),
  speed_boost_117: states('speed_boost_117', ['>', '>>']),
  slot_char_tab_Select_152: mark,
  LOADER_1: (movie: GameMovie) => movie.clip(clip => clip.place(box(movie, [0, 0, 40, 40], colors.light))),
  quit_76: intro('quit_76', 58),
  options_78: intro('options_78', 58),
  credit_80: intro('credit_80', 58),
  more_games_82: intro('more_games_82', 58),
  logo2movie_443: intro('logo2movie_443', 120),
  logo2_4: intro('logo2_4', 120),
} satisfies Partial<Programs>;
