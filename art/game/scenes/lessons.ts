/** The Warden explains: in the practice battle, and on the map. */
import { scenes as rows } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Placed } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import { colors } from '../boxes';
import type { GameMovie, Program } from '../GameMovie';
import { arrange } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import source from './dialogues.svg?raw';
import { personOf } from './people';
import { evenLines, textsOf, type SceneName } from './texts';

const sheet = new Sheet(source);

/** His panel, and he himself in front of its left end. */
const warden = (movie: GameMovie): Character =>
  movie.clip(clip => {
    clip.place(sheet.draw(movie, 'panel'), { x: 19, y: -221, scaleX: 0.965, scaleY: 0.95 });
    clip.place(personOf('Warden').draw(movie), { x: 92, y: 224, scale: 0.64 });
  });

/** The text changes with the page; the game may write its own. */
export const lesson =
  (name: SceneName & ('battle_tut_lesson' | `tut${string}`), y = 0): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const pages = textsOf(name);
      const { x, y: top, width, height, letters } = placeOf('battle_tut_lesson').children.get('tutorial_text_')!;
      clip.place(movie.share(warden), { y });
      const isText = (child: string): boolean => child === 'tutorial_text_';
      const { btn_next: next } = arrange(movie, clip, rows[name].children!, placeOf(name), {
        only: child => !isText(child),
      });
      const isNamed = Object.keys(rows[name].children!).some(isText);
      let text: Placed | undefined;
      return frame => {
        // The practice goes on after the last lesson; other clips close with it.
        if (name === 'battle_tut_lesson' && frame === pages.length) next!.change({ visible: false });
        text?.remove();
        const field = movie.textField({
          width,
          height,
          text: evenLines(pages[frame - 1]!.text, 42, 12).join('<br>'),
          font: movie.sans,
          size: letters!.size,
          color: colors.cream,
          isHTML: true,
          isMultiline: true,
          wrapsWords: true,
        });
        text = clip.place(field, { x, y: top + y, depth: 9, ...(isNamed && { name: 'tutorial_text_' }) });
      };
    });
