import { Mouse } from '../../events/ui/Mouse';
import { client } from '../../kernel/client';
import { Sound } from '../../media/Sound';
import type { Stage } from '../Stage';
import { StageBrowserScroll } from './StageBrowserScroll';

/** Controls of a page that take input themselves. */
const controls = 'input, textarea, select, button, a[href], iframe, [contenteditable]';

const isControl = (element: unknown): boolean => element instanceof Element && element.closest(controls) !== null;

interface Cancelable {
  readonly cancelable: boolean;
  readonly defaultPrevented: boolean;
  preventDefault(): void;
}

/** Shares mouse and keyboard with the rest of the page: the stage has them while the player is busy with it, and it isn't at a standstill. */
export class InputGates {
  isMouseDisabled = false;
  isKeyboardDisabled = false;
  /** The elements of the page that the pointer was last over, and that were last pressed. */
  private over: EventTarget | null = null;
  private down: EventTarget | null = null;

  constructor(private readonly stage: Stage) {}

  /** The pointer is over another element of the page. */
  entered(element: EventTarget | null): void {
    this.over = element;
    this.update();
  }

  pressed(element: EventTarget | null): void {
    this.down = element;
    this.update();
  }

  private isOnStage(element: EventTarget | null): boolean {
    return element === null || (element instanceof Node && this.stage.body.contains(element));
  }

  update(): void {
    const isOver = this.isOnStage(this.over) || this.stage.__mouse.isPressed || client.mobile;
    const { isOn: isStill } = this.stage.__standstill;
    this.isMouseDisabled = isStill || !isOver;
    Mouse.__applyCursorStyle();
    this.isKeyboardDisabled = isStill || (!isOver && !this.isOnStage(this.down));
  }

  /** A press on the stage takes the page's focus from other windows, and from the page's own controls. */
  takePageFocus(pressed: EventTarget | null): void {
    try {
      if (!document.hasFocus()) window.focus();
      const active = document.activeElement as HTMLElement | null;
      if (active && active !== document.body && !isControl(pressed)) active.blur();
    } catch {
      // A page inside another one may not be allowed to.
    }
  }

  /** Whether the player may be writing into a control that is not the stage's. */
  get isPageWriting(): boolean {
    const { activeElement } = document;
    return activeElement !== document.body && isControl(activeElement) && !this.isOnStage(activeElement);
  }

  /** Keeps the page from scrolling, selecting and zooming with input that is the stage's. */
  preventScroll(event: Cancelable): void {
    const { __browserScroll: policy, __focus: focus } = this.stage;
    if (policy === StageBrowserScroll.NORMAL || (policy === StageBrowserScroll.INTERACTIVE_ONLY && !focus)) return;
    if (!event.cancelable || event.defaultPrevented) return;
    // Sound may only begin with a gesture, and a prevented one doesn't count.
    if (!Sound.__isSuspended()) event.preventDefault();
  }
}
