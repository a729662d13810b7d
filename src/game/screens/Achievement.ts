import type { MovieClip as PublicMovieClip } from '../../display/MovieClip';
import type { SimpleButton } from '../../display/SimpleButton';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import { achievements } from '../tables/achievements';
import type { GameFramework } from '../framework/GameFramework';
import { twoDigits } from '../tables/items';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';

/** "01" to "10". */
const numbers = achievements.map((_, i) => twoDigits(i + 1) as '01');

/** A badge for each achievement: not earned, earned, or earned and not seen yet. */
export class Achievement extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::Achievement');
  }

  declare btn_close: SimpleButton;
  declare achiev_01: PublicMovieClip;
  declare achiev_02: PublicMovieClip;
  declare achiev_03: PublicMovieClip;
  declare achiev_04: PublicMovieClip;
  declare achiev_05: PublicMovieClip;
  declare achiev_06: PublicMovieClip;
  declare achiev_07: PublicMovieClip;
  declare achiev_08: PublicMovieClip;
  declare achiev_09: PublicMovieClip;
  declare achiev_10: PublicMovieClip;

  private mGF: Obj<GameFramework> = null!;
  private readonly appearance = new Appearance<Achievement>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    // Another device may have brought what was missing.
    mGF.achievementCheck();
    this.appearance.begin(mGF, 'contMENU', { btn_close: this.closeClick });
    for (const number of numbers) {
      const badge = this[`achiev_${number}`];
      this.appearance.on(badge, MouseEvent.MOUSE_OVER, this.badgeOver);
      badge.buttonMode = true;
      badge.gotoAndStop(mGF.datMgr[`achive_${number}`] + 1);
    }
    trace('init achievement ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    this.mGF = null!;
    trace('destroy achievement ... ok !');
  }

  private badgeOver({ currentTarget: badge }: MouseEvent): void {
    const { datMgr, utilMgr } = this.mGF;
    const { title, info, count } = achievements[numbers.findIndex(number => this[`achiev_${number}`] === badge)]!;
    utilMgr.infoTip(badge as PublicMovieClip, 10, title, '', count ? `${info} \n${count(datMgr)}` : info);
  }

  private closeClick(event: MouseEvent): void {
    const { datMgr } = this.mGF;
    for (const number of numbers) datMgr[`achive_${number}`] = Math.min(datMgr[`achive_${number}`], 1);
    this.mGF.requestSave();
    this.destroy();
  }
}
