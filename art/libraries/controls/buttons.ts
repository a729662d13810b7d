/** Controls that are pressed: the arrow pad, key buttons, fire and start. */
import type { Character } from '../../../src/swf/author/Character';
import { glow } from '../../../src/swf/author/filters';
import type { Font } from '../../../src/swf/author/Font';
import type { Movie } from '../../../src/swf/author/Movie';
import type { Point } from '../../../src/swf/author/styles';
import type { Placed } from '../../../src/swf/author/Timeline';
import { box, disc, plate, soft } from '../forms';
import type { Look } from '../looks';
import { stateful } from './states';

/** The arrow that points up, about the middle of the pad; the others are turned from it. */
const arrow: readonly Point[] = [
  [-29, -78],
  [29, -78],
  [29, -36],
  [0, -7],
  [-29, -36],
];
const tip: readonly Point[] = [
  [-11, -49],
  [0, -63],
  [11, -49],
];
const turn = ([x, y]: Point, quarters: number): Point =>
  [[x, y] as const, [-y, x] as const, [-x, -y] as const, [y, -x] as const][quarters]!;

export function arrows(movie: Movie, look: Look): Character {
  const parts = ['btnUp', 'btnRight', 'btnDown', 'btnLeft'].map((name, quarters) => {
    const outline = arrow.map(point => turn(point, quarters));
    const [left, top] = [0, 1].map(axis => Math.min(...outline.map(point => point[axis]!)) - 1) as [number, number];
    // Each arrow begins at its own corner: that is where its picture is put.
    const place = ([x, y]: Point): Point => [x - left, y - top];
    const bottom = Math.max(...outline.map(([, y]) => y)) - top;
    const part = stateful(movie, look, (pen, coat) => {
      plate(pen, soft(outline.map(place), 10), coat, 0, bottom);
      soft(tip.map(point => place(turn(point, quarters))), 3)(pen.fill(coat.mark), 0); // prettier-ignore
    });
    return { part, name, x: 84 + left, y: 83 + top };
  });
  return movie.clip(clip => {
    for (const { part, ...look } of parts) clip.place(part, look);
  });
}

const KEY = 84;
/** Sizes of captions with one letter, two and so on. */
const captions = [42, 35, 27, 22, 21];

/** A key with its name on it, which scripts write. */
export function key(movie: Movie, look: Look, font: Font): Character {
  const fields = captions.map(size =>
    movie.textField({ width: KEY - 8, height: size * 1.4 + 4, font, size, color: 0xffffff, align: 'center' }),
  );
  const mcTF = movie.clip(clip => {
    let shown: Placed | undefined;
    fields.forEach((field, i) => {
      shown?.remove();
      // The letters' middle, not the line's, is to be at the middle.
      shown = clip.place(field, { name: 'TF', depth: 1, x: 4 - KEY / 2, y: -0.71 * captions[i]! - 2 });
      clip.frame();
    });
  });
  const filters = [glow(0x2a1745, { blurX: 4, blurY: 4, strength: 3 })];
  const btn = movie.clip(clip => clip.place(mcTF, { name: 'mcTF', filters }));
  let caption: Placed;
  return stateful(
    movie,
    look,
    (pen, coat) => {
      plate(pen, disc(KEY / 2, KEY / 2 - 1, KEY / 2 - 3), coat, 2, KEY - 4);
      // The name has a light colour in all states.
      if (coat === look.down) disc(KEY / 2, KEY / 2 - 1, KEY / 2 - 11)(pen.fill(coat.mark), 0);
    },
    (clip, state) => {
      // As clear as the signs on other controls.
      const { mark } = look[state];
      const alpha = typeof mark === 'number' ? 1 : mark[1];
      if (state === 'up') caption = clip.place(btn, { name: 'btn', x: KEY / 2, y: KEY / 2 - 1, alpha });
      else caption.change({ alpha });
    },
  );
}

/** Cross hairs. */
export const fire = (movie: Movie, look: Look): Character =>
  stateful(movie, look, (pen, coat) => {
    const c = 55;
    plate(pen, disc(c + 1, c, 53), coat, 2, 108);
    pen
      .fill(null)
      .line(4, coat.mark)
      .circle(c + 1, c, 23);
    for (let quarters = 0; quarters < 4; quarters++) {
      const [x, y] = turn([0, -1], quarters);
      pen.moveTo(c + 1 + 14 * x, c + 14 * y).lineTo(c + 1 + 34 * x, c + 34 * y);
    }
    pen
      .line(null)
      .fill(coat.mark)
      .circle(c + 1, c, 3.5);
  });

/** Starts and stops: a triangle and two bars. */
export const start = (movie: Movie, look: Look): Character =>
  stateful(movie, look, (pen, coat) => {
    plate(pen, box(2, 1, 80, 37, 18), coat, 1, 38);
    soft([[24, 10], [42, 19.5], [24, 29]], 3)(pen.fill(coat.mark), 0); // prettier-ignore
    for (const x of [47, 55]) box(x, 11, 5, 17, 1.5)(pen, 0);
  });
