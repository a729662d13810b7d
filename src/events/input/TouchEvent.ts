/*
 * Carries one touch point's identity, contact size, pressure, position and modifier keys to
 * listeners. The constructor and the pool share __init, which converts each argument and stores it
 * in a private field; listeners read these through accessors. As with mouse events, stage
 * coordinates are worked out at each read from the local position and the target. The samples are
 * kept only so that clone can pass them on, since getSamples doesn't read them.
 */
import { Point } from '../../core/geom/Point';
import { ByteArray } from '../../core/utils/ByteArray';
import type { InteractiveObject } from '../../display/InteractiveObject';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { current } from '../../kernel/current';
import { native, version } from '../../kernel/metaTags';
import { as, slot, strict } from '../../kernel/types';
import { Event, eventPool } from '../Event';
import { pointerPosition } from './pointerPosition';

/**
 * Applied only in __init, which makes the constructor stricter about the related object than a
 * later write to the property.
 */
const interactive = slot<InteractiveObject>('flash.display::InteractiveObject');

export class TouchEvent extends Event {
  static {
    as3(this, 'flash.events::TouchEvent', {
      meta: [native('TouchEventObject', 'TouchEventClass', { gc: 'exact' }), version('10.1')],
    });
    // Has to come before __pool further down, as static parts run in the order of the text.
    addAccessors(this);
  }

  static readonly TOUCH_BEGIN: string = 'touchBegin';
  static readonly TOUCH_END: string = 'touchEnd';
  static readonly TOUCH_MOVE: string = 'touchMove';
  static readonly TOUCH_OVER: string = 'touchOver';
  static readonly TOUCH_OUT: string = 'touchOut';
  static readonly TOUCH_ROLL_OVER: string = 'touchRollOver';
  static readonly TOUCH_ROLL_OUT: string = 'touchRollOut';
  static readonly TOUCH_TAP: string = 'touchTap';
  static readonly PROXIMITY_BEGIN: string = 'proximityBegin';
  static readonly PROXIMITY_END: string = 'proximityEnd';
  static readonly PROXIMITY_MOVE: string = 'proximityMove';
  static readonly PROXIMITY_OUT: string = 'proximityOut';
  static readonly PROXIMITY_OVER: string = 'proximityOver';
  static readonly PROXIMITY_ROLL_OUT: string = 'proximityRollOut';
  static readonly PROXIMITY_ROLL_OVER: string = 'proximityRollOver';

  /** @internal */
  static override readonly __pool = eventPool<TouchEvent>(TouchEvent, event => {
    // Drops the reference to the other object. __init sets this field again, but it leaves the
    // flag below alone, so without this callback a reused event could still report its earlier
    // related object as inaccessible.
    event._relatedObject = null;
    event._isRelatedObjectInaccessible = false;
  });
  /**
   * Shared by all touch events and overwritten by each read of stageX or stageY, so a result has
   * to be taken out of it at once.
   */
  private static readonly sMousePoint = new Point();

  private _touchPointID!: int;
  private _isPrimaryTouchPoint!: boolean;
  private _sizeY!: number;
  private _sizeX!: number;
  private _pressure!: number;
  /**
   * Typed wider than the parameter of __init, because the property also accepts objects that
   * aren't interactive.
   */
  private _relatedObject!: object | null;
  /**
   * Not a parameter of __init: a new event starts with false, and the pool's callback restores
   * that.
   */
  protected _isRelatedObjectInaccessible = false;
  private _ctrlKey!: boolean;
  private _altKey!: boolean;
  private _shiftKey!: boolean;
  private _localX!: number;
  private _localY!: number;
  private _commandKey!: boolean;
  private _controlKey!: boolean;
  private _timestamp!: number;
  private _touchIntent!: string | null;
  private _samples!: ByteArray | null;
  private _isTouchPointCanceled!: boolean;

  constructor(...values: Parameters<TouchEvent['__init']>) {
    // The initialiser of the inaccessible flag runs when super returns, and __init fills in the
    // rest after it. An argument left out, or given as undefined, takes its default there.
    super(values[0]);
    // Goes through the prototype so that a subclass's override of __init doesn't run before that
    // subclass's fields exist.
    TouchEvent.prototype.__init.apply(this, values);
  }

  /** @internal */
  override __init(
    type: string,
    bubbles: boolean = true,
    cancelable: boolean = false,
    touchPointID: int = 0,
    isPrimaryTouchPoint: boolean = false,
    localX: number = NaN,
    localY: number = NaN,
    sizeX: number = NaN,
    sizeY: number = NaN,
    pressure: number = NaN,
    relatedObject: InteractiveObject | null = null,
    ctrlKey: boolean = false,
    altKey: boolean = false,
    shiftKey: boolean = false,
    commandKey: boolean = false,
    controlKey: boolean = false,
    timestamp: number = NaN,
    touchIntent: string | null = null,
    samples: ByteArray | null = null,
    isTouchPointCanceled: boolean = false,
  ): this {
    super.__init(type, bubbles, cancelable);
    // Cuts to a signed 32-bit integer, so 3.9 becomes 3. NaN becomes 0, which is also the default,
    // so an id of 0 doesn't prove that one was given.
    this._touchPointID = touchPointID | 0;
    this._isPrimaryTouchPoint = !!isPrimaryTouchPoint;
    this._localX = +localX;
    this._localY = +localY;
    // Size, pressure and timestamp default to NaN, which keeps an unknown value apart from a
    // measured 0. Code that compares them must allow for this, as each comparison such as pressure
    // > 0 is false for NaN.
    this._sizeX = +sizeX;
    this._sizeY = +sizeY;
    this._pressure = +pressure;
    this._relatedObject = interactive(relatedObject);
    this._ctrlKey = !!ctrlKey;
    this._altKey = !!altKey;
    this._shiftKey = !!shiftKey;
    this._commandKey = !!commandKey;
    this._controlKey = !!controlKey;
    this._timestamp = +timestamp;
    this._touchIntent = as(touchIntent, String);
    this._samples = strict(samples, ByteArray);
    this._isTouchPointCanceled = !!isTouchPointCanceled;
    return this;
  }

  /**
   * These declarations create no fields. Without the keyword, an instance field could hide the
   * accessor of the same name.
   */
  declare localX: Accessor<number>;
  declare localY: Accessor<number>;
  declare touchPointID: Accessor<int>;
  declare isPrimaryTouchPoint: Accessor<boolean>;
  declare sizeX: Accessor<number>;
  declare sizeY: Accessor<number>;
  declare pressure: Accessor<number>;

  /** The constructor takes only what can have input; a later write takes any object. */
  declare relatedObject: Accessor<object | null>;
  declare ctrlKey: Accessor<boolean>;
  declare altKey: Accessor<boolean>;
  declare shiftKey: Accessor<boolean>;
  declare commandKey: Accessor<boolean>;
  declare controlKey: Accessor<boolean>;
  declare timestamp: Accessor<number>;
  declare touchIntent: Accessor<string | null>;

  get stageX(): number {
    // With a local position of (4, NaN) this gives NaN, as one missing coordinate voids both. With
    // (4, 6) and a target that has no __localToGlobal it gives 0.
    return pointerPosition(this, TouchEvent.sMousePoint).x;
  }

  get stageY(): number {
    return pointerPosition(this, TouchEvent.sMousePoint).y;
  }

  declare isRelatedObjectInaccessible: Accessor<boolean>;
  declare isTouchPointCanceled: Accessor<boolean>;

  override clone(): Event {
    // The arguments have to follow the order of __init, where sizeX comes before sizeY, unlike the
    // fields above. The cast on the related object is for the compiler only: a later write may
    // have stored another kind of object, and __init puts it through the interactive slot again.
    // The samples are passed as the same ByteArray, not as a copy of its bytes.
    return new TouchEvent(
      this._type,
      this._bubbles,
      this._cancelable,
      this._touchPointID,
      this._isPrimaryTouchPoint,
      this._localX,
      this._localY,
      this._sizeX,
      this._sizeY,
      this._pressure,
      this._relatedObject as InteractiveObject | null,
      this._ctrlKey,
      this._altKey,
      this._shiftKey,
      this._commandKey,
      this._controlKey,
      this._timestamp,
      this._touchIntent,
      this._samples,
      this._isTouchPointCanceled,
    );
  }

  override toString(): string {
    // The samples and the inaccessible flag are not in this list of names.
    return this.__show(
      'TouchEvent',
      'eventPhase touchPointID isPrimaryTouchPoint localX localY stageX stageY sizeX sizeY pressure ' +
        'relatedObject ctrlKey altKey shiftKey commandKey controlKey timestamp touchIntent isTouchPointCanceled',
    );
  }

  /** No device tells more than the event carries: nothing is written. */
  getSamples(buffer: ByteArray, append: boolean = false): uint {
    // Called for its check of the argument alone, as the result is dropped. Neither the buffer nor
    // append is used after it.
    strict(buffer, ByteArray);
    return 0;
  }

  isToolButtonDown(index: int): boolean {
    // The index makes no difference: every button reads as not pressed.
    return false;
  }

  updateAfterEvent(): void {
    current.stage?.__updateAfterEvent();
  }
}
