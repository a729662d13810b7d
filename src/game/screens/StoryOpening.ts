import { paintAhead } from '../../display/cache/paintAhead';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { GameFramework } from '../framework/GameFramework';
import type { Any, Obj } from '../recordTypes';
import { create } from '../symbols/create';
import { Appearance } from './Appearance';
import type { StoryOpening2 } from './StoryOpening2';
import { isTold, ofHero } from './story';

/** How a hero's story begins. */
export class StoryOpening extends MovieClip {
  static {
    gameClass(this, 'Game.Interface::StoryOpening');
  }

  private mGF: Obj<GameFramework> = null!;
  /** How the story goes on. It is made while the end of this part is read. */
  private next: StoryOpening2 | null = null;
  private readonly appearance = new Appearance<StoryOpening>(this);

  init(mGF: Any<GameFramework>): void {
    this.mGF = mGF;
    this.appearance.begin(mGF, 'contMENU');
    this.gotoAndPlay(1);
    this.appearance.on(this, MouseEvent.CLICK, this.nextClick);
    this.appearance.on(this, Event.ENTER_FRAME, this.frameHandle);
    trace('init opening 1  ... ok !');
  }

  destroy(): void {
    this.appearance.end();
    this.mGF = null!;
    trace('destroy opening 1  ... ok !');
  }

  private get part2(): StoryOpening2 {
    return (this.next ??= create<StoryOpening2>(ofHero(this.mGF.datMgr.hero_type, 'story_opening2_mc')));
  }

  private frameHandle(event: Event): void {
    if (this.currentFrame === this.totalFrames) paintAhead(this.part2, this.mGF.contMENU);
  }

  private nextClick(event: MouseEvent): void {
    if (!isTold(this)) return;
    this.part2.init(this.mGF);
    this.destroy();
  }
}
