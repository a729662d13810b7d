/** Dialogues before and after battles, the heroes' stories, transitions and lessons, as plain boxes. */
import { scenes as rows } from '../../../src/game/symbols/contract';
import type { Character } from '../../../src/swf/author/Character';
import { box, colorOf, colors } from '../boxes';
import type { Program, Programs } from '../GameMovie';
import { arrange, type Look } from '../screens/arrange';
import { placeOf } from '../screens/layout';
import { lessons } from './lessons';

type Name = keyof typeof rows;

/** A picture for each page, and the buttons above them, which stay the same. */
const pages =
  (name: Name, layout = name as string): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const { frames, children = {} } = rows[name];
      const pictures = Array.from({ length: frames }, (_, i) =>
        box(movie, [24, 318, 652, 146], i % 2 ? colors.cloth : colors.wood, { label: `${name} ${i + 1}/${frames}` }),
      );
      const picture = clip.place(pictures[0]!);
      arrange(movie, clip, children, placeOf(layout));
      return frame => frame > 1 && picture.replace(pictures[frame - 1]!);
    });

/** A land, a light that crosses it, and the story's name. */
const story =
  (name: Name): Program =>
  movie =>
    movie.clipOf(name, clip => {
      clip.place(box(movie, [0, 0, 700, 470], colors.night));
      clip.place(box(movie, [0, 350, 700, 120], colors.ink, { label: name }));
      const light = clip.place(
        movie.shape(pen => pen.fill(colors.light).circle(0, 0, 30)),
        { y: 300 },
      );
      return frame => light.change({ x: 60 + (560 * (frame - 1)) / rows[name].frames });
    });

/** Two halves that meet in the middle: `openness` tells how far they are apart, from 0 to 1. */
const curtain =
  (name: 'transisi_start_mc' | 'transisi_end_mc', openness: (frame: int) => number): Program =>
  movie =>
    movie.clipOf(name, clip => {
      const half = movie.shape(pen => pen.fill(colors.ink).rect(-800, 0, 800, 470));
      const [left, right] = [clip.place(half), clip.place(half)];
      return frame => {
        const x = 350 * openness(frame);
        left.change({ x: 350 - x });
        right.change({ x: 350 + x, scaleX: -1 });
      };
    });

const between = (frame: int, from: int, to: int): number => Math.min(1, Math.max(0, (frame - from) / (to - from)));

/** The Warden's lesson: its text changes with the page. */
const lesson: Program = movie =>
  movie.clipOf('battle_tut_lesson', clip => {
    const layout = placeOf('battle_tut_lesson');
    clip.place(box(movie, [40, 84, 630, 134], colors.wood));
    const { x, y, width, height, letters } = layout.children.get('tutorial_text_')!;
    arrange(movie, clip, rows.battle_tut_lesson.children!, layout, { only: name => name !== 'tutorial_text_' });
    let text: ReturnType<typeof clip.place> | undefined;
    return frame => {
      text?.remove();
      const field = movie.textField({
        width,
        height,
        text: lessons[frame - 1]!,
        font: movie.sans,
        size: letters!.size,
        color: colors.cream,
        isHTML: true,
        isMultiline: true,
        wrapsWords: true,
      });
      text = clip.place(field, { name: 'tutorial_text_', x, y, depth: 9 });
    };
  });

/** Six pictures of the end of a battle: three heroes who won, three who lost. */
export const resultPicture: Look = (movie, { width, height }): Character =>
  movie.clip(clip => {
    const pictures = ['Nico', 'Hilma', 'Amos', 'Nico lost', 'Hilma lost', 'Amos lost'].map((label, i) =>
      box(movie, [0, 0, width, height], colorOf(i), { label }),
    );
    const picture = clip.place(pictures[0]!);
    for (const next of pictures.slice(1)) {
      clip.frame();
      picture.replace(next);
    }
  });

function programOf(name: Name): Program {
  if (name === 'battle_tut_lesson') return lesson;
  if (name === 'transisi_start_mc') return curtain(name, frame => between(frame, 1, 25));
  if (name === 'transisi_end_mc') return curtain(name, frame => 1 - between(frame, 1, 20) + between(frame, 28, 38));
  if (name.includes('story')) return story(name);
  return pages(name, name.startsWith('tut') ? name : 'cutscenes');
}

export const scenes = Object.fromEntries((Object.keys(rows) as Name[]).map(name => [name, programOf(name)])) as Pick<
  Programs,
  Name
>;
