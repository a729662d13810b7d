import { Sprite } from '../../../display/Sprite';
import { as3 } from '../../../kernel/class';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import type { WheelRotateModel } from '../../models/stickModels';
import { DevBaseComponent } from './DevBaseComponent';

export class DevWheelRotate extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevWheelRotate');
  }

  declare protected readonly _controlModel: WheelRotateModel;
  private readonly bg = this.__parts.get('bg')!.bitmap;
  private readonly wheel = this.__parts.get('btnWheel')!.bitmap;
  /** Turns the wheel about its middle. */
  private readonly sprite: Sprite = new Sprite();

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel, ['bg', 'btnWheel']);
    this.addChild(this.sprite);
    this.sprite.addChild(this.wheel);
  }

  override update(): void {
    super.update();
    this._onButtonStateChanges();
  }

  /** @internal */
  override _onButtonStateChanges(): void {
    const { controlBounds: bounds, controlHitArea: area, buttonState, viewAngle, isLower } = this._controlModel;
    const { bg, wheel } = this;
    this.__showState(buttonState);
    this.x = Math.min(Math.max(bounds.x, area.x), area.right - bounds.width);
    // The lowest one may leave the screen by half.
    const hidden = isLower ? bounds.height / 2 : 0;
    this.y = bounds.bottom > area.bottom + hidden ? area.bottom - bounds.height + hidden : Math.max(bounds.y, area.y);
    bg.x = (bounds.width - bg.width) / 2;
    bg.y = (bounds.height - bg.height) / 2;
    wheel.x = -wheel.width / 2;
    wheel.y = -wheel.height / 2;
    this.sprite.x = bg.x + bg.width / 2;
    this.sprite.y = bg.y + bg.height / 2;
    this.sprite.rotation = viewAngle;
  }
}
