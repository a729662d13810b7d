import { Point } from '../../core/geom/Point';
import type { MovieClip } from '../../display/MovieClip';
import { gameClass } from '../../kernel/class';
import { pageLoader } from '../../kernel/pageLoader';
import type { Any } from '../recordTypes';
import { create } from '../symbols/create';
import { GameFramework } from './GameFramework';
import { Gamepad } from './Gamepad';

interface Screen {
  init(mGF: GameFramework): void;
}

/** Makes the game and opens its first two screens. */
export class Main {
  static {
    gameClass(this, 'Game::Main');
  }

  private mGF: Any<GameFramework | null> = null;

  init(root: Any<MovieClip>): void {
    const framework = (this.mGF = new GameFramework());
    framework.initialise(root);
    Gamepad.initialize(root.stage!, new Point(framework.screenWidth, framework.screenHeight));
  }

  startPreloader(): void {
    create<Screen>('preloader_mc').init(this.mGF!);
  }

  startGame(): void {
    create<Screen>('cover_mc').init(this.mGF!);
    // The title had the connection to itself.
    void pageLoader?.load('rest');
  }
}
