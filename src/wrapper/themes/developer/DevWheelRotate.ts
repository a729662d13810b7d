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
    const { controlBounds: bounds, buttonState, viewAngle } = this._controlModel;
    const { bg, wheel } = this;
    this.__showState(buttonState);
    this.__followFinger();
    bg.x = (bounds.width - bg.width) / 2;
    bg.y = (bounds.height - bg.height) / 2;
    wheel.x = -wheel.width / 2;
    wheel.y = -wheel.height / 2;
    this.sprite.x = bg.x + bg.width / 2;
    this.sprite.y = bg.y + bg.height / 2;
    this.sprite.rotation = viewAngle;
  }
}
