import { client } from '../../kernel/client';
import { hasPhoneBridge } from '../../kernel/phoneBridge';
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

/** Shows the stage alone on the screen. What the page allows, and when, is its own affair: `isOn` tells how things stand. */
export class Fullscreen {
  private isInteractive = false;
  /** Where the stage's element belongs while it is in the page's body for fullscreen. */
  private home: HTMLElement | null = null;
  private readonly bodyStyle: Partial<CSSStyleDeclaration> = {};

  constructor(
    private readonly element: HTMLElement,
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
    if (!this.isOn) return NORMAL;
    return this.isInteractive ? FULL_SCREEN_INTERACTIVE : FULL_SCREEN;
  }
  set displayState(value: string) {
    // A choice by hand ends the automatic one, or the next press would undo it.
    this.isAutomatic = false;
    this.ask(value);
  }

  /** After a press: browsers go to fullscreen only while they handle one, and leave it whenever the page is hidden. */
  enterAutomatically(): void {
    if (this.isAutomatic) this.ask(FULL_SCREEN);
  }

  private ask(value: string): void {
    const isWanted = value !== NORMAL;
    if (!this.isAllowed || this.isOn === isWanted || hasPhoneBridge() || client.iOS || !allowsFullscreen()) return;
    const target = isWanted ? this.element : document;
    const name = nameIn(target, isWanted ? 'request' : 'exit');
    if (!name) return;
    if (isWanted) {
      this.isInteractive = value === FULL_SCREEN_INTERACTIVE;
      this.moveIntoBody();
    }
    // Older browsers answer nothing.
    const answer = (target as any)[name]() as Promise<void> | undefined;
    answer?.catch(() => isWanted && this.moveHome());
    if (isWanted) this.orientation.lock();
  }

  private moveIntoBody(): void {
    const { parentElement } = this.element;
    if (parentElement === document.body) return;
    this.home = parentElement;
    const { style } = document.body;
    for (const key of ['width', 'height', 'position'] as const) this.bodyStyle[key] = style[key];
    Object.assign(style, covering);
    document.body.append(this.element);
  }

  /** Puts the stage's element back where it was before fullscreen. */
  moveHome(): void {
    if (!this.home) return;
    Object.assign(document.body.style, this.bodyStyle);
    this.home.append(this.element);
    this.home = null;
  }
}
