/* oxlint-disable no-unused-private-class-members -- declared for those who build on it */
import type { MovieClip } from '../../display/MovieClip';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';

/** Makes a clip a slot that shows an item and can be chosen. The screen asks once a frame what happened to it. */
export class MClipSlotControl {
  static {
    gameClass(this, 'Game.FClass::MClipSlotControl');
  }

  private clip: MovieClip;
  private _is_mouse_click: boolean = false;
  private _is_mouse_over: boolean = false;
  private _is_mouse_out: boolean = false;
  /** The pointer is over the slot. */
  showInfoOver: boolean = false;

  constructor(clip: Any<MovieClip>) {
    this.clip = clip;
  }

  destroy(): void {}
  setFramePosition(frame: any): void {}
  setTextValue(text: string = ''): void {}
  setActive(active: boolean = true): void {}
  isMouseClick(): boolean {
    return false;
  }
  isMouseOver(): boolean {
    return false;
  }
  isMouseOut(): boolean {
    return false;
  }
  getCLIP(): MovieClip {
    return this.clip;
  }
}
