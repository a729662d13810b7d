import type { DisplayObject } from '../../display/DisplayObject';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import { ConfirmDialogOk } from './ConfirmDialogOk';
import { ConfirmDialogYesNo } from './ConfirmDialogYesNo';
import type { GameFramework } from './GameFramework';
import type { PopInfoTip } from './PopInfoTip';
import type { PopMessage } from './PopMessage';

/** Messages, tips and dialogs above all screens. */
export class UtilityManager {
  static {
    gameClass(this, 'Game.Manager::UtilityManager');
  }

  private mGF: GameFramework;

  constructor(mGF: Any<GameFramework>) {
    this.mGF = mGF;
  }

  /** `lifespan` in frames. */
  messagePop(text: string = '', lifespan: int = 100): PopMessage {
    return undefined as never;
  }

  /** Shows a tip above or below `source`, `delay` frames after the call and until the pointer leaves it. */
  infoTip(
    source: DisplayObject,
    delay: int = 10,
    title: string = '',
    cost: string = '',
    info: string = '',
    minX: int = 0,
    maxX: int = 700,
    minY: int = 0,
    maxY: int = 470,
    doOut: any = true,
  ): PopInfoTip {
    return undefined as never;
  }

  confirmDialogYesNo(title: string = '', desc: string = '', x: int = 350, y: int = 250): ConfirmDialogYesNo {
    return new ConfirmDialogYesNo(this.mGF, title, desc, x, y);
  }

  confirmDialogOk(title: string = '', desc: string = '', x: int = 350, y: int = 250): ConfirmDialogOk {
    return new ConfirmDialogOk(this.mGF, title, desc, x, y);
  }

  /** "1:02:05" in form 2, "2:05" in form 1, "5" in form 0. */
  formatTime(seconds: number, form: uint = 2): string {
    return '';
  }
}
