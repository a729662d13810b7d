import { Point } from '../../core/geom/Point';
import { TouchEvent } from '../../events/input/TouchEvent';
import { MultitouchInputMode } from '../../events/ui/MultitouchInputMode';
import { getTimer } from '../../kernel/clock';
import type { DomMouseEvent, DomTouchEvent } from '../../kernel/dom';
import { Multitouch } from '../../system/Multitouch';
import type { InteractiveObject } from '../InteractiveObject';
import type { Stage } from '../Stage';
import { TouchAsMouse } from './PagePointer';
import { TouchSerials } from './TouchSerials';

const { TOUCH_BEGIN, TOUCH_MOVE, TOUCH_END, TOUCH_TAP } = TouchEvent;

/** Pixels across a fingertip, for screens that don't measure it. */
const FINGER_SIZE = 12;

/** How long after a touch browsers may still repeat it as a mouse. */
const REPEAT_MS = 1000;

/** What each event of the page becomes, for the mouse's road and for listeners of touches. */
const meanings = new Map([
  ['touchstart', { mouse: 'mousedown', touch: TOUCH_BEGIN }],
  ['touchmove', { mouse: 'mousemove', touch: TOUCH_MOVE }],
  ['touchend', { mouse: 'mouseup', touch: TOUCH_END }],
  ['touchcancel', { mouse: 'mouseup', touch: TOUCH_END }],
]);

/** The road of touches. The first finger also acts as the mouse, unless the game wants it otherwise. */
export class TouchInput {
  /** The player uses a finger, not the mouse. */
  isTouched = false;
  private lastTouch = 0;
  private readonly serials = new TouchSerials();
  /** Where each finger came down, by its serial. */
  private readonly targets: (InteractiveObject | null)[] = [];
  private readonly asMouse = new TouchAsMouse();
  private readonly point = new Point();

  constructor(private readonly stage: Stage) {}

  handle(page: DomTouchEvent): void {
    const { serials } = this;
    const { changedTouches: touches, type } = page;
    this.isTouched = true;
    this.lastTouch = page.timeStamp;
    if (type === 'touchstart') {
      // Phones may keep the end of a touch to themselves, as when an alert comes up. Then nobody would ever be the first again.
      if (page.touches.length === touches.length) serials.clear();
      for (let i = 0; i < touches.length; i++) serials.add(touches[i]!.identifier);
    }
    if (!this.stage.__gates.isMouseDisabled) this.route(page);
    // Also of fingers that nobody has heard of: a number that stays taken would keep the next finger from being the first.
    if (meanings.get(type)!.touch === TOUCH_END)
      for (let i = 0; i < touches.length; i++) serials.remove(touches[i]!.identifier);
  }

  /** Whether a mouse event only repeats a touch, as browsers do soon after it. A later one tells that the player has taken the mouse. */
  isRepeatedBy({ timeStamp }: DomMouseEvent): boolean {
    this.isTouched &&= timeStamp - this.lastTouch < REPEAT_MS;
    return this.isTouched;
  }

  private route(page: DomTouchEvent): void {
    const { stage, serials } = this;
    const { changedTouches: touches } = page;
    const { mouse, touch: type } = meanings.get(page.type)!;
    let first: Touch | null = null;
    for (let i = 0; i < touches.length && !first; i++)
      if (serials.of(touches[i]!.identifier) === 0) first = touches[i]!;

    const isMouse = first !== null && Multitouch.mapTouchToMouse;
    const target = isMouse ? stage.__mouse.handle(this.asMouse.set(page, mouse, first!)) : null;
    this.asMouse.clear();
    if (Multitouch.inputMode !== MultitouchInputMode.TOUCH_POINT) return;
    if (first && !isMouse) {
      if (type === TOUCH_END) stage.__layout.fullscreen.enterAutomatically();
      else stage.__gates.preventScroll(page);
    }
    for (let i = 0; i < touches.length; i++) this.deliver(page, type, touches[i]!, target);
  }

  /** `mouseTarget` is what the first finger has met on the mouse's road. */
  private deliver(page: DomTouchEvent, type: string, touch: Touch, mouseTarget: InteractiveObject | null): void {
    const { stage, targets } = this;
    const serial = this.serials.of(touch.identifier);
    if (serial < 0) return;
    const point = stage.__layout.pageToCanvas(touch.pageX, touch.pageY, this.point);
    const target = (serial === 0 && mouseTarget) || stage.__mouse.find(point.x, point.y);
    target.__globalToLocal__world(point, point);
    if (type === TOUCH_BEGIN) targets[serial] = target;
    this.send(page, type, touch, serial, target);
    if (type !== TOUCH_END) return;
    if (target === targets[serial]) this.send(page, TOUCH_TAP, touch, serial, target);
    targets[serial] = null;
  }

  private send(page: DomTouchEvent, type: string, touch: Touch, serial: int, target: InteractiveObject): void {
    const { x, y } = this.point;
    const { ctrlKey, altKey, shiftKey } = page;
    const width = touch.radiusX || FINGER_SIZE;
    const height = touch.radiusY || FINGER_SIZE;
    const time = page.timeStamp | 0 || getTimer();
    const isCanceled = page.type === 'touchcancel';
    const event = TouchEvent.__pool.get();
    event.__init(
      type, true, false, serial, false, x, y, width, height, 1, null,
      ctrlKey, altKey, shiftKey, false, false, time, 'unknown', null, isCanceled,
    ); // prettier-ignore
    event._base = page;
    target.__dispatchMouse(event);
    TouchEvent.__pool.release(event);
  }
}
