import type { Vector } from '../core/vector/vectors';
import { MultitouchInputMode } from '../events/ui/MultitouchInputMode';
import { as3 } from '../kernel/class';
import { touchPoints } from '../kernel/client';
import { tag, version } from '../kernel/metaTags';
import { as } from '../kernel/types';

/** How the stage treats touches. */
export class Multitouch {
  static {
    as3(this, 'flash.ui::Multitouch', {
      final: true,
      meta: [tag('native', { methods: 'auto', cls: 'MultitouchClass', construct: 'none' }), version('10.1')],
    });
  }

  private static __inputMode: string = MultitouchInputMode.NONE;
  private static __mapTouchToMouse = true;

  static get inputMode(): string {
    return this.__inputMode;
  }
  /** Stays as it is where the device has no touch screen, and for gestures, which nothing here recognises. */
  static set inputMode(value) {
    const mode = as(value, String);
    if (!Multitouch.supportsTouchEvents) return;
    if (mode === MultitouchInputMode.NONE || mode === MultitouchInputMode.TOUCH_POINT) this.__inputMode = mode;
  }

  static get supportsTouchEvents(): boolean {
    return Multitouch.maxTouchPoints > 0;
  }

  static get supportsGestureEvents(): boolean {
    return false;
  }

  static get supportedGestures(): Vector<string> | null {
    return null;
  }

  static get maxTouchPoints(): int {
    return touchPoints();
  }

  /** Whether the first touch also acts as the mouse. */
  static get mapTouchToMouse(): boolean {
    return this.__mapTouchToMouse;
  }
  static set mapTouchToMouse(value) {
    this.__mapTouchToMouse = !!value;
  }
}
