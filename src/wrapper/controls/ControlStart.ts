import { as3, closure } from '../../kernel/class';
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

  /** @internal */
  bHandler(): void {
    const { enabled, visible } = this._controlModel;
    if (!enabled || !visible || !Utils.isMobile() || !settingsPanel()?.showed) return;
    this.__hold(true);
    this.__hold(false);
  }
}
