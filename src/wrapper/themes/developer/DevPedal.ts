import { as3 } from '../../../kernel/class';
import { ButtonsType } from '../../controls/base/constants';
import { EventsInternal } from '../../events/EventsInternal';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import type { PedalModel } from '../../models/PedalModel';
import { DevBaseComponent } from './DevBaseComponent';
import { DevPedalGas } from './DevPedalGas';
import { DevPedalBrake } from './plain';

/** Gas and brake. The pair's own symbol only tells where they stand, for the right side of the screen. */
export class DevPedal extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevPedal');
  }

  declare protected readonly _controlModel: PedalModel;
  private readonly pedals: Record<'gas' | 'brake', { component: DevBaseComponent; place: string }>;

  constructor(controlModel: ControlModel, guiModel: GUIModel, gasModel: GUIModel, brakeModel: GUIModel) {
    super(controlModel, guiModel, ['pedalGas', 'pedalBrake']);
    this.pedals = {
      gas: { component: new DevPedalGas(controlModel, gasModel, true), place: 'pedalGas' },
      brake: { component: new DevPedalBrake(controlModel, brakeModel, true), place: 'pedalBrake' },
    };
    for (const { component, place } of Object.values(this.pedals)) {
      this.removeChild(this.__parts.get(place)!.bitmap);
      this.addChild(component);
    }
    if (controlModel.position !== 'left') return;
    for (const { clips } of this.__parts.values()) {
      const { x, width } = clips[0]!.getBounds(clips[0]!);
      clips[0]!.x = guiModel.minAreaWidth - clips[0]!.x - 2 * x - width;
    }
  }

  override update(): void {
    super.update();
    for (const { component, place } of Object.values(this.pedals)) {
      component.update();
      const { tx, ty } = this.__parts.get(place)!.pictures[0]!.matrix;
      component.x = tx;
      component.y = ty;
    }
  }

  /** @internal */
  override _onButtonStateChanges(event: EventsInternal | null): void {
    const { type, state } = (event?.result ?? {}) as { type?: string; state?: string };
    if (type !== 'gas' && type !== 'brake') return;
    const result = { state, type: ButtonsType.SINGLE_BUTTON };
    this.pedals[type].component._onButtonStateChanges(new EventsInternal(event!.type!, result));
  }

  /** @internal */
  override _onStateChanged(event: EventsInternal | null): void {
    super._onStateChanged(event);
    const { enabled, __buttons: buttons } = this._controlModel;
    for (const [button, { component }] of Object.entries(this.pedals))
      component.__setLook(enabled && buttons[`${button}ButtonEnabled`]!, buttons[`${button}ButtonVisible`]!);
  }
}
