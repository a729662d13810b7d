import type { ButtonsModel } from '../../models/ButtonsModel';
import { BaseControl, type KeySlot } from './BaseControl';
import { ButtonsState } from './constants';

const { BUTTON_DOWN, BUTTON_UP } = ButtonsState;

/** A control with several buttons. Each has its key, and fingers of their own hold them and slide from one to another. */
export abstract class ButtonsControl extends BaseControl {
  declare protected _controlModel: ButtonsModel;

  /** The buttons with the timers of their keys, in the order in which they are let go. */
  protected abstract get __slots(): Readonly<Record<string, KeySlot>>;
  /** The order in which a key's button is looked for. */
  protected abstract get __order(): readonly string[];

  /** The button at a point, or null. */
  protected abstract __buttonAt(x: number, y: number): string | null;

  /** Hears when a button goes down or up, also by a key of a keyboard. */
  protected __moved(button: string, isDown: boolean): void {}

  protected __setKey(button: string, keyCode: uint): void {
    const { __buttons: buttons } = this._controlModel;
    this.updateKeyCodesList(buttons[`${button}Code`]!, keyCode >>> 0);
    buttons[`${button}Code`] = keyCode >>> 0;
  }

  protected __isOn(button: string): boolean {
    const { __buttons: buttons } = this._controlModel;
    return buttons[`${button}ButtonEnabled`]! && buttons[`${button}ButtonVisible`]!;
  }

  override hitTest(x: number, y: number, pointerID: int): boolean {
    const { enabled, visible, __buttons: buttons } = this._controlModel;
    const button = enabled && visible && this.__covers(x, y) ? this.__buttonAt(x, y) : null;
    if (button === null || !this.__isOn(button)) return false;
    const holder = buttons[`${button}ButtonPointID`];
    return holder === -1 || holder === pointerID;
  }

  override isControlPressed(pointerID: int): boolean {
    return this._controlModel.touchIDList.includes(pointerID);
  }

  override onMouseDown(x: number, y: number, pointerID: int): void {
    super.onMouseDown(x, y, pointerID);
    const button = this.__buttonAt(x, y);
    if (button !== null) this._onDown(button, pointerID);
  }

  override onMouseMove(x: number, y: number, pointerID: int): void {
    const button = this.__buttonAt(x, y);
    if (button === null || this._controlModel.__buttons[`${button}ButtonPointID`] !== -1) return;
    this._onMouseUp(pointerID);
    if (this.__isOn(button)) this._onDown(button, pointerID);
  }

  override onMouseUp(x: number, y: number, pointerID: int): void {
    super.onMouseUp(x, y, pointerID);
    this._onMouseUp(pointerID);
  }

  override __letGo(): void {
    for (const button of Object.keys(this.__slots)) this.__drop(button);
  }

  /** Ends the touch that holds a button. */
  private __drop(button: string): void {
    const holder = this._controlModel.__buttons[`${button}ButtonPointID`]!;
    if (holder !== -1) this.onMouseUp(0, 0, holder);
  }

  private _onDown(button: string, pointerID: int): void {
    const model = this._controlModel;
    const { __buttons: buttons } = model;
    if (buttons[`${button}ButtonPointID`] !== -1) return;
    buttons[`${button}ButtonPointID`] = pointerID;
    model.touchIDList.push(pointerID);
    this.__moved(button, true);
    model.setState(button, BUTTON_DOWN);
    this.__pressKey(this.__slots[button]!, buttons[`${button}Code`]!);
  }

  private _onMouseUp(pointerID: int): void {
    const model = this._controlModel;
    const { __buttons: buttons, touchIDList } = model;
    const index = touchIDList.indexOf(pointerID);
    if (index >= 0) touchIDList.splice(index, 1);
    for (const [button, slot] of Object.entries(this.__slots)) {
      if (buttons[`${button}ButtonPointID`] !== pointerID) continue;
      buttons[`${button}ButtonPointID`] = -1;
      this.__moved(button, false);
      model.setState(button, BUTTON_UP);
      this.__releaseKey(slot);
    }
  }

  private __buttonOf(keyCode: uint): string | undefined {
    return this.__order.find(button => this._controlModel.__buttons[`${button}Code`] === keyCode);
  }

  private __mirror(keyCode: uint, isDown: boolean): void {
    const button = this.__buttonOf(keyCode);
    if (button === undefined || !this.__isOn(button) || this.__isHolding(this.__slots[button]!)) return;
    this.__moved(button, isDown);
    this._controlModel.setState(button, isDown ? BUTTON_DOWN : BUTTON_UP);
  }

  override onKeyDown(keyCode: uint): void {
    this.__mirror(keyCode, true);
  }

  override onKeyUp(keyCode: uint): void {
    this.__mirror(keyCode, false);
  }

  /** Buttons go by their keys. */
  setButtonEnabled(keyCode: uint, enabled: boolean): void {
    this.__switch(keyCode, 'Enabled', enabled);
  }

  setButtonVisible(keyCode: uint, visible: boolean): void {
    this.__switch(keyCode, 'Visible', visible);
  }

  private __switch(keyCode: uint, flag: 'Enabled' | 'Visible', value: boolean): void {
    const model = this._controlModel;
    const { __buttons: buttons } = model;
    const button = this.__buttonOf(keyCode);
    if (button === undefined || buttons[`${button}Button${flag}`] === value) return;
    buttons[`${button}Button${flag}`] = value;
    model.__tellState();
    if (!value) this.__drop(button);
  }
}
