/*
 * Carries a mouse action to listeners: the pointer's local position, the buttons and keys held,
 * and the other object involved. The constructor and the pool share __init, which resets what the
 * parameters cover; the movement and the inaccessible flag lie outside it and are reset by the
 * pool's callback. Stage coordinates aren't stored but worked out from the local position and the
 * target at each read, so they change if the target moves.
 */
import { Point } from '../../core/geom/Point';
import type { InteractiveObject } from '../../display/InteractiveObject';
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { current } from '../../kernel/current';
import { native } from '../../kernel/metaTags';
import { slot } from '../../kernel/types';
import { Event, eventPool } from '../Event';
import { pointerPosition } from './pointerPosition';

/**
 * The class is given by name and its import is for types only, so this module doesn't load
 * InteractiveObject at run time.
 */
const interactive = slot<InteractiveObject>('flash.display::InteractiveObject');

export class MouseEvent extends Event {
  static {
    as3(this, 'flash.events::MouseEvent', { meta: [native('MouseEventObject', 'MouseEventClass', { gc: 'exact' })] });
    addAccessors(this);
  }

  static readonly CLICK: string = 'click';
  static readonly DOUBLE_CLICK: string = 'doubleClick';
  static readonly MOUSE_DOWN: string = 'mouseDown';
  static readonly MOUSE_MOVE: string = 'mouseMove';
  static readonly MOUSE_OUT: string = 'mouseOut';
  static readonly MOUSE_OVER: string = 'mouseOver';
  static readonly MOUSE_UP: string = 'mouseUp';
  static readonly RELEASE_OUTSIDE: string = 'releaseOutside';
  static readonly MOUSE_WHEEL: string = 'mouseWheel';
  static readonly ROLL_OUT: string = 'rollOut';
  static readonly ROLL_OVER: string = 'rollOver';
  static readonly MIDDLE_CLICK: string = 'middleClick';
  static readonly MIDDLE_MOUSE_DOWN: string = 'middleMouseDown';
  static readonly MIDDLE_MOUSE_UP: string = 'middleMouseUp';
  static readonly RIGHT_CLICK: string = 'rightClick';
  static readonly RIGHT_MOUSE_DOWN: string = 'rightMouseDown';
  static readonly RIGHT_MOUSE_UP: string = 'rightMouseUp';
  static readonly CONTEXT_MENU: string = 'contextMenu';

  /** @internal */
  static override readonly __pool = eventPool<MouseEvent>(MouseEvent, event => {
    // __init doesn't touch the movement or the inaccessible flag, so without these resets a reused
    // event would show those of its previous use. Clearing the related object also drops the
    // reference to it.
    event._movementX = 0;
    event._movementY = 0;
    event._relatedObject = null;
    event._isRelatedObjectInaccessible = false;
  });
  /**
   * Scratch point shared by all mouse events, which spares an allocation at each read of stageX or
   * stageY. Its content holds only until the next such read, so it must not be handed out.
   */
  private static readonly sMousePoint = new Point();

  private _relatedObject!: InteractiveObject | null;
  private _ctrlKey!: boolean;
  private _altKey!: boolean;
  private _shiftKey!: boolean;
  private _buttonDown!: boolean;
  private _delta!: int;
  protected _isRelatedObjectInaccessible = false;
  private _localX!: number;
  private _localY!: number;
  private _commandKey!: boolean;
  private _controlKey!: boolean;
  /** @internal Written by the stage. */
  _clickCount!: int;
  /** @internal Written by the stage. */
  _movementX = 0;
  /** @internal Written by the stage. */
  _movementY = 0;

  constructor(...values: Parameters<MouseEvent['__init']>) {
    // Only the type goes up here; bubbles and cancelable follow through super.__init. The field
    // initialisers run as soon as super returns, so __init has to come after it or they would
    // overwrite its values.
    super(values[0]);
    MouseEvent.prototype.__init.apply(this, values);
  }

  /** @internal */
  override __init(
    type: string,
    bubbles: boolean = true,
    cancelable: boolean = false,
    localX: number = NaN,
    localY: number = NaN,
    relatedObject: InteractiveObject | null = null,
    ctrlKey: boolean = false,
    altKey: boolean = false,
    shiftKey: boolean = false,
    buttonDown: boolean = false,
    delta: int = 0,
    commandKey: boolean = false,
    controlKey: boolean = false,
    clickCount: int = 0,
  ): this {
    super.__init(type, bubbles, cancelable);
    // A missing position stays NaN, which pointerPosition tests for. A default of 0 would pass for
    // a real point at the target's origin.
    this._localX = +localX;
    this._localY = +localY;
    this._relatedObject = interactive(relatedObject);
    this._ctrlKey = !!ctrlKey;
    this._altKey = !!altKey;
    this._shiftKey = !!shiftKey;
    this._buttonDown = !!buttonDown;
    // Cuts to a signed 32-bit integer: 2.7 becomes 2, -2.7 becomes -2 and NaN becomes 0.
    this._delta = delta | 0;
    this._commandKey = !!commandKey;
    this._controlKey = !!controlKey;
    this._clickCount = clickCount | 0;
    return this;
  }

  /**
   * Declared for the type checker only. A real field of this name would sit on the instance and
   * hide an accessor on the prototype.
   */
  declare localX: Accessor<number>;
  declare localY: Accessor<number>;

  /** Where the pointer comes from or goes to. */
  declare relatedObject: Accessor<InteractiveObject | null>;

  declare controlKey: Accessor<boolean>;
  declare ctrlKey: Accessor<boolean>;
  declare altKey: Accessor<boolean>;
  declare shiftKey: Accessor<boolean>;
  declare buttonDown: Accessor<boolean>;

  /**
   * There is no setter: the count comes from __init or from a direct write to _clickCount.
   */
  get clickCount(): int {
    return this._clickCount;
  }

  declare commandKey: Accessor<boolean>;
  declare delta: Accessor<int>;

  get stageX(): number {
    // Both local coordinates take part even though only x is returned. With localX 10 and localY
    // NaN the result is NaN; with 10 and 5 but no target it is 0.
    return pointerPosition(this, MouseEvent.sMousePoint).x;
  }

  get stageY(): number {
    return pointerPosition(this, MouseEvent.sMousePoint).y;
  }

  declare isRelatedObjectInaccessible: Accessor<boolean>;
  declare movementX: Accessor<number>;
  declare movementY: Accessor<number>;

  override clone(): Event {
    // Copies what __init takes. The movement and the inaccessible flag aren't among its
    // parameters, so the copy starts with 0, 0 and false. The order must match __init exactly,
    // since neighbouring flags have the same type and a swap would compile.
    return new MouseEvent(
      this._type,
      this._bubbles,
      this._cancelable,
      this._localX,
      this._localY,
      this._relatedObject,
      this._ctrlKey,
      this._altKey,
      this._shiftKey,
      this._buttonDown,
      this._delta,
      this._commandKey,
      this._controlKey,
      this._clickCount,
    );
  }

  override toString(): string {
    return this.__show(
      'MouseEvent',
      'eventPhase localX localY stageX stageY relatedObject ' +
        'ctrlKey altKey shiftKey buttonDown delta commandKey controlKey clickCount',
    );
  }

  updateAfterEvent(): void {
    current.stage?.__updateAfterEvent();
  }
}
