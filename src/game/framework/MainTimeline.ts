import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import { Quillfen } from '../../wrapper/Quillfen';
import { BackgroundMgr } from '../battle/BackgroundMgr';
import type { Any } from '../recordTypes';
import { fitsContract } from '../symbols/drawn';
import { Partner } from '../symbols/Partner';
import { Main } from './Main';

/**
 * The root timeline of the game's movie. On frame 1 it waits for the host and then for the rest of the movie, whose loading page sends
 * it on; on frame 5 the game is played.
 */
export class MainTimeline extends MovieClip {
  static {
    gameClass(this, 'Thornwatch_fla::MainTimeline');
  }

  declare gme: Any<Main>;

  constructor() {
    super();
    this.addFrameScript(
      0,
      () => this.frame1(),
      4,
      () => this.frame5(),
    );
  }

  private frame1(): void {
    this.stop();
    if (import.meta.env.DEV && !fitsContract(this)) return;
    BackgroundMgr.ttr = this.stage!;
    const main = (this.gme = new Main());
    main.init(this);
    Quillfen.disableLeaderboard();
    Quillfen.initializeAsync(Partner.bundleID).then(() => main.startPreloader());
  }

  private frame5(): void {
    this.stop();
    Quillfen.startGameAsync().then(() => this.gme.startGame());
  }
}
