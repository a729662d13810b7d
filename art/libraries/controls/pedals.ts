/** Pedals, and how far the gas is down: beside the game on a gauge, over it with a needle. */
import type { Character } from '../../../src/swf/author/Character';
import type { Movie } from '../../../src/swf/author/Movie';
import type { Outline } from '../../../src/swf/author/Outline';
import type { Placed } from '../../../src/swf/author/Timeline';
import { box, plate, soft, type Coat } from '../forms';
import type { Look } from '../looks';
import { stateful } from './states';

const WIDTH = 78;
/** Between a pedal and the edges of the screen and the game. */
const AIR = 3;
const PLATE = WIDTH - 2 * AIR;
const GAS = 126;
const BRAKE = 84;

/** A plate with grooves for the sole. */
function pedal(pen: Outline, coat: Coat, x: number, height: number, grooves: { width: number; top: number }): void {
  plate(pen, box(x + 1, 1, PLATE - 2, height - 5, 18), coat, 1, height - 4);
  for (let y = grooves.top; y < height - 18; y += 13) box(x + 12, y, grooves.width, 5, 2.5)(pen.fill(coat.mark), 0);
}

export const brake = (movie: Movie, look: Look): Character =>
  stateful(movie, look, (pen, coat) => pedal(pen, coat, AIR, BRAKE, { width: PLATE - 24, top: 18 }));

const SEGMENTS = 10;
const STEP = 10;

/** Ten lights in a bed that stands on the clip's own place. */
function gauge(movie: Movie, look: Look): Character {
  const light = (color: number): Character => {
    const picture = movie.shape(pen => box(0, 0, 10, STEP - 2, 2)(pen.fill(color), 0));
    return movie.clip(clip => clip.place(picture));
  };
  const [green, yellow, red] = [0x7fe07a, 0xffd257, 0xff6f5a].map(light);
  const lights: Placed[] = [];
  const height = SEGMENTS * STEP + 4;
  return stateful(
    movie,
    look,
    pen => box(-8, -height, 16, height, 5)(pen.fill([0x160a26, 0.75]), 0),
    (clip, state) => {
      if (state === 'down')
        for (let i = 1; i <= SEGMENTS; i++)
          lights.push(
            clip.place(i > 8 ? red! : i > 5 ? yellow! : green!, { name: `seg${i}`, x: -5, y: -1 - i * STEP }),
          );
      else for (const placed of lights) placed.remove();
    },
  );
}

/** Points up from the middle of the pedal's dial. */
const needle = (movie: Movie, look: Look): Character =>
  stateful(movie, look, (pen, { mark }) => {
    soft([[-4.5, -1], [0, -25], [4.5, -1]], 1.5)(pen.fill(mark), 0); // prettier-ignore
  });

/** Marks from one side over the top to the other. */
function dial(pen: Outline, { mark }: Coat): void {
  pen.fill(null).line(2.5, mark);
  for (let angle = -90; angle <= 90; angle += 30) {
    const [x, y] = [Math.sin((angle * Math.PI) / 180), -Math.cos((angle * Math.PI) / 180)];
    pen.moveTo(PLATE / 2 + 22 * x, GAS / 2 + 22 * y).lineTo(PLATE / 2 + 27 * x, GAS / 2 + 27 * y);
  }
  pen
    .line(null)
    .fill(mark)
    .circle(PLATE / 2, GAS / 2, 4);
}

export function gas(movie: Movie, look: Look, hasNeedle: boolean): Character {
  const grooves = hasNeedle ? { width: PLATE - 24, top: 78 } : { width: 27, top: 18 };
  const bg = stateful(movie, look, (pen, coat) => {
    pedal(pen, coat, 0, GAS, grooves);
    if (hasNeedle) dial(pen, coat);
  });
  const indicator = (hasNeedle ? needle : gauge)(movie, look);
  const place = hasNeedle ? { x: WIDTH / 2, y: GAS / 2 } : { x: WIDTH - 19, y: GAS - 12 };
  return movie.clip(clip => {
    // A control's parts begin at their corners.
    clip.place(bg, { name: 'bg', x: AIR });
    clip.place(indicator, { name: 'btnArrow', ...place });
  });
}

export const pair = (movie: Movie, pedalBrake: Character, pedalGas: Character): Character =>
  movie.clip(clip => {
    clip.place(pedalBrake, { name: 'pedalBrake', y: GAS - BRAKE });
    clip.place(pedalGas, { name: 'pedalGas', x: WIDTH + 12 });
  });
