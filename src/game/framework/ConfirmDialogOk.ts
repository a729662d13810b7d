import type { MouseEvent } from '../../events/input/MouseEvent';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import { ConfirmDialog } from './ConfirmDialog';
import type { GameFramework } from './GameFramework';

/** Tells something that the player confirms. */
export class ConfirmDialogOk extends ConfirmDialog {
  static {
    gameClass(this, 'Game.Manager.Utility::ConfirmDialogOk');
  }

  constructor(mGF: Any<GameFramework>, title: string = '', desc: string = '', x: int = 350, y: int = 250) {
    super(mGF, title, desc, x, y);
  }

  showDialog(): void {
    this.show('confirm_dialog_ok_mc', { btn_ok: this.battleOkClick });
  }

  /** True from the click on, until the dialog is shown again. */
  isOk(): boolean {
    return this._confirm_ok;
  }

  private battleOkClick(event: MouseEvent): void {
    this.accept();
  }
}
