import type { DisplayObject } from '../../display/DisplayObject';
import { gameClass } from '../../kernel/class';
import type { Any } from '../recordTypes';
import { create } from '../symbols/create';
import { ConfirmDialogOk } from './ConfirmDialogOk';
import { ConfirmDialogYesNo } from './ConfirmDialogYesNo';
import type { GameFramework } from './GameFramework';
import type { PopInfoTip } from './PopInfoTip';
import type { PopMessage } from './PopMessage';
import { twoDigits } from '../tables/items';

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
    const message = create<PopMessage>('msg_pop_mc');
    message.initialise(this.mGF, text, lifespan);
    return message;
  }

  /** Shows a tip by `source` after `delay` frames, until the pointer leaves it. The tip stays within the limits. */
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
    const tip = create<PopInfoTip>('info_tip_mc');
    tip.init(this.mGF, source, delay, title, cost, info, minX, maxX, minY, maxY, doOut);
    return tip;
  }

  /** A dialog to be shown when it is needed. `x` and `y` are its middle. */
  confirmDialogYesNo(title: string = '', desc: string = '', x: int = 350, y: int = 250): ConfirmDialogYesNo {
    return new ConfirmDialogYesNo(this.mGF, title, desc, x, y);
  }

  confirmDialogOk(title: string = '', desc: string = '', x: int = 350, y: int = 250): ConfirmDialogOk {
    return new ConfirmDialogOk(this.mGF, title, desc, x, y);
  }

  /** "1:02:05" in form 2, "2:05" in form 1, "5" in form 0. */
  formatTime(seconds: number, form: uint = 2): string {
    const total = Math.floor(seconds) >>> 0;
    const hours = Math.floor(total / 3600);
    const minutes = Math.floor(total / 60) % 60;
    const rest = total % 60;
    if (form === 0) return String(rest);
    return form === 2 ? `${hours}:${twoDigits(minutes)}:${twoDigits(rest)}` : `${minutes}:${twoDigits(rest)}`;
  }
}
