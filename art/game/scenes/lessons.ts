/** The Warden explains: in the practice battle, and on the map. */
import { scenes as rows } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import type { Placed } from '../../../src/swf/author/Timeline';
import { Sheet } from '../../drawing/svg';
import { colors } from '../boxes';
import type { GameMovie, Program } from '../GameMovie';
import { arrange } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import { rounded } from '../screens/materials';
import { personOf } from './people';
import { evenLines, textsOf, type SceneName } from './texts';

const sheet = new Sheet('art/game/scenes/dialogues.svg');

/** His panel, and he himself in front of its left end. His hat leaves the mana above it to be seen. */
const warden = (movie: GameMovie): Character =>
  movie.clip(clip => {
    clip.place(sheet.draw(movie, 'panel'), { x: 19, y: -221, scaleX: 0.965, scaleY: 0.95 });
    clip.place(personOf('Warden').draw(movie), { x: 88, y: 224, scale: 0.5 });
  });

/** Where the last words of the practice stand, when the Warden has left the field to the player. */
const lastWords = { x: 210, y: 62, width: 340, height: 30 };

/** The text changes with the page; the game may write its own. */
export const lesson =
  (name: SceneName & ('battle_tut_lesson' | `tut${string}`), [shiftX, shiftY] = [0, 0]): Program =>
  movie =>
    movie.clipOf(name, clip => {
      // Nobody opens the lessons of battles.
      const pages = textsOf(name === 'tutBattle_mc' ? 'battle_tut_lesson' : name);
      const { x, y, width, height, letters } = placeOf('battle_tut_lesson').children.get('tutorial_text_')!;
      const panel = clip.place(movie.share(warden), { x: shiftX, y: shiftY });
      const isText = (child: string): boolean => child === 'tutorial_text_';
      const { btn_next } = arrange(movie, clip, rows[name].children!, placeOf(name), { only: child => !isText(child) });
      const isNamed = Object.keys(rows[name].children!).some(isText);
      let text: Placed | undefined;
      return frame => {
        text?.remove();
        const words = pages[frame - 1]!.text;
        // The practice goes on after the last lesson; other clips close with it.
        const isOver = name === 'battle_tut_lesson' && frame === pages.length;
        if (isOver) {
          const { x: left, y: above, width: across, height: down } = lastWords;
          panel.replace(movie.shape(pen => rounded(pen.fill([0x2a1f42, 0.8]), [left, above, across, down], 15)));
          btn_next!.change({ visible: false });
        }
        const place = isOver ? { ...lastWords, y: lastWords.y + 2 } : { x: x + shiftX, y: y + shiftY, width, height };
        const field = movie.textField({
          width: place.width,
          height: place.height,
          align: isOver ? 'center' : 'left',
          text: isOver ? words : evenLines(words, 42, 12).join('<br>'),
          font: movie.sans,
          size: letters!.size,
          color: colors.cream,
          isHTML: true,
          isMultiline: true,
          wrapsWords: true,
        });
        text = clip.place(field, { x: place.x, y: place.y, depth: 9, ...(isNamed && { name: 'tutorial_text_' }) });
      };
    });
