import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { Sprite } from '../../display/Sprite';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { EventDispatcher } from '../../events/EventDispatcher';
import { bindTo, type Fn } from '../../kernel/class';
import { applySettings } from '../framework/applySettings';
import type { ConfirmDialog } from '../framework/ConfirmDialog';
import type { ConfirmDialogOk } from '../framework/ConfirmDialogOk';
import type { ConfirmDialogYesNo } from '../framework/ConfirmDialogYesNo';
import type { GameFramework } from '../framework/GameFramework';
import { listen, unlisten } from '../listen';
import type { SymbolName } from '../symbols/contract';
import { openScreen, type GameScreen } from './openScreen';

/**
 * What all screens do alike: they appear on a layer, in front of what is there, answer to their buttons, and leave nothing behind.
 *
 *     private readonly appearance = new Appearance<Cover>(this);
 *
 *     init(mGF: Any<GameFramework>): void {
 *       this.appearance.begin(mGF, 'contMENU', { btn_newgame: this.newgameClick });
 */
export class Appearance<S extends DisplayObjectContainer> {
  private mGF: GameFramework | null = null;
  private layer: Sprite | null = null;
  private readonly listeners: [target: EventDispatcher, type: string, handler: Fn][] = [];
  private readonly dialogs: ConfirmDialog[] = [];
  /** The board that was opened last above the screen. */
  private above: GameScreen | null = null;

  constructor(private readonly screen: S) {}

  /**
   * `clicks` names children of the screen, and what a click on each does. No screen is cached as a bitmap: on nearly all of them something
   * moves, and each time the whole picture would be made anew. What stands still the renderer keeps by itself.
   */
  begin(mGF: GameFramework, layer: 'contMENU' | 'contMENU2', clicks: { [Child in keyof S]?: Fn } = {}): void {
    const { screen } = this;
    this.mGF = mGF;
    this.layer = mGF[layer];
    // Since the last screen another save may have been chosen, or have come from another device.
    applySettings(mGF);
    this.layer.addChild(screen);
    screen.x = screen.y = 0;
    for (const [child, handler] of Object.entries(clicks))
      this.on(screen[child as keyof S] as EventDispatcher, MouseEvent.CLICK, handler as Fn);
  }

  /** Listens with a method of the screen until the screen leaves. What can be clicked there shows the hand. */
  on(target: EventDispatcher, type: string, handler: Fn): void {
    if (type === MouseEvent.CLICK && target !== this.screen && target instanceof Sprite) target.buttonMode = true;
    listen(target, type, this.screen, handler);
    this.listeners.push([target, type, handler]);
  }

  /**
   * A question that can be shown while the screen is there. `whenYes` is a method of the screen. The no is lit, or the yes where that is
   * harmless.
   */
  question(text: string, whenYes: Fn, { isHarmless = false } = {}): ConfirmDialogYesNo {
    const dialog = this.mGF!.utilMgr.confirmDialogYesNo('Confirmation', text);
    dialog.__isHarmless = isHarmless;
    return this.keep(dialog, whenYes);
  }

  /** The same for something that the player is to read. */
  notice(title: string, text: string, whenRead: Fn): ConfirmDialogOk {
    return this.keep(this.mGF!.utilMgr.confirmDialogOk(title, text), whenRead);
  }

  private keep<D extends ConfirmDialog>(dialog: D, whenOk: Fn): D {
    dialog.__whenOk = bindTo(this.screen, whenOk);
    this.dialogs.push(dialog);
    return dialog;
  }

  /** Takes back what the screen has asked. Answers whether there was anything. */
  withdraw(): boolean {
    const isAsking = this.dialogs.some(dialog => dialog.__isShown);
    for (const dialog of this.dialogs) dialog.removeDialog();
    return isAsking;
  }

  /**
   * Opens a board above the screen, in place of its questions. The board goes with the screen at the latest. One press opens one board: while
   * that is there, or when the screen has gone, no other opens.
   */
  open<B extends GameScreen>(symbol: SymbolName, ...values: unknown[]): B | null {
    if (!this.mGF || this.isCovered) return null;
    this.withdraw();
    const board = openScreen<B>(symbol, this.mGF, ...values);
    this.above = board;
    return board;
  }

  /** By a board of its own. Keys are meant for that one then. */
  get isCovered(): boolean {
    return !!this.above?.parent;
  }

  end(): void {
    if (this.isCovered) this.above!.destroy();
    for (const dialog of this.dialogs.splice(0)) dialog.destroy();
    for (const [target, type, handler] of this.listeners.splice(0)) unlisten(target, type, this.screen, handler);
    this.layer?.removeChild(this.screen);
    // Else what moves on it would go on for a while, and hold on to all of it.
    this.screen.stopAllMovieClips();
    this.layer = this.mGF = this.above = null;
  }
}
