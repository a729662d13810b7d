import { as3 } from '../../../kernel/class';
import type { MovieClip } from '../../../swf/instance/MovieClip';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import type { StickModel } from '../../models/stickModels';
import { DevBaseComponent } from './DevBaseComponent';

/** A knob over its base. The whole follows the control's place, which follows the finger. */
abstract class DevStick extends DevBaseComponent {
  declare protected readonly _controlModel: StickModel;
  private readonly bg = this.__parts.get('bg')!.bitmap;
  private readonly knob = this.__parts.get('btnJoystic')!.bitmap;

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel, ['bg', 'btnJoystic']);
    const { verticalMove, horizontalMove } = this._controlModel;
    const marks = { up: verticalMove, down: verticalMove, left: horizontalMove, right: horizontalMove };
    for (const base of this.__parts.get('bg')!.clips)
      for (const [name, isShown] of Object.entries(marks)) {
        const mark = (base as unknown as Record<string, MovieClip | undefined>)[name];
        if (mark) mark.visible = isShown;
      }
  }

  override update(): void {
    super.update();
    this._onButtonStateChanges();
  }

  /** @internal */
  override _onButtonStateChanges(): void {
    const { controlBounds, buttonState, viewAngle, viewDistance } = this._controlModel;
    const { bg, knob } = this;
    this.__showState(buttonState);
    this.__followFinger();
    bg.x = Math.trunc((controlBounds.width - bg.width) / 2);
    bg.y = Math.trunc((controlBounds.height - bg.height) / 2);
    const angle = (viewAngle * Math.PI) / 180;
    knob.x = Math.trunc(bg.x + (bg.width * (1 + Math.cos(angle) * viewDistance) - knob.width) / 2);
    knob.y = Math.trunc(bg.y + (bg.height * (1 + Math.sin(angle) * viewDistance) - knob.height) / 2);
  }
}

export class DevJoystick extends DevStick {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevJoystick');
  }
}

export class DevCamera extends DevStick {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevCamera');
  }
}
