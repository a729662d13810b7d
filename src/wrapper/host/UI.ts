import type { Rectangle } from '../../core/geom/Rectangle';
import { as3 } from '../../kernel/class';
import { textOf, type OnProgress } from './HostSDK';
import { LibInit } from './LibInit';

/** What the host shows around and over the game. */
export class UI {
  static {
    as3(this, 'com.quillfenlab.__.ui::UI');
  }

  openElement(element: string = 'moregames'): void {
    LibInit.lib?.ui.openElement(textOf(element));
  }

  isElementAvailable(element: string = 'moregames'): boolean {
    return LibInit.lib ? !!LibInit.lib.ui.isElementAvailable(textOf(element)) : element === 'logo';
  }

  isElementInteractive(element: string = 'moregames'): boolean {
    return !!LibInit.lib?.ui.isElementInteractive(textOf(element));
  }

  setTheme(theme: string = 'dark', alpha: number = 0.5, color: string = 'default'): void {
    LibInit.lib?.ui.setTheme(textOf(theme), +alpha, textOf(color));
  }

  getStyle(): object | null {
    return LibInit.lib?.ui.getStyle() ?? null;
  }

  /** Where the host's loading picture goes when the game begins, and who hears how far it has got. */
  animateTo(target: Rectangle | null, callback: OnProgress | null): void {
    LibInit.lib?.ui.animateTo(target, callback);
  }

  updateAnimationRect(target: Rectangle | null): void {
    LibInit.lib?.ui.updateAnimationRect(target);
  }
}
