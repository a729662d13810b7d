import { as3, closure } from '../../kernel/class';
import { GamepadKeyboardEvent } from '../events/GamepadKeyboardEvent';
import { settingsPanel } from '../settingsPanel';
import { Utils } from '../utils/Utils';
import { OneKeyControl } from './base/OneKeyControl';

/** A key that is pressed when the page's panel with settings is opened. Nobody can touch it. */
export class ControlStart extends OneKeyControl {
  static {
    as3(this, 'com.quillfenlab.controls::ControlStart');
  }

  constructor(position: string = 'auto', keyCode: uint = 13, controlID: int = -1) {
    super('start_button', position, keyCode, controlID);
    settingsPanel()?.on?.('click', closure(this, 'bHandler'));
  }

  override hitTest(): boolean {
    return false;
  }

  override onMouseDown(x: number, y: number, pointerID: int): void {
    super.onMouseDown(x, y, pointerID);
    this.__stopRepeat('_upInterval');
  }

  /** @internal */
  bHandler(): void {
    const { enabled, visible, keyCode } = this._controlModel;
    if (!enabled || !visible || !Utils.isMobile() || !settingsPanel()?.showed) return;
    this.__sendKey(GamepadKeyboardEvent.KEY_DOWN, keyCode);
    this.__sendKey(GamepadKeyboardEvent.KEY_UP, keyCode);
  }
}
