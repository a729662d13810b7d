import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { Event } from '../../events/Event';
import type { GlowFilter } from '../../filters/GlowFilter';
import { gameClass } from '../../kernel/class';
import { Sprite } from '../../swf/instance/Sprite';
import type { TextField } from '../../text/TextField';
import { retire, workEachFrame } from '../eachFrame';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** In frames; at the end it fades. */
export const LIFE = 20;
const FADING = 5;
/** How much faster it falls with each frame. */
const FALL = 0.5;
/** In pixels. */
const GROUP = 80;

/**
 * One's own losses drop from the body, dark in a light edge; the foes' rise high above them and shine in a dark one. So everybody sees who is
 * losing, also who can't tell red from green.
 */
const LOSS = 0x9a1f3c;
const LOSS_EDGE = 0xfff6cf;
const LOSS_VY = 2;

/** A text that flies from a unit, fades and is gone. The classes of its four symbols extend this one. */
export class PopDamageText extends Sprite {
  static {
    gameClass(this, 'Game.Manager.Effect.Info::PopDamageText');
  }

  declare val: TextField;
  private mGF!: GameFramework;
  private dispCont!: DisplayObjectContainer;
  /** What is left of it, in frames. */
  private lifeSpan: int = LIFE;
  private alpha_fade: number = 0.2;
  /** Upwards. */
  private vy: number = 5;

  initialise(mGF: Any<GameFramework>, x: number = 0, y: number = 0, text: string = ''): void {
    this.mGF = mGF;
    this.dispCont = this.mGF.contEFFECT;
    this.dispCont.addChild(this);
    this.cacheAsBitmap = true;
    this.x = x;
    this.y = y;
    this.val.htmlText = text;
    workEachFrame(this);
  }

  /** @internal For a loss of the player's own side. */
  __makeLoss(): void {
    const { val } = this;
    this.vy = LOSS_VY;
    const edges = val.filters as GlowFilter[];
    for (const edge of edges) edge.color = LOSS_EDGE;
    val.filters = edges;
    val.textColor = LOSS;
  }

  /** @internal How much room a text takes, whose letters are as high as those of this one. */
  __widthOf(text: string): int {
    return Math.round(0.46 * this.val.height * text.length);
  }

  /** @internal Whether it is so close to a place that both mean the same group of units. */
  __isNear(x: int, y: int): boolean {
    return Math.abs(this.x - x) < GROUP && Math.abs(this.y - y) < GROUP;
  }

  /**
   * @internal Whether another text that starts now would at any time lie on this one. All fall alike, so the way between them changes evenly.
   */
  __meets(other: PopDamageText, x: int, y: int, width: int): boolean {
    if (Math.abs(this.x - x) >= (this.__widthOf(this.val.text) + width) / 2) return false;
    const apart = 0.36 * (this.val.height + other.val.height);
    const now = this.y - y;
    const atEnd = now + (other.vy - this.vy) * Math.max(this.lifeSpan - FADING, 0);
    return Math.min(now, atEnd) < apart && Math.max(now, atEnd) > -apart;
  }

  destroy(): void {
    retire(this);
    this.dispCont = this.mGF = null!;
  }

  protected frameHandle(event: Event): void {
    this.x++;
    this.y -= this.vy;
    this.vy -= FALL;
    if (this.lifeSpan < FADING) this.alpha = Math.max(this.alpha - this.alpha_fade, 0);
    this.lifeSpan--;
    if (this.alpha <= 0 || this.lifeSpan <= 0 || this.y > 550) this.destroy();
  }
}
