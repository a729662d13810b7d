/**
 * The touch controls, in two looks, and the border around the game. Frames 1 to 3 of a control, or of each of its parts, show it up,
 * pressed and disabled. Sizes are those of the theme files: six keys fill a side of the screen.
 */
import type { Character } from '../../../src/swf/author/Character';
import { Movie } from '../../../src/swf/author/Movie';
import { linear } from '../../../src/swf/author/styles';
import sans from '../../fonts/sans.ttf?bytes';
import { wordmark } from '../logo';
import { transparentLook, windowLook } from '../looks';
import { arrows, fire, key, start } from './buttons';
import { brake, gas, pair } from './pedals';
import { camera, joystick, wheel } from './sticks';

export default function make(): Movie {
  const movie = new Movie({ width: 1024, height: 538, frameRate: 24 });
  const font = movie.font(sans(), { name: 'Myriad Pro', id: 81 });

  for (const [look, suffix] of [
    [windowLook, ''],
    [transparentLook, 'Transparent'],
  ] as const) {
    const isOverGame = suffix !== '';
    const link = (name: string, control: Character): Character => movie.link(`Developer${name}${suffix}`, control);
    link('ArrowsControl', arrows(movie, look));
    link('ButtonsControl', key(movie, look, font));
    link('CameraControl', camera(movie, look));
    link('JoysticControl', joystick(movie, look));
    const brakePedal = link('PedalBrakeControl', brake(movie, look));
    const gasPedal = link('PedalGasControl', gas(movie, look, isOverGame));
    link('PedalControl', pair(movie, brakePedal, gasPedal));
    link('ShooterFireControl', fire(movie, look));
    link('SystemButton', start(movie, look));
    link('WheelRotateControl', wheel(movie, look, isOverGame));
  }
  movie.link('DeveloperJoysticControl2', joystick(movie, windowLook));
  movie.link('DeveloperSystemButton1', start(movie, windowLook));

  // Strips repeat the first column of their piece, lines take their colour from its corner.
  const border = {
    left_BG: [150, 538, linear([0x3d2760, 0x2a1745, 0x1b0e2e], [0, 0], [0, 538])],
    down_bg: [150, 60, linear([0x2a1745, 0x37225a], [0, 0], [0, 60])],
    hor_line: [150, 2, 0xb98a3c],
    ver_line: [2, 538, 0xb98a3c],
    ver_line_2: [2, 60, 0x5a4080],
  } as const;
  for (const [name, [width, height, paint]] of Object.entries(border)) {
    const piece = movie.shape(pen => pen.fill(paint).rect(0, 0, width, height));
    movie.link(
      `Developer_${name}`,
      movie.clip(clip => clip.place(piece)),
    );
  }

  const logo = movie.shape(pen => wordmark(pen, 75, 18, 0xcdbbe6));
  const holding = (look: object): Character => movie.clip(clip => clip.place(logo, look));
  const inner = movie.link('logo_cvn1', holding({}));
  movie.link(
    'logo_cvn',
    movie.clip(clip => clip.place(inner, { name: 'logo' })),
  );
  movie.link('logo_cvn2', holding({ scale: 0.8 }));
  return movie;
}
