/*
 * Carries the scale, rotation and offset of a gesture to listeners, on top of the phase and
 * modifier keys that the base class holds. The constructor splits its arguments between the two
 * classes, and from then on each value changes only through its own setter. Velocity stands apart:
 * it can be set only after construction.
 */
import { as3 } from '../../kernel/class';
import { api, native, version } from '../../kernel/metaTags';
import type { Event } from '../Event';
import { GestureEvent } from './GestureEvent';

export class TransformGestureEvent extends GestureEvent {
  static {
    as3(this, 'flash.events::TransformGestureEvent', {
      meta: [native('TransformGestureEventObject', 'TransformGestureEventClass'), version('10.1')],
      memberMeta: { GESTURE_DIRECTIONAL_TAP: [api('719')] },
    });
  }

  static readonly GESTURE_ZOOM: string = 'gestureZoom';
  static readonly GESTURE_PAN: string = 'gesturePan';
  static readonly GESTURE_ROTATE: string = 'gestureRotate';
  static readonly GESTURE_DIRECTIONAL_TAP: string = 'gestureDirectionalTap';
  static readonly GESTURE_SWIPE: string = 'gestureSwipe';

  private m_scaleX: number;
  private m_scaleY: number;
  private m_rotation: number;
  private m_offsetX: number;
  private m_offsetY: number;
  /**
   * No constructor parameter sets this, so it reads NaN until somebody assigns it.
   */
  private m_velocity = NaN;

  constructor(
    type: string,
    bubbles: boolean = true,
    cancelable: boolean = false,
    phase: string | null = null,
    localX: number = 0,
    localY: number = 0,
    scaleX: number = 1,
    scaleY: number = 1,
    rotation: number = 0,
    offsetX: number = 0,
    offsetY: number = 0,
    ctrlKey: boolean = false,
    altKey: boolean = false,
    shiftKey: boolean = false,
  ) {
    // The five transform values are taken out of the middle of the list, so that the keys follow
    // localY as the base constructor expects.
    super(type, bubbles, cancelable, phase, localX, localY, ctrlKey, altKey, shiftKey);
    // The defaults describe a gesture that changes nothing: scale 1, rotation 0, offset 0. An
    // explicit null isn't replaced by the default and becomes 0 through the plus sign.
    this.m_scaleX = +scaleX;
    this.m_scaleY = +scaleY;
    this.m_rotation = +rotation;
    this.m_offsetX = +offsetX;
    this.m_offsetY = +offsetY;
  }

  get scaleX(): number {
    return this.m_scaleX;
  }
  set scaleX(value) {
    this.m_scaleX = +value;
  }

  get scaleY(): number {
    return this.m_scaleY;
  }
  set scaleY(value) {
    this.m_scaleY = +value;
  }

  get rotation(): number {
    return this.m_rotation;
  }
  set rotation(value) {
    this.m_rotation = +value;
  }

  get offsetX(): number {
    return this.m_offsetX;
  }
  set offsetX(value) {
    this.m_offsetX = +value;
  }

  get offsetY(): number {
    return this.m_offsetY;
  }
  set offsetY(value) {
    this.m_offsetY = +value;
  }

  get velocity(): number {
    return this.m_velocity;
  }
  set velocity(value) {
    this.m_velocity = +value;
  }

  override clone(): Event {
    // Phase and keys are read through getters because their fields are private to the base class.
    // Velocity isn't passed on: after velocity = 3 on this event, the copy still reads NaN.
    return new TransformGestureEvent(
      this._type,
      this._bubbles,
      this._cancelable,
      this.phase,
      this.localX,
      this.localY,
      this.m_scaleX,
      this.m_scaleY,
      this.m_rotation,
      this.m_offsetX,
      this.m_offsetY,
      this.ctrlKey,
      this.altKey,
      this.shiftKey,
    );
  }

  override toString(): string {
    return this.__show(
      'TransformGestureEvent',
      'phase localX localY stageX stageY scaleX scaleY rotation offsetX offsetY ctrlKey altKey shiftKey',
    );
  }
}
