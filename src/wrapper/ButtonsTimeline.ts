import { as3 } from '../kernel/class';
import { MovieClip } from '../swf/instance/MovieClip';
import { symbolOf } from './libraries';
import { Logo } from './Logo';
import { MoreGames } from './MoreGames';

/** The root timeline of the badges' library: shows both. */
export class MainTimeline extends MovieClip {
  static {
    as3(this, 'Buttons_fla::MainTimeline');
  }

  constructor() {
    super();
    this.constructFromTag(symbolOf('buttons', 'Buttons_fla.MainTimeline'));
    this.addFrameScript(0, () => {
      this.addChild(new Logo(1024, 768));
      this.addChild(new MoreGames(1024, 768));
    });
  }
}
