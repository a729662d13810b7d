import type { StickEventClass } from '../../events/analogueEvents';
import { GamepadEventsDispatcher } from '../../events/GamepadEventsDispatcher';
import type { GUIModel } from '../../models/GUIModel';
import type { StickModel } from '../../models/stickModels';
import { ArrowKeysControl } from './ArrowKeysControl';
import { ButtonsState } from './constants';

/** A finger that hardly moves means nothing: up to this part of the way to the rim. */
const DEAD_ZONE = 0.12;

/** A stick that comes up under the finger, goes along with it, and goes home when the finger leaves. */
export abstract class FloatingStick extends ArrowKeysControl {
  declare protected _controlModel: StickModel;

  constructor(
    type: string,
    position: string,
    controlID: int,
    /** The directions in which the stick moves. They count from the moment at which the theme is set. */
    public verticalMove: boolean,
    public horizontalMove: boolean,
    private _arrowsMode: boolean,
    private readonly __Event: StickEventClass,
  ) {
    super(position, controlID);
    this._controlType = type;
  }

  /** Sends arrow keys in place of events. */
  setArrowsMode(arrowsMode: boolean): void {
    this._arrowsMode = arrowsMode;
  }

  override get guiModel(): GUIModel | null {
    return super.guiModel;
  }
  override set guiModel(value: GUIModel | null) {
    super.guiModel = value;
    this._controlModel.verticalMove = this.verticalMove;
    this._controlModel.horizontalMove = this.horizontalMove;
  }

  override onMouseDown(x: number, y: number, pointerID: int): void {
    super.onMouseDown(x, y, pointerID);
    this.updateJoysticPosition(x, y);
    this.updateJoysticState(x, y, true);
  }

  override onMouseMove(x: number, y: number, pointerID: int): void {
    if (!this._oldControlBounds) this.updateJoysticPosition(x, y);
    this.updateJoysticState(x, y, false);
  }

  override onMouseUp(x: number, y: number, pointerID: int): void {
    super.onMouseUp(x, y, pointerID);
    const model = this._controlModel;
    model.viewAngle = model.viewDistance = model.x = model.y = 0;
    model.setButtonState(ButtonsState.BUTTON_UP);
    this.sendButtonEvent();
  }

  /** Comes under the finger, pushed as it is: a touch alone pushes nothing. */
  private updateJoysticPosition(x: number, y: number): void {
    const { controlBounds: bounds, viewAngle, viewDistance } = this._controlModel;
    const angle = (viewAngle * Math.PI) / 180;
    this._oldControlBounds ??= bounds.clone();
    bounds.x = x - (bounds.width / 2) * (1 + viewDistance * Math.cos(angle));
    bounds.y = y - (bounds.height / 2) * (1 + viewDistance * Math.sin(angle));
  }

  private updateJoysticState(x: number, y: number, isFirst: boolean): void {
    const model = this._controlModel;
    const { controlBounds: bounds } = model;
    const { width, height } = bounds;
    const dx = model.horizontalMove ? (2 * (x - bounds.x)) / width - 1 : 0;
    const dy = model.verticalMove ? (2 * (y - bounds.y)) / height - 1 : 0;
    const distance = Math.hypot(dx, dy);
    // Beyond the rim the finger takes the stick along. When it turns back, that counts at once.
    const beyond = Math.max(0, 1 - 1 / distance) / 2;
    bounds.x += beyond * dx * width;
    bounds.y += beyond * dy * height;
    const strength = Math.max(0, (Math.min(1, distance) - DEAD_ZONE) / (1 - DEAD_ZONE));
    model.viewDistance = Math.min(1, distance);
    model.viewAngle = (Math.atan2(dy, dx) * 180) / Math.PI;
    model.x = strength && (strength * dx) / distance;
    model.y = strength && (strength * dy) / distance;
    if (strength) model.angle = model.viewAngle;
    model.setButtonState(isFirst ? ButtonsState.BUTTON_DOWN : ButtonsState.BUTTON_CANGED);
    this.sendButtonEvent();
  }

  private sendButtonEvent(): void {
    const { x, y, angle, buttonState } = this._controlModel;
    if (this._arrowsMode) {
      const isAcross = Math.abs(x) > Math.abs(y);
      this.__holdArrow(x === 0 && y === 0 ? null : isAcross ? (x > 0 ? 'right' : 'left') : y > 0 ? 'down' : 'up');
      return;
    }
    this.__holdArrow(null);
    const { __Event: Event } = this;
    const type = buttonState === 'down' ? Event.START : buttonState === 'up' ? Event.END : Event.CHANGE;
    GamepadEventsDispatcher.sendEvent(new Event(type, x, y, angle, this, true));
  }
}
