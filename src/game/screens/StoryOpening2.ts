import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';
import { openScreen } from './openScreen';
import { isTold } from './story';

/** Leads into the game: to the first lesson, or to the world map for those who have had it. */
export class StoryOpening2 extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::StoryOpening2');
  }

  private mGF: Obj<GameFramework> = null!;
  private readonly appearance = new Appearance<StoryOpening2>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU');
    this.gotoAndPlay(1);
    this.appearance.on(this, MouseEvent.CLICK, this.nextClick);
    trace('init opening 2  ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    this.mGF = null!;
    trace('destroy opening 2  ... ok !');
  }

  private nextClick(event: MouseEvent): void {
    if (!isTold(this)) return;
    const { mGF } = this;
    const { datMgr } = mGF;
    if (datMgr.help_battle > 0) {
      openScreen('worldmap_mc', mGF);
      mGF.requestSave();
    } else {
      openScreen('battle_tut_mc', mGF);
      datMgr.help_battle = 1;
    }
    this.destroy();
  }
}
