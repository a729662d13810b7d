import { as3, type Accessor } from '../../kernel/class';
import { current } from '../../kernel/current';
import { native } from '../../kernel/metaTags';
import { Event, eventPool } from '../Event';
import { addKeys } from './modifierKeys';

export class KeyboardEvent extends Event {
  static {
    as3(this, 'flash.events::KeyboardEvent', {
      meta: [native('KeyboardEventObject', 'KeyboardEventClass', { gc: 'exact' })],
    });
    addKeys(this, 'ctrlKey', 'altKey', 'shiftKey');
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
    this.charCode = charCode;
    this.keyCode = keyCode;
    this.keyLocation = keyLocation;
    this._ctrlKey = !!ctrlKey;
    this._altKey = !!altKey;
    this._shiftKey = !!shiftKey;
    return this;
  }

  get charCode(): uint {
    return this._charCode;
  }
  set charCode(value) {
    this._charCode = value >>> 0;
  }

  get keyCode(): uint {
    return this._keyCode;
  }
  set keyCode(value) {
    this._keyCode = value >>> 0;
  }

  get keyLocation(): uint {
    return this._keyLocation;
  }
  set keyLocation(value) {
    this._keyLocation = value >>> 0;
  }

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
