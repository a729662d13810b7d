/*
 * Carries a key press or release, with its codes and modifier keys, to listeners. The constructor
 * hands its arguments to __init, which fills in the defaults and sets every field, so an existing
 * instance can be set up again the same way. clone reads the private fields and goes through the
 * constructor.
 */
import { addAccessors } from '../../kernel/accessors';
import { as3, type Accessor } from '../../kernel/class';
import { current } from '../../kernel/current';
import { native } from '../../kernel/metaTags';
import { Event, eventPool } from '../Event';

export class KeyboardEvent extends Event {
  static {
    as3(this, 'flash.events::KeyboardEvent', {
      meta: [native('KeyboardEventObject', 'KeyboardEventClass', { gc: 'exact' })],
    });
    // Static parts run in the order of the text, so the accessors are added before __pool is
    // created below.
    addAccessors(this);
  }

  static readonly KEY_DOWN: string = 'keyDown';
  static readonly KEY_UP: string = 'keyUp';

  /** @internal */
  static override readonly __pool = eventPool<KeyboardEvent>(KeyboardEvent);

  private _keyLocation!: uint;
  private _charCode!: uint;
  /** @internal Read by text fields. */
  _keyCode!: uint;
  private _ctrlKey!: boolean;
  private _altKey!: boolean;
  private _shiftKey!: boolean;

  constructor(...values: Parameters<KeyboardEvent['__init']>) {
    super(values[0]);
    // Called through the prototype because this.__init could be a subclass's override, which would
    // then run before that subclass's own fields are initialised.
    KeyboardEvent.prototype.__init.apply(this, values);
  }

  /** @internal */
  override __init(
    type: string,
    bubbles: boolean = true,
    cancelable: boolean = false,
    charCode: uint = 0,
    keyCode: uint = 0,
    keyLocation: uint = 0,
    ctrlKey: boolean = false,
    altKey: boolean = false,
    shiftKey: boolean = false,
  ): this {
    super.__init(type, bubbles, cancelable);
    // The three codes are written through their accessors, while the flags below are converted
    // here and stored directly. Assigning _charCode instead would bypass its setter.
    this.charCode = charCode;
    this.keyCode = keyCode;
    this.keyLocation = keyLocation;
    this._ctrlKey = !!ctrlKey;
    this._altKey = !!altKey;
    this._shiftKey = !!shiftKey;
    return this;
  }

  declare charCode: Accessor<uint>;
  declare keyCode: Accessor<uint>;
  declare keyLocation: Accessor<uint>;
  declare ctrlKey: Accessor<boolean>;
  declare altKey: Accessor<boolean>;
  declare shiftKey: Accessor<boolean>;

  override clone(): Event {
    return new KeyboardEvent(
      this._type,
      this._bubbles,
      this._cancelable,
      this._charCode,
      this._keyCode,
      this._keyLocation,
      this._ctrlKey,
      this._altKey,
      this._shiftKey,
    );
  }

  override toString(): string {
    return this.__show('KeyboardEvent', 'eventPhase charCode keyCode keyLocation ctrlKey altKey shiftKey');
  }

  updateAfterEvent(): void {
    current.stage?.__updateAfterEvent();
  }
}
