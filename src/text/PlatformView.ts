import { Sprite } from '../display/Sprite';
import { FocusEvent } from '../events/input/FocusEvent';
import { KeyboardEvent } from '../events/input/KeyboardEvent';
import { Keyboard } from '../events/ui/Keyboard';
import { closure, declares } from '../kernel/class';

/** Before all other listeners. */
const FIRST = 0x7fffffff;

/** Keys of phones, which are the stage's business. */
const systemKeys: ReadonlySet<uint> = new Set([Keyboard.BACK, Keyboard.MENU, Keyboard.SEARCH]);

/** Stands in the display tree for a view of the platform: keeps the focus, and leaves the phone's own keys to the stage. */
export class PlatformView extends Sprite {
  static {
    declares(this, { hidden: ['onKeyFocusChange', 'onFocusOut', 'onKeyUp', 'onKeyDown'] });
  }

  constructor() {
    super();
    this.focusRect = false as unknown as null;
    this.tabIndex = -1;
    this.tabEnabled = true;
    this.addEventListener(FocusEvent.KEY_FOCUS_CHANGE, closure(this, 'onKeyFocusChange'));
    this.addEventListener(KeyboardEvent.KEY_DOWN, closure(this, 'onKeyDown'), false, FIRST);
    this.addEventListener(KeyboardEvent.KEY_UP, closure(this, 'onKeyUp'), false, FIRST);
  }

  onKeyFocusChange(event: FocusEvent): void {
    event.preventDefault();
  }

  onKeyUp(event: KeyboardEvent): void {
    if (!systemKeys.has(event.keyCode)) return;
    this.stage?.dispatchEvent(event);
    event.stopImmediatePropagation();
  }

  onKeyDown(event: KeyboardEvent): void {
    if (!systemKeys.has(event.keyCode)) return;
    const isTaken = this.stage?.dispatchEvent(event) ?? false;
    event.stopImmediatePropagation();
    if (!isTaken) event.preventDefault();
  }
}
