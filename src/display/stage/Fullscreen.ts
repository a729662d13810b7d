import { client } from '../../kernel/client';
import { hasPhoneBridge } from '../../kernel/phoneBridge';
import type { Stage } from '../Stage';
import type { Orientation } from './Orientation';
import { StageDisplayState } from './StageDisplayState';

const { NORMAL, FULL_SCREEN, FULL_SCREEN_INTERACTIVE } = StageDisplayState;

/** The browser's names, the standard one first. */
const names = {
  element: ['fullscreenElement', 'webkitFullscreenElement', 'mozFullScreenElement', 'msFullscreenElement'],
  request: ['requestFullscreen', 'webkitRequestFullscreen', 'mozRequestFullScreen', 'msRequestFullscreen'],
  exit: ['exitFullscreen', 'webkitExitFullscreen', 'mozCancelFullScreen', 'msExitFullscreen'],
};
const nameIn = (target: object, service: keyof typeof names): string | undefined =>
  names[service].find(name => name in target);

/** Not every frame around a page lets it fill the screen. */
export const allowsFullscreen = (): boolean =>
  document.fullscreenEnabled || !!(document as { webkitFullscreenEnabled?: boolean }).webkitFullscreenEnabled;

/** The style of the page's body while it holds the stage in fullscreen. */
const covering: Partial<CSSStyleDeclaration> = { width: '100%', height: '100%', position: 'absolute' };

/** Where it is known, the game can have keys in fullscreen that the browser keeps for itself. */
const keyboard = (): { lock(codes: readonly string[]): Promise<void>; unlock(): void } | undefined =>
  (navigator as any).keyboard;

/** A press that has opened a window can do nothing else, and the player wants to see that. Not every browser tells. */
function isPressUsedUp(): boolean {
  const { userActivation: permission } = navigator as {
    userActivation?: { isActive: boolean; hasBeenActive: boolean };
  };
  return !!permission?.hasBeenActive && !permission.isActive;
}

/** Shows the stage alone on the screen. What the page allows, and when, is its own affair: `isOn` tells how things stand. */
export class Fullscreen {
  /** The state that was asked for. Others may fill the screen, too, like the video of an ad. */
  private asked: string | null = null;
  /** The state that ended while the game stood still, since its host had something to show. The next press goes back to it. */
  private interrupted: string | null = null;
  /** Where the stage's element belongs while it is in the page's body for fullscreen. */
  private home: HTMLElement | null = null;
  private readonly bodyStyle: Partial<CSSStyleDeclaration> = {};

  constructor(
    private readonly stage: Stage,
    private readonly orientation: Orientation,
    private readonly isAllowed: boolean,
    /** Presses go to fullscreen. */
    private isAutomatic: boolean,
  ) {}

  get isOn(): boolean {
    const name = nameIn(document, 'element');
    return name !== undefined && !!(document as any)[name];
  }

  get displayState(): string {
    return this.isOn ? (this.asked ?? FULL_SCREEN) : NORMAL;
  }
  set displayState(value: string) {
    // A choice by hand ends the automatic one, or the next press would undo it.
    this.isAutomatic = false;
    this.interrupted = null;
    this.ask(value);
  }

  /**
   * Called after everything else that a press does. It may open a window, which browsers don't allow any more once it has filled the screen.
   * They go to fullscreen only during a press, and leave it whenever the page is hidden.
   */
  enterAutomatically(): void {
    const state = this.interrupted ?? (this.isAutomatic ? FULL_SCREEN : null);
    if (state && !this.stage.__standstill.isOn && !isPressUsedUp()) this.ask(state);
  }

  /** The browser has left fullscreen, or refused it. The stage's element goes back to where it was before. */
  left(): void {
    this.interrupted = this.stage.__standstill.isOn ? this.asked : null;
    this.asked = null;
    keyboard()?.unlock();
    if (!this.home) return;
    Object.assign(document.body.style, this.bodyStyle);
    this.home.append(this.stage.body);
    this.home = null;
  }

  private ask(value: string): void {
    const isWanted = value !== NORMAL;
    if (!this.isAllowed || this.isOn === isWanted || hasPhoneBridge() || client.iOS || !allowsFullscreen()) return;
    const target = isWanted ? this.stage.body : document;
    const name = nameIn(target, isWanted ? 'request' : 'exit');
    if (!name) return;
    if (isWanted) {
      this.asked = value === FULL_SCREEN_INTERACTIVE ? value : FULL_SCREEN;
      this.moveIntoBody();
    }
    // Older browsers answer nothing.
    const answer = (target as any)[name]() as Promise<void> | undefined;
    answer?.catch(() => isWanted && this.left());
    if (!isWanted) return;
    this.orientation.lock();
    // The game has a use for Esc, which would end it. Held down, it still does.
    keyboard()
      ?.lock(['Escape'])
      .catch(() => {});
  }

  private moveIntoBody(): void {
    const { body } = this.stage;
    const { parentElement } = body;
    if (parentElement === document.body) return;
    this.home = parentElement;
    const { style } = document.body;
    for (const key of ['width', 'height', 'position'] as const) this.bodyStyle[key] = style[key];
    Object.assign(style, covering);
    document.body.append(body);
  }
}
