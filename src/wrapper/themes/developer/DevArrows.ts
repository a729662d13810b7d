import { as3 } from '../../../kernel/class';
import type { EventsInternal } from '../../events/EventsInternal';
import type { ArrowsModel } from '../../models/ArrowsModel';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import { DevBaseComponent } from './DevBaseComponent';

const parts = { up: 'btnUp', left: 'btnLeft', right: 'btnRight', down: 'btnDown' };

export class DevArrows extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevArrows');
  }

  declare protected readonly _controlModel: ArrowsModel;

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel, Object.values(parts));
    Object.assign(this._dictionary, parts);
  }

  protected override __showEnabled(isEnabled: boolean): void {
    for (const [button, name] of Object.entries(parts)) {
      const isOn = isEnabled && this._controlModel.__buttons[`${button}ButtonEnabled`]!;
      this.__show(name, isOn ? 'upState' : 'disableState', isOn);
    }
  }

  /** @internal */
  override _onStateChanged(event: EventsInternal | null): void {
    for (const { bitmap } of this.__parts.values()) bitmap.visible = true;
    super._onStateChanged(event);
    for (const [button, name] of Object.entries(parts))
      if (!this._controlModel.__buttons[`${button}ButtonVisible`]) this.__parts.get(name)!.bitmap.visible = false;
  }
}
