import type { DisplayObjectContainer } from '../../display/DisplayObjectContainer';
import { Sprite } from '../../display/Sprite';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { EventDispatcher } from '../../events/EventDispatcher';
import type { Fn } from '../../kernel/class';
import type { ConfirmDialogYesNo } from '../framework/ConfirmDialogYesNo';
import type { GameFramework } from '../framework/GameFramework';
import { applyQuality } from '../framework/quality';
import { listen, unlisten } from '../listen';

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
  private readonly dialogs: ConfirmDialogYesNo[] = [];

  constructor(private readonly screen: S) {}

  /** `clicks` names children of the screen, and what a click on each does. */
  begin(mGF: GameFramework, layer: 'contMENU' | 'contMENU2', clicks: { [Child in keyof S]?: Fn } = {}): void {
    const { screen } = this;
    this.mGF = mGF;
    this.layer = mGF[layer];
    // Another save may have been chosen.
    applyQuality(mGF);
    this.layer.addChild(screen);
    screen.cacheAsBitmap = true;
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

  /** A question that can be shown while the screen is there. */
  question(text: string): ConfirmDialogYesNo {
    const dialog = this.mGF!.utilMgr.confirmDialogYesNo('Confirmation', text);
    this.dialogs.push(dialog);
    return dialog;
  }

  end(): void {
    for (const dialog of this.dialogs.splice(0)) dialog.destroy();
    for (const [target, type, handler] of this.listeners.splice(0)) unlisten(target, type, this.screen, handler);
    this.layer?.removeChild(this.screen);
    // Else what moves on it would go on for a while, and hold on to all of it.
    this.screen.stopAllMovieClips();
    this.layer = this.mGF = null;
  }
}
