import type { SimpleButton } from '../../display/SimpleButton';
import type { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { TextField } from '../../text/TextField';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';

const ARMY_PAGE = 2;

/** Pages that explain the game, above whatever asked for them. Each frame is one. */
export class Help extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::Help');
  }

  declare btn_close: SimpleButton;
  declare btn_next: SimpleButton;
  declare btn_prev: SimpleButton;
  declare page: TextField;

  private mGF: Obj<GameFramework> = null!;
  private readonly appearance = new Appearance<Help>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU2', {
      btn_close: this.closeClick,
      btn_next: this.nextClick,
      btn_prev: this.prevClick,
    });
    this.setPage(1);
    trace('init help ... ok !');
  }

  setPage(page: int = 1): void {
    this.gotoAndStop(page);
    this.page.htmlText = `${this.currentFrame} / ${this.totalFrames}`;
  }

  destroy(): void {
    this.appearance.end();
    this.mGF = null!;
    trace('destroy help ... ok !');
  }

  /** The army's board opens the help at its own page, but not for those who have turned to that one before. */
  private markRead(): void {
    if (this.currentFrame === ARMY_PAGE) this.mGF.datMgr.help_formation = 1;
  }

  private closeClick(event: MouseEvent): void {
    this.markRead();
    this.destroy();
  }

  private nextClick(event: MouseEvent): void {
    this.markRead();
    this.setPage(Math.min(this.currentFrame + 1, this.totalFrames));
  }

  private prevClick(event: MouseEvent): void {
    this.markRead();
    this.setPage(Math.max(this.currentFrame - 1, 1));
  }
}
