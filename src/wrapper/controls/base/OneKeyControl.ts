import { as } from '../../../kernel/types';
import { EventsInternal } from '../../events/EventsInternal';
import { BaseControl } from './BaseControl';
import { ButtonsState } from './constants';

const { BUTTON_DOWN, BUTTON_UP } = ButtonsState;

/** A control that is one button with one key. */
export abstract class OneKeyControl extends BaseControl {
  /** A finger that slides farther from the middle lets go: this many times the larger side, of the hit area or of what is drawn. */
  protected readonly __reach: number = 1;
  protected readonly __reachOf: 'controlHitArea' | 'controlBounds' = 'controlHitArea';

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
    this._controlModel.setButtonState(BUTTON_DOWN);
    this.__pressKey('_upInterval', this._controlModel.keyCode);
  }

  override onMouseUp(x: number, y: number, pointerID: int): void {
    super.onMouseUp(x, y, pointerID);
    this._controlModel.setButtonState(BUTTON_UP);
    this.__releaseKey('_upInterval');
  }

  override onMouseMove(x: number, y: number, pointerID: int): void {
    const { x: left, y: top, width, height } = this._controlModel[this.__reachOf];
    const distance = Math.hypot(x - left - width / 2, y - top - height / 2);
    // A column's highest and lowest controls have touch areas that go much farther.
    if (distance > this.__reach * Math.max(width, height) && !this.hitTest(x, y, pointerID))
      this.onMouseUp(x, y, pointerID);
  }

  override onKeyDown(keyCode: uint): void {
    if (keyCode === this._controlModel.keyCode) this._controlModel.setButtonState(BUTTON_DOWN);
  }

  override onKeyUp(keyCode: uint): void {
    if (keyCode === this._controlModel.keyCode) this._controlModel.setButtonState(BUTTON_UP);
  }
}
