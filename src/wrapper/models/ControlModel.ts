import { Rectangle } from '../../core/geom/Rectangle';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3 } from '../../kernel/class';
import { ButtonsType } from '../controls/base/constants';
import { EventsInternal } from '../events/EventsInternal';

/** The state of a control: the control writes it, and what draws the control listens. */
export class ControlModel extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.models.controls::ControlModel');
  }

  /** Where it is drawn, and where it can be touched, in pixels of the stage. */
  controlBounds: Rectangle = new Rectangle();
  controlHitArea: Rectangle = new Rectangle();
  controlScale: number = 1;
  /** The finger that holds it; -1 for none. */
  touchPointID: int = -1;
  buttonState: string = 'up';
  /** The lowest of its column. */
  isLower: boolean = false;
  keyCode: uint = 0;
  private _enabled: boolean = true;
  private _visible: boolean = true;
  private _position: string;

  constructor(position: string = 'auto') {
    super();
    this._position = position === 'auto' ? 'left' : position;
  }

  /** The side of the screen. */
  get position(): string {
    return this._position;
  }

  get enabled(): boolean {
    return this._enabled;
  }
  set enabled(value: boolean) {
    this._enabled = value;
    this.__tellState();
  }

  get visible(): boolean {
    return this._visible;
  }
  set visible(value: boolean) {
    this._visible = value;
    this.__tellState();
  }

  /** @internal What draws the control looks whether it, or a button in it, is to be seen and enabled. */
  __tellState(): void {
    this.dispatchEvent(new EventsInternal(EventsInternal.CONTROL_STATE_CHANGE));
  }

  set controlBoundsX(value: number) {
    this.controlBounds.x = this.controlHitArea.x = value;
  }
  set controlBoundsY(value: number) {
    this.controlBounds.y = this.controlHitArea.y = value;
  }
  set hitAreaWidth(value: number) {
    this.controlHitArea.width = value;
  }
  set hitAreaHeight(value: number) {
    this.controlHitArea.height = value;
  }

  setButtonState(state: string): void {
    this.buttonState = state;
    this.__announce(ButtonsType.SINGLE_BUTTON, state);
  }

  /** @internal */
  __announce(type: string, state: string): void {
    this.dispatchEvent(new EventsInternal(EventsInternal.CONTROL_UPDATE, { type, state }));
  }
}
