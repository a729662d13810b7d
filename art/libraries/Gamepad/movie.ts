/** What the gamepad's components are bound to: empty clips, which they fill with pictures of the theme's symbols. */
import { Movie } from '../../../src/swf/author/Movie';
import sans from '../../fonts/sans.ttf?bytes';

const components = {
  'ui.base': ['BaseComponent', 'ThemeBackground'],
  'themes.developer': [
    'DevArrows',
    'DevBackground',
    'DevBaseComponent',
    'DevButton',
    'DevCamera',
    'DevCheckBox',
    'DevJoystick',
    'DevPedal',
    'DevPedalBrake',
    'DevPedalGas',
    'DevShooterFire',
    'DevSysButton',
    'DevWheelRotate',
  ],
};

export default function make(): Movie {
  const movie = new Movie({ width: 1024, height: 538, frameRate: 24 });
  movie.font(sans(), { name: 'Myriad Pro', id: 101 });
  for (const [place, names] of Object.entries(components))
    for (const name of names)
      movie.link(
        `com.quillfenlab.${place}.${name}`,
        movie.clip(clip => clip.frame()),
      );
  return movie;
}
