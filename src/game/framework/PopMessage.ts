import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { InteractiveObject } from '../../display/InteractiveObject';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { TextField } from '../../text/TextField';
import { listen, unlisten } from '../listen';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** How many frames before its end a message begins to fade. */
const FADING = 20;

/** The frames of its symbol: where it hides nothing that is being read. */
const IN_BATTLE = 1;
const ON_BOARDS = 2;

/** A line of text above all screens that fades by itself. Its symbol says where it stands. */
export class PopMessage extends MovieClip {
  static {
    gameClass(this, 'Game.Manager.Utility::PopMessage');
  }

  declare msg: TextField;
  private mGF!: GameFramework;
  private dispCont!: DisplayObjectContainer;
  private alphaFade: number = 1;
  private lifespan: int = 40;
  /** It waits until nothing else is to be read in its place. */
  private isPatient: boolean = false;

  initialise(mGF: Any<GameFramework>, text: string = '', lifespan: int = 100): void {
    this.mGF = mGF;
    this.dispCont = this.mGF.contMENU2;
    this.dispCont.addChild(this);
    this.cacheAsBitmap = true;
    this.stop();
    this.findPlace();
    // What lies beneath can be touched all the while.
    this.mouseEnabled = this.msg.mouseEnabled = false;
    this.msg.htmlText = text;
    this.alpha = 1;
    this.lifespan = lifespan | 0;
    this.alphaFade = 1 / FADING;
    listen(this, Event.ENTER_FRAME, this, this.frameHandle);
  }

  destroy(): void {
    unlisten(this, Event.ENTER_FRAME, this, this.frameHandle);
    this.parent?.removeChild(this);
    this.dispCont = this.mGF = null!;
  }

  /** A message of a battle's end is still there when the next board has opened. */
  private findPlace(): void {
    const place = this.mGF.contUNIT.numChildren > 0 ? IN_BATTLE : ON_BOARDS;
    if (this.currentFrame !== place) this.gotoAndStop(place);
  }

  /** @internal For what is told only once, and has to be read. */
  __wait(): void {
    this.isPatient = true;
    this.visible = false;
  }

  private get mustWait(): boolean {
    const { dispCont, mGF } = this;
    const place = dispCont.getChildIndex(this);
    for (let i = 0; i < dispCont.numChildren; i++) {
      const other = dispCont.getChildAt(i) as InteractiveObject;
      // Boards and questions cover it, tips don't.
      if (other instanceof PopMessage ? i < place || !other.isPatient : i > place && other.mouseEnabled) return true;
    }
    // Of all that lies there, only a story goes on with a click anywhere.
    const { numChildren } = mGF.contMENU;
    return numChildren > 0 && mGF.contMENU.getChildAt(numChildren - 1)!.hasEventListener(MouseEvent.CLICK);
  }

  protected frameHandle(event: Event): void {
    if (this.isPatient) this.visible = !this.mustWait;
    if (!this.visible) return;
    this.findPlace();
    if (this.lifespan <= FADING) this.alpha = Math.max(this.alpha - this.alphaFade, 0);
    if (this.lifespan <= 0) this.destroy();
    else this.lifespan--;
  }
}
