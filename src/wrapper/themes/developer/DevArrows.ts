import { as3 } from '../../../kernel/class';
import type { EventsInternal } from '../../events/EventsInternal';
import type { ArrowsModel } from '../../models/ArrowsModel';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import { DevBaseComponent } from './DevBaseComponent';

const parts = { up: 'btnUp', left: 'btnLeft', right: 'btnRight', down: 'btnDown' };
const order = ['up', 'down', 'left', 'right'] as const;

export class DevArrows extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevArrows');
  }

  declare protected readonly _controlModel: ArrowsModel;

  private readonly hiddenArrows = new Set<keyof typeof parts>();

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
    super._onStateChanged(event);
    const { __buttons: buttons } = this._controlModel;
    // The control announces one change at a time.
    const changed = order.find(button => this.hiddenArrows.has(button) === buttons[`${button}ButtonVisible`]);
    if (changed && !this.hiddenArrows.delete(changed)) this.hiddenArrows.add(changed);
    else if (changed) this.__parts.get(parts[changed])!.bitmap.visible = true;
    for (const button of this.hiddenArrows) this.__parts.get(parts[button])!.bitmap.visible = false;
  }
}
