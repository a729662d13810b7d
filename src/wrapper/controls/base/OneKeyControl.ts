import { as } from '../../../kernel/types';
import { EventsInternal } from '../../events/EventsInternal';
import { BaseControl } from './BaseControl';
import { ButtonsState } from './constants';

/** A control that is one button with one key. */
export abstract class OneKeyControl extends BaseControl {
  constructor(type: string, position: string, keyCode: uint, controlID: int) {
    super(position, controlID);
    this.setKeyCodes(keyCode);
    this._controlType = type;
  }

  setKeyCodes(keyCode: uint): void {
    const model = this._controlModel;
    this.updateKeyCodesList(model.keyCode, keyCode >>> 0);
    model.keyCode = keyCode >>> 0;
    model.dispatchEvent(new EventsInternal(EventsInternal.CONTROL_BUTTON_KEY_CHANGE));
  }

  override initModel(position: string): void {
    super.initModel(as(position, String) === 'auto' ? 'right' : position);
  }

  override onMouseDown(x: number, y: number, pointerID: int): void {
    super.onMouseDown(x, y, pointerID);
    this.__hold(true);
  }

  override onMouseUp(x: number, y: number, pointerID: int): void {
    super.onMouseUp(x, y, pointerID);
    this.__released();
  }

  /** The finger has left. */
  protected __released(): void {
    this.__hold(false);
  }

  /** Presses the key, or lets go of it. */
  protected __hold(isDown: boolean): void {
    this.__show(isDown);
    if (isDown) this.__pressKey('_upInterval', this._controlModel.keyCode);
    else this.__releaseKey('_upInterval');
  }

  protected __show(isDown: boolean): void {
    this._controlModel.setButtonState(isDown ? ButtonsState.BUTTON_DOWN : ButtonsState.BUTTON_UP);
  }

  override onMouseMove(x: number, y: number, pointerID: int): void {
    const { x: left, y: top, width, height } = this._controlModel.controlBounds;
    const distance = Math.hypot(x - left - width / 2, y - top - height / 2);
    // A finger may slip over the edge by half the button. Where it can press the button it keeps it anyway.
    if (distance > Math.max(width, height) && !this.hitTest(x, y, pointerID)) this.onMouseUp(x, y, pointerID);
  }

  override onKeyDown(keyCode: uint): void {
    if (keyCode === this._controlModel.keyCode) this.__show(true);
  }

  override onKeyUp(keyCode: uint): void {
    if (keyCode === this._controlModel.keyCode && !this.__isHolding('_upInterval')) this.__show(false);
  }
}
