import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';
import { openScreen } from './openScreen';
import { isTold, ofHero } from './story';

/** How a hero's story begins. */
export class StoryOpening extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::StoryOpening');
  }

  private mGF: Obj<GameFramework> = null!;
  private readonly appearance = new Appearance<StoryOpening>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU');
    this.gotoAndPlay(1);
    this.appearance.on(this, MouseEvent.CLICK, this['nextClick']);
    trace('init opening 1  ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    this.mGF = null!;
    trace('destroy opening 1  ... ok !');
  }

  private nextClick(event: MouseEvent): void {
    if (!isTold(this)) return;
    openScreen(ofHero(this.mGF, 'story_opening2_mc'), this.mGF);
    this.destroy();
  }
}
