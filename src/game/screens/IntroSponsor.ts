import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { navigateToURL } from '../../net/navigateToURL';
import { URLRequest } from '../../net/URLRequest';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { HostManager } from '../framework/HostManager';
import type { Any, Obj } from '../recordTypes';
import { Appearance } from './Appearance';
import { openScreen } from './openScreen';

/** Shows a sponsor before the title, and leads to his page. Nothing creates it. */
export class IntroSponsor extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::IntroSponsor');
  }

  private mGF: Obj<GameFramework> = null!;
  private readonly appearance = new Appearance<IntroSponsor>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU');
    this.appearance.on(this, MouseEvent.CLICK, this.mouseClick);
    this.appearance.on(this, Event.ENTER_FRAME, this.frameHandle);
    trace('init sponsor ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    trace('destroy sponsor ... ok !');
  }

  private mouseClick(event: MouseEvent): void {
    // A page that has a sponsor sets it.
    const { _link_sponsor: address } = this.mGF.hostMgr as HostManager & { _link_sponsor?: string };
    if (!address) return;
    navigateToURL(new URLRequest(address), '_blank');
  }

  private frameHandle(event: Event): void {
    if (this.currentFrame < this.totalFrames) return;
    openScreen('cover_mc', this.mGF);
    this.destroy();
  }
}
