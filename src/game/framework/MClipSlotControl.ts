import type { MovieClip } from '../../display/MovieClip';
import { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import type { TextField } from '../../text/TextField';
import { listen, unlisten } from '../listen';
import type { Any } from '../recordTypes';

type SlotClip = MovieClip & { value: TextField };

/** Makes a clip a slot that shows an item and can be chosen. The screen asks once a frame what has happened to it. */
export class MClipSlotControl {
  static {
    gameClass(this, 'Game.FClass::MClipSlotControl');
  }

  private clip: SlotClip | null;
  private _is_mouse_click: boolean = false;
  private _is_mouse_over: boolean = false;
  private _is_mouse_out: boolean = false;
  /** The pointer is over the slot. */
  showInfoOver: boolean = false;

  constructor(clip: Any<SlotClip>) {
    this.clip = clip;
  }

  destroy(): void {
    if (this.clip) this.setActive(false);
    this.clip = null;
  }

  /** A number or a label. */
  setFramePosition(frame: any): void {
    this.clip!.gotoAndStop(frame);
  }

  setTextValue(text: string = ''): void {
    this.clip!.value.htmlText = text;
  }

  /** What has not been asked for yet is forgotten. */
  setActive(active: boolean = true): void {
    const clip = this.clip!;
    if (active) {
      listen(clip, MouseEvent.CLICK, this, this.clipClick);
      listen(clip, MouseEvent.MOUSE_OVER, this, this.clipOver);
    } else {
      unlisten(clip, MouseEvent.CLICK, this, this.clipClick);
      unlisten(clip, MouseEvent.MOUSE_OVER, this, this.clipOver);
      unlisten(clip, MouseEvent.MOUSE_OUT, this, this.clipOut);
    }
    clip.buttonMode = active;
    this._is_mouse_click = this._is_mouse_over = false;
  }

  /** True once after a click; the next two likewise. */
  isMouseClick(): boolean {
    const happened = this._is_mouse_click;
    this._is_mouse_click = false;
    return happened;
  }

  isMouseOver(): boolean {
    const happened = this._is_mouse_over;
    this._is_mouse_over = false;
    return happened;
  }

  isMouseOut(): boolean {
    const happened = this._is_mouse_out;
    this._is_mouse_out = false;
    return happened;
  }

  getCLIP(): MovieClip | null {
    return this.clip;
  }

  private clipClick(event: MouseEvent): void {
    this._is_mouse_click = true;
  }

  private clipOver(event: MouseEvent): void {
    this._is_mouse_over = true;
    this.showInfoOver = true;
    listen(this.clip!, MouseEvent.MOUSE_OUT, this, this.clipOut);
  }

  private clipOut(event: MouseEvent): void {
    this._is_mouse_over = false;
    this._is_mouse_out = true;
    this.showInfoOver = false;
    unlisten(this.clip!, MouseEvent.MOUSE_OUT, this, this.clipOut);
  }
}
