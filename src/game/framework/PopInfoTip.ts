import type { DisplayObject } from '../../display/DisplayObject';
import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { MovieClip as PublicMovieClip } from '../../display/MovieClip';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import { MovieClip } from '../../swf/instance/MovieClip';
import type { TextField } from '../../text/TextField';
import { TextFieldAutoSize } from '../../text/constants';
import { listen, unlisten } from '../listen';
import { pointer } from '../pointer';
import type { Any } from '../recordTypes';
import type { GameFramework } from './GameFramework';

/** From its text to its lower edge. */
const MARGIN = 6;

/**
 * Tells about the item under the pointer, and belongs to it: it goes when that is left, pressed, hidden or covered. Only a pointer that comes
 * anew brings it back.
 */
export class PopInfoTip extends MovieClip {
  static {
    gameClass(this, 'Game.Manager.Utility::PopInfoTip');
  }

  declare back: PublicMovieClip;
  declare cost: TextField;
  declare info: TextField;
  declare title: TextField;
  /** A touch on the tip only closes it. Else it reaches what lies beneath, too. */
  isSolid = true;
  private mGF: GameFramework | null = null;
  private dispCont: DisplayObjectContainer | null = null;
  /** The item. */
  private clipSource: DisplayObject | null = null;
  /** Frames until it shows. */
  private delayPop: int = 0;
  private screenMinX: int = 0;
  private screenMaxX: int = 700;
  private screenMinY: int = 0;
  private screenMaxY: int = 525;
  /** The gap to the item and to the edges. */
  private distanceClip: int = 10;
  private textTitle: string = '';
  private textCost: string = '';
  private textInfo: string = '';
  /** It goes when the pointer leaves the item. */
  private doOut_: any = true;

  init(
    mGF: Any<GameFramework>,
    source: DisplayObject | null,
    delay: int = 0,
    title: string = '',
    cost: string = '',
    info: string = '',
    minX: int = 0,
    maxX: int = 700,
    minY: int = 0,
    maxY: int = 470,
    doOut: any = true,
  ): void {
    this.doOut_ = doOut;
    this.mGF = mGF;
    this.dispCont = this.mGF.contMENU2;
    this.clipSource = source;
    this.dispCont.addChild(this);
    this.cacheAsBitmap = true;
    this.visible = false;
    // Where it lies over the edge of its item, it would send the pointer away from that, and go at once.
    for (const part of [this, this.back, this.title, this.cost, this.info]) part.mouseEnabled = false;
    this.delayPop = delay | 0;
    [title, cost, info].forEach((text, index) => this.setTextValue(index, text));
    this.setBorderLimit(minX, maxX, minY, maxY);
    this.update();
    if (source) listen(source, MouseEvent.MOUSE_DOWN, this, this.press);
    if (source && this.doOut_) listen(source, MouseEvent.MOUSE_OUT, this, this.eventOut);
    listen(this, Event.ENTER_FRAME, this, this.frameHandle);
  }

  /** Where the tip may stand. */
  setBorderLimit(minX: int = 0, maxX: int = 700, minY: int = 0, maxY: int = 525): void {
    this.screenMinX = minX | 0;
    this.screenMaxX = maxX | 0;
    this.screenMinY = minY | 0;
    this.screenMaxY = maxY | 0;
  }

  /** The heading is text 0, the price 1, the description 2. */
  setTextValue(index: int = 0, text: string = ''): void {
    if (index === 0) this.textTitle = text;
    else if (index === 1) this.textCost = text;
    else if (index === 2) this.textInfo = text;
  }

  destroy(): void {
    if (this.clipSource) {
      unlisten(this.clipSource, MouseEvent.MOUSE_DOWN, this, this.press);
      unlisten(this.clipSource, MouseEvent.MOUSE_OUT, this, this.eventOut);
    }
    this.clipSource = null;
    if (this.stage) unlisten(this.stage, MouseEvent.MOUSE_DOWN, this, this.nextTouch);
    unlisten(this, Event.ENTER_FRAME, this, this.frameHandle);
    this.dispCont?.removeChild(this);
    this.dispCont = null;
    this.mGF = null;
  }

  /** Makes it as tall as its text, with room for something below that. */
  fit(room = 0): void {
    this.info.autoSize = TextFieldAutoSize.LEFT;
    this.back.height = this.info.y + this.info.height + MARGIN + room;
  }

  /** Above the item, or below it where there is no room. Whoever changes the text calls it again. */
  place(): void {
    this.fit();
    const { clipSource: source, distanceClip: gap, screenMinX, screenMaxX, screenMinY, screenMaxY } = this;
    if (!source) return;
    const width = Math.round(this.width);
    const height = Math.round(this.height);
    let x = source.x - Math.round(this.width / 2);
    if (x + width > screenMaxX) x = screenMaxX - width - gap;
    else if (x < screenMinX) x = screenMinX + gap;
    let y = source.y - height - gap;
    if (y + height > screenMaxY) y = screenMaxY - height - gap;
    else if (y < screenMinY) y = Math.min(source.y + Math.round(source.height) + gap, screenMaxY - height);
    this.x = x;
    this.y = y;
  }

  private update(): void {
    this.title.htmlText = this.textTitle;
    this.cost.htmlText = this.textCost;
    this.info.htmlText = this.textInfo;
    this.place();
  }

  private frameHandle(event: Event): void {
    if (!isInFront(this) || (this.clipSource && !isSeen(this.clipSource))) this.destroy();
    else if (this.delayPop > 0) this.delayPop--;
    else this.visible = true;
  }

  /** A finger has to press the item to read about it. */
  private press(event: MouseEvent): void {
    if (!pointer.isFinger) this.destroy();
  }

  /** A lifted finger leaves everything. It shouldn't have to cover what it wants to read: then the tip stays until the next touch. */
  private eventOut(event: MouseEvent): void {
    const isLifted = pointer.isFinger && !event.relatedObject;
    if (!isLifted || !this.stage) return this.destroy();
    this.mouseEnabled = this.back.mouseEnabled = this.isSolid;
    listen(this.stage, MouseEvent.MOUSE_DOWN, this, this.nextTouch);
  }

  private nextTouch(event: MouseEvent): void {
    this.destroy();
  }
}

function isSeen(item: DisplayObject): boolean {
  for (let part: DisplayObject | null = item; part; part = part.parent) if (!part.visible) return false;
  return !!item.stage;
}

/** Nothing has appeared above it since: no message, question or pause. */
export function isInFront(clip: DisplayObject): boolean {
  const { parent } = clip;
  return parent!.getChildAt(parent!.numChildren - 1) === clip;
}
