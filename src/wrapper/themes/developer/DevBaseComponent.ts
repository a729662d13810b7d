import { ColorTransform } from '../../../core/geom/ColorTransform';
import { as3 } from '../../../kernel/class';
import type { EventsInternal } from '../../events/EventsInternal';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import { BaseComponent } from '../../ui/base/BaseComponent';

/** Beside the game a disabled control is dimmed; over it, it is hidden, unless its artwork has a look for that. */
export class DevBaseComponent extends BaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevBaseComponent');
  }

  /** "window" or "transparent". */
  mode: string;
  private readonly disabled: ColorTransform = new ColorTransform(0.5, 0.5, 0.5, 0.5);
  private readonly enabled: ColorTransform = new ColorTransform();

  constructor(
    controlModel: ControlModel,
    guiModel: GUIModel,
    names: readonly string[] | null = null,
    withoutListeners: boolean = false,
  ) {
    super(controlModel, guiModel, names, withoutListeners);
    this.mode = guiModel.__isTransparent ? 'transparent' : 'window';
  }

  /** @internal */
  override _onStateChanged(event: EventsInternal | null): void {
    super._onStateChanged(event);
    this.__look(this._controlModel.enabled, this._controlModel.visible);
  }

  /** @internal For a part of another component, which knows better than the model. */
  __setLook(isEnabled: boolean, isVisible: boolean): void {
    this.__showEnabled(isEnabled);
    this._onButtonStateChanges(null);
    this.__look(isEnabled, isVisible);
  }

  private __look(isEnabled: boolean, isVisible: boolean): void {
    for (const { bitmap, pictures } of this.__parts.values()) {
      if (this.mode === 'window') bitmap.transform.colorTransform = isEnabled ? this.enabled : this.disabled;
      else if (pictures.length && pictures.length < 3) bitmap.visible = isEnabled;
    }
    this.visible = isVisible;
    this.mouseEnabled = this.mouseChildren = isVisible && isEnabled;
  }

  /** A stick or wheel goes along with its finger, as far as its touch area goes. */
  protected __followFinger(): void {
    const { controlBounds: bounds, controlHitArea: area, isLower } = this._controlModel;
    this.x = Math.min(Math.max(bounds.x, area.x), area.right - bounds.width);
    // The lowest one may leave the screen by half.
    const hidden = isLower ? bounds.height / 2 : 0;
    this.y = bounds.bottom > area.bottom + hidden ? area.bottom - bounds.height + hidden : Math.max(bounds.y, area.y);
  }

  /** Shows all parts as the control's one button is. On its way a control keeps its look. */
  protected __showState(buttonState: string): void {
    if (buttonState !== 'up' && buttonState !== 'down') return;
    for (const name of this.__parts.keys()) this.__show(name, `${buttonState}State`);
  }
}
