import type { SimpleButton } from '../../display/SimpleButton';
import type { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { Any } from '../recordTypes';
import { Appearance } from './Appearance';

/** Lessons to page through. The game shows none of these. */
export class TutInGame extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::TutInGame');
  }

  declare btn_close: SimpleButton;
  declare btn_next: SimpleButton;

  private readonly appearance = new Appearance<TutInGame>(this);

  init(mGF: Any<GameFramework>): void {
    this.appearance.begin(mGF, 'contMENU', { btn_next: this.nextClick, btn_close: this.closeClick });
    this.gotoAndStop(1);
    trace('init tut ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    trace('destroy tut ... ok !');
  }

  private nextClick(event: MouseEvent): void {
    if (this.currentFrame < this.totalFrames) this.nextFrame();
    else this.destroy();
  }

  private closeClick(event: MouseEvent): void {
    this.destroy();
  }
}
