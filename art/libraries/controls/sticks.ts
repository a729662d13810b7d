/** Controls with a base and a part that moves over it: joystick, camera pad, steering wheel. */
import type { Character } from '../../../src/swf/author/Character';
import type { Movie } from '../../../src/swf/author/Movie';
import type { Outline } from '../../../src/swf/author/Outline';
import { linear, radial, type Color, type Paint, type Point } from '../../../src/swf/author/styles';
import type { Placed } from '../../../src/swf/author/Timeline';
import { box, disc, plate, soft, type Coat, type Form } from '../forms';
import type { Look } from '../looks';
import { stateful } from './states';

const SIZE = 168;
const MIDDLE = SIZE / 2;
const KNOB = 82;
/** Between the base and the edges of the screen and the game. */
const AIR = 6;

/** Where the marks stand, from the middle, and how they are turned. */
const directions = { up: [0, -1, 0], right: [1, 0, 90], down: [0, 1, 180], left: [-1, 0, 270] } as const;

/** What doesn't move only gets a bright rim while a finger is there. */
function groundLook({ up, down, disabled }: Look): Look {
  const ground = (coat: Coat): Coat => ({ ...coat, face: [coat.face[1], coat.face[0]] });
  return { up: ground(up), down: { ...ground(up), rim: down.rim }, disabled: ground(disabled) };
}

/** The base. Scripts hide the marks of directions that don't count. */
function base(movie: Movie, look: Look, form: Form, reach: number): Character {
  const mark = movie.shape(pen => soft([[-9, 5], [0, -6], [9, 5]], 3)(pen.fill(look.up.mark), 0)); // prettier-ignore
  const arrow = movie.clip(clip => clip.place(mark));
  const marks: Placed[] = [];
  return stateful(
    movie,
    groundLook(look),
    (pen, coat) => {
      plate(pen, form, coat, 2, SIZE - 4);
      disc(MIDDLE, MIDDLE, KNOB / 2 + 5)(pen.fill([0x0d0618, 0.2]), 0);
    },
    (clip, state) => {
      if (state === 'up')
        for (const [name, [x, y, rotation]] of Object.entries(directions))
          marks.push(clip.place(arrow, { name, x: MIDDLE + x * reach, y: MIDDLE + y * reach, rotation, alpha: 0.65 }));
      else for (const placed of marks) placed.change({ alpha: state === 'down' ? 1 : 0.4 });
    },
  );
}

/** A hollow for the thumb. */
function hollow(pen: Outline, { face, rim }: Coat): void {
  plate(pen, disc(KNOB / 2, KNOB / 2 - 1, KNOB / 2 - 3), { face, rim, mark: 0, shadow: [0x0d0618, 0.3] }, 2, KNOB - 4);
  const shine: Color[] = [
    [0x0d0618, 0.26],
    [0x0d0618, 0.1],
    [0xffffff, 0.26],
  ];
  pen.fill(linear(shine, [0, 12], [0, KNOB - 14])).circle(KNOB / 2, KNOB / 2 - 1, KNOB / 2 - 12);
}

/** An eye. */
function eye(pen: Outline, coat: Coat): void {
  hollow(pen, coat);
  const [x, y] = [KNOB / 2, KNOB / 2 - 1];
  pen.fill(null).line(3.2, coat.mark);
  pen
    .moveTo(x - 17, y)
    .curveTo(x, y - 19, x + 17, y)
    .curveTo(x, y + 19, x - 17, y)
    .line(null);
  pen.fill(coat.mark).circle(x, y, 5);
}

function stick(movie: Movie, look: Look, form: Form, reach: number, draw: typeof hollow): Character {
  const bg = base(movie, look, form, reach);
  const knob = stateful(movie, look, draw);
  return movie.clip(clip => {
    clip.place(bg, { name: 'bg' });
    clip.place(knob, { name: 'btnJoystic', x: MIDDLE - KNOB / 2, y: MIDDLE - KNOB / 2 });
  });
}

export const joystick = (movie: Movie, look: Look): Character =>
  stick(movie, look, disc(MIDDLE, MIDDLE - 1, MIDDLE - AIR), 60, hollow);

export const camera = (movie: Movie, look: Look): Character =>
  stick(movie, look, box(AIR, AIR - 1, SIZE - 2 * AIR, SIZE - 2 * AIR, 42), 61, eye);

const WHEEL = 148;

/** A rim, three spokes and a hub. */
function steering(pen: Outline, { face, rim, mark }: Coat): void {
  const c = WHEEL / 2;
  const ends: Point[] = [10, 170, 90].map(angle => {
    const turn = (angle * Math.PI) / 180;
    return [c + 60 * Math.cos(turn), c + 60 * Math.sin(turn)];
  });
  const frame = (width: number, paint: Paint): void => {
    pen.line(width, paint).circle(c, c, 62);
    for (const end of ends) pen.moveTo(c, c).lineTo(...end);
  };
  // Opaque, as the strokes cross each other.
  const solid = (color: Color): number => (typeof color === 'number' ? color : color[0]);
  frame(17, solid(rim));
  frame(13, linear(face.map(solid), [0, 8], [0, WHEEL - 8]));
  pen.line(null).fill(solid(rim)).circle(c, c, 25);
  pen.fill(radial([solid(face[0]), solid(face[1])], [c, c - 8], 32)).circle(c, c, 22.5);
  // Tells how far the wheel is turned.
  pen.fill(solid(mark)).rect(c - 3, 6.5, 6, 11);
}

/** Lets the game shine through. */
const opacity = { up: 0.7, down: 0.9, disabled: 0.25 };

export function wheel(movie: Movie, look: Look, isOverGame: boolean): Character {
  const bg = stateful(movie, groundLook(look), (pen, coat) =>
    plate(pen, disc(MIDDLE, MIDDLE - 1, MIDDLE - AIR), coat, 2, SIZE - 4),
  );
  const turning = stateful(movie, look, steering, (_, state, picture) => {
    if (isOverGame) picture.change({ alpha: opacity[state] });
  });
  return movie.clip(clip => {
    clip.place(bg, { name: 'bg' });
    clip.place(turning, { name: 'btnWheel', x: MIDDLE - WHEEL / 2, y: MIDDLE - 1 - WHEEL / 2 });
  });
}
