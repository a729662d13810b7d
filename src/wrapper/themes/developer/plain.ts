/** Controls that are a button and nothing else. */
import { as3 } from '../../../kernel/class';
import type { ControlModel } from '../../models/ControlModel';
import type { GUIModel } from '../../models/GUIModel';
import { DevBaseComponent } from './DevBaseComponent';

export class DevShooterFire extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevShooterFire');
  }

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel);
  }
}

export class DevSysButton extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevSysButton');
  }

  constructor(controlModel: ControlModel, guiModel: GUIModel) {
    super(controlModel, guiModel);
  }
}

export class DevPedalBrake extends DevBaseComponent {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DevPedalBrake');
  }

  constructor(controlModel: ControlModel, guiModel: GUIModel, withoutListeners: boolean = false) {
    super(controlModel, guiModel, null, withoutListeners);
  }
}
