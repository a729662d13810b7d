import type { MovieClip as PublicMovieClip } from '../../display/MovieClip';
import type { SimpleButton } from '../../display/SimpleButton';
import { Event } from '../../events/Event';
import type { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { TextField } from '../../text/TextField';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';

const kilobytes = (bytes: number): string => `${Math.round(bytes / 1024)} kb`;

/** Shows how much of the game's movie is there, and sends the root timeline on when that is all. */
export class Preloader extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::Preloader');
  }

  declare btn_developer: SimpleButton;
  declare btn_play: SimpleButton;
  declare btn_sponsor: SimpleButton;
  declare progress_bar: PublicMovieClip;
  declare progress_info: TextField;

  private mGF: Obj<GameFramework> = null!;
  private percent: int = 0;
  private readonly appearance = new Appearance<Preloader>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU');
    this.appearance.on(this, Event.ENTER_FRAME, this.showProgress);
    this.btn_play.visible = false;
    trace('init preloader ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    trace('destroy preloader ... ok !');
  }

  private showProgress(event: Event): void {
    const { bytesLoaded, bytesTotal } = this.mGF.stageRoot.loaderInfo!;
    this.percent = bytesTotal ? Math.round((bytesLoaded / bytesTotal) * 100) : 0;
    this.progress_bar.scaleX = this.percent / 100;
    this.progress_info.htmlText = `${kilobytes(bytesLoaded)} / ${kilobytes(bytesTotal)}`;
    if (bytesLoaded !== bytesTotal) return;
    trace('Done loading');
    this.playClick();
  }

  private playClick(event: MouseEvent | null = null): void {
    this.destroy();
    this.mGF.stageRoot.gotoAndPlay(2);
  }
}
