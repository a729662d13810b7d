import { gaits, type GaitName } from '../../../art/demo/gaits';
import { as3, closure } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';

/** Stands, walks or runs; his timeline has a round of each under its name. */
export class Watchman extends MovieClip {
  static {
    as3(this, '__00000000000000000000000000000de3.Demo::Watchman');
  }

  /** What he does from the next step on. */
  gait: GaitName = 'walk';

  constructor() {
    super();
    this.gotoAndPlay(this.gait);
    for (const { name, frame } of this.currentLabels) {
      const { frames } = gaits[name as GaitName];
      // A foot passes the other twice in each round, and only then he can change his pace without stumbling.
      const half = frame - 1 + frames / 2;
      this.addFrameScript(half, closure(this, 'changeGait'), frame + frames - 2, closure(this, 'beginRound'));
    }
  }

  changeGait(): void {
    if (this.gait !== this.currentLabel) this.gotoAndPlay(this.gait);
  }

  beginRound(): void {
    this.gotoAndPlay(this.gait);
  }
}
