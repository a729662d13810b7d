import { Event } from '../events/Event';
import type { EventDispatcher } from '../events/EventDispatcher';
import { FocusEvent } from '../events/input/FocusEvent';
import { SoftKeyboardEvent } from '../events/input/inputEvents';
import { KeyboardEvent } from '../events/input/KeyboardEvent';
import { FullScreenEvent } from '../events/device/FullScreenEvent';
import { Keyboard } from '../events/ui/Keyboard';
import { as3, closure } from '../kernel/class';
import { TypeError } from '../kernel/errors';
import { api, native } from '../kernel/metaTags';
import { PlatformView } from './PlatformView';
import type { StageText } from './StageText';

/** The platform's view carries out these commands itself. */
const commandKeys: ReadonlySet<uint> = new Set([Keyboard.A, Keyboard.X, Keyboard.C, Keyboard.V]);

const focusCopy = (e: FocusEvent): Event =>
  new FocusEvent(e.type, false, e.cancelable, e.relatedObject, e.shiftKey, e.keyCode);
const keyCopy = (e: KeyboardEvent): Event =>
  new KeyboardEvent(e.type, false, e.cancelable, e.charCode, e.keyCode, e.keyLocation, e.ctrlKey, e.altKey, e.shiftKey);
const softKeyboardCopy = (e: SoftKeyboardEvent): Event =>
  new SoftKeyboardEvent(e.type, false, e.cancelable, e.relatedObject, e.triggerType);

/** What a text of the platform hears of its view. Where the third value is true, its listeners may prevent the event. */
const relayed: readonly [type: string, copy: (event: any) => Event, canPrevent?: boolean][] = [
  [FocusEvent.FOCUS_OUT, focusCopy],
  [FocusEvent.FOCUS_IN, focusCopy],
  [FocusEvent.KEY_FOCUS_CHANGE, focusCopy],
  [FocusEvent.MOUSE_FOCUS_CHANGE, focusCopy, true],
  [Event.CHANGE, ({ type, cancelable }: Event) => new Event(type, false, cancelable)],
  [KeyboardEvent.KEY_DOWN, keyCopy, true],
  [KeyboardEvent.KEY_UP, keyCopy],
  [SoftKeyboardEvent.SOFT_KEYBOARD_ACTIVATE, softKeyboardCopy],
  [SoftKeyboardEvent.SOFT_KEYBOARD_ACTIVATING, softKeyboardCopy, true],
  [SoftKeyboardEvent.SOFT_KEYBOARD_DEACTIVATE, softKeyboardCopy],
];

/** Stands on the stage for a text of the platform, and tells it what its view reports. There is no such view here. */
export class StageTextImpl extends PlatformView {
  static {
    as3(this, 'flash.text::StageTextImpl', {
      meta: [
        api('675'),
        native('StageTextImplObject', 'StageTextImplClass', { friend: 'StageTextObject', construct: 'native' }),
      ],
    });
  }

  constructor() {
    super();
    this.addMyListeners();
  }

  addMyListeners(): void {
    this.addEventListener(FocusEvent.FOCUS_OUT, closure(this, 'tellView'));
    for (const type of [
      SoftKeyboardEvent.SOFT_KEYBOARD_ACTIVATE,
      SoftKeyboardEvent.SOFT_KEYBOARD_ACTIVATING,
      SoftKeyboardEvent.SOFT_KEYBOARD_DEACTIVATE,
    ])
      this.addEventListener(type, closure(this, 'tellView'));
  }

  /** There is none to tell. */
  tellView(event: Event): void {
    event.stopImmediatePropagation();
    throw new TypeError(`There is no view of the platform for "${event.type}".`);
  }

  addFullScreenListeners(): void {
    this.stage!.addEventListener(FullScreenEvent.FULL_SCREEN, closure(this, 'tellView'));
  }

  removeFullScreenListeners(): void {
    this.stage!.removeEventListener(FullScreenEvent.FULL_SCREEN, closure(this, 'tellView'));
  }

  addListenersForASImpl(text: StageText, view: EventDispatcher): void {
    this.removeEventListener(FocusEvent.FOCUS_OUT, closure(this, 'tellView'));
    for (const [type, copy, canPrevent] of relayed)
      view.addEventListener(type, (event: Event) => {
        const { ctrlKey, keyCode } = event as KeyboardEvent;
        if (type === KeyboardEvent.KEY_DOWN && ctrlKey && commandKeys.has(keyCode)) return;
        const isFree = text.dispatchEvent(copy(event));
        event.stopImmediatePropagation();
        if (canPrevent && !isFree) event.preventDefault();
      });
  }
}
