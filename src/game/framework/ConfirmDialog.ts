import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import type { MovieClip } from '../../display/MovieClip';
import type { SimpleButton } from '../../display/SimpleButton';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { Fn } from '../../kernel/class';
import type { TextField } from '../../text/TextField';
import { listen } from '../listen';
import { create } from '../symbols/create';
import type { GameFramework } from './GameFramework';

type DialogClip = MovieClip & { title: TextField; desc: TextField } & Record<string, SimpleButton>;

/**
 * What the two dialogs share: a question in front of all screens. A yes takes effect with the click itself, so no other press can come in
 * between. A question that is withdrawn has no answer.
 */
export abstract class ConfirmDialog {
  /** Nobody is asked two things at once: what can be pressed beside a question may lead to another one. */
  private static last: ConfirmDialog | null = null;
  protected mGF: GameFramework | null;
  protected dispCont: DisplayObjectContainer | null;
  /** What is on show. */
  protected clip: DialogClip | null = null;
  protected _title: string;
  protected _desc: string;
  protected _confirm_ok: boolean = false;
  /** @internal What a yes does. */
  __whenOk: (() => void) | null = null;
  /** The dialog's middle. */
  protected _dx: int;
  protected _dy: int;

  constructor(mGF: GameFramework, title: string, desc: string, x: int, y: int) {
    this.mGF = mGF;
    this.dispCont = mGF.contMENU2;
    this._title = title;
    this._desc = desc;
    this._dx = x | 0;
    this._dy = y | 0;
  }

  destroy(): void {
    this.removeDialog();
    this.dispCont = null;
    this.mGF = null;
  }

  /** @internal It waits for an answer. */
  get __isShown(): boolean {
    return !!this.clip;
  }

  removeDialog(): void {
    if (this.clip) this.dispCont!.removeChild(this.clip);
    this.clip = null;
    this._confirm_ok = false;
  }

  protected accept(): void {
    this.removeDialog();
    this._confirm_ok = true;
    this.__whenOk?.();
  }

  /** Shows a new clip. `handlers` are called when the buttons of their names are clicked. */
  protected show(symbol: 'confirm_dialog_ok_mc' | 'confirm_dialog_yesno_mc', handlers: Record<string, Fn>): DialogClip {
    ConfirmDialog.last?.removeDialog();
    ConfirmDialog.last = this;
    this.removeDialog();
    const clip = (this.clip = create<DialogClip>(symbol));
    this.dispCont!.addChild(clip);
    clip.x = this._dx - Math.round(clip.width / 2);
    clip.y = this._dy - Math.round(clip.height / 2);
    clip.title.htmlText = this._title;
    clip.desc.htmlText = this._desc;
    for (const [button, handler] of Object.entries(handlers)) listen(clip[button]!, MouseEvent.CLICK, this, handler);
    return clip;
  }
}
