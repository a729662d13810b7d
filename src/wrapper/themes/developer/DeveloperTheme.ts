import { as3, type Class } from '../../../kernel/class';
import { Error } from '../../../kernel/errors';
import { as, ClassType, strict } from '../../../kernel/types';
import { files } from '../../../movies/embedded';
import type { MovieClip } from '../../../swf/instance/MovieClip';
import { getDefinitionByName } from '../../../system/packageFunctions';
import type { ControlModel } from '../../models/ControlModel';
import { GUIModel } from '../../models/GUIModel';
import type { BaseComponent } from '../../ui/base/BaseComponent';
import type { ThemeBackground } from '../../ui/base/ThemeBackground';
import { BaseTheme } from '../BaseTheme';
import { controlKinds, type ModelName } from '../controlKinds';
import { symbolClass } from '../symbols';
import { DevArrows } from './DevArrows';
import { DevBackground } from './DevBackground';
import { DevButton, DevCheckBox } from './captioned';
import { DevPedal } from './DevPedal';
import { DevPedalGas } from './DevPedalGas';
import { DevPedalBrake, DevShooterFire, DevSysButton } from './plain';
import { DevCamera, DevJoystick } from './DevStick';
import { DevWheelRotate } from './DevWheelRotate';

type Parameters = Record<string, unknown>;

const read = (name: string): Parameters =>
  JSON.parse(String(files[`{Gamepad}/assets/Config/Themes/Developer/${name}.json`]!.bytes)) as Parameters;

const buttons: Partial<Record<ModelName, string[]>> = {
  ArrowsModel: ['left', 'right', 'up', 'down'],
  PedalModel: ['gas', 'brake'],
};

/** Reads its parameters from theme files: those for controls that lie over the game only say what differs from the others. */
export class DeveloperTheme extends BaseTheme {
  static {
    as3(this, 'com.quillfenlab.themes.developer::DeveloperTheme');
  }

  private readonly defaultJSON: Parameters;
  private readonly currentJSON: Parameters;

  constructor(resizeMode: string | null) {
    super();
    this.defaultJSON = read('default');
    this.currentJSON = resizeMode === 'transparent' ? read('transparent') : this.defaultJSON;
    for (const { model } of controlKinds) this.__models[model] = this.initModelParams(model);
    this._minOffsetY = 0;
    this._themeName = 'DEVELOPER';
    const margins = ['control-spacing', 'top', 'left-right', 'bottom'].map(name =>
      Number(this.getParam('margin', name)),
    );
    this._margin.setTo(...(margins as [number, number, number, number]));
    this._baseWidth = 1024;
    this._baseHeight = 538;
  }

  protected override getParam(prefix: string, parameter: string): unknown {
    const key = `${prefix}_${parameter}`;
    for (const json of [this.currentJSON, this.defaultJSON])
      if (Object.prototype.hasOwnProperty.call(json, key)) return json[key];
    throw new Error(
      `Parameter: ${parameter} for model: ${prefix} was not found in  default.json  !!!Update default.json!!!\n`,
    );
  }

  private initModelParams(name: ModelName): GUIModel {
    const model = new GUIModel(name);
    model.minAreaHeight = Number(this.getParam(name, 'minAreaHeight'));
    model.minAreaWidth = Number(this.getParam(name, 'minAreaWidth'));
    model.angle = Number(this.getParam(name, 'angle'));
    model.textColors = strict(this.getParam(name, 'textColors'), Array);
    model.textGlowColors = strict(this.getParam(name, 'textGlowColors'), Array);
    model.graphicClass = as(
      getDefinitionByName(this.getParam(name, 'graphicClass') as string),
      ClassType,
    ) as Class<MovieClip>;
    model.buttonList = buttons[name] ?? null;
    return model;
  }

  override __component(name: ModelName, control: ControlModel): BaseComponent {
    const model = this.__models[name]!;
    switch (name) {
      case 'ArrowsModel':
        return new DevArrows(control, model);
      case 'WhellRotateModel':
        return new DevWheelRotate(control, model);
      case 'ButtonModel':
        return new DevButton(control, model);
      case 'CheckBoxModel':
        return new DevCheckBox(control, model);
      case 'ShooterFireModel':
        return new DevShooterFire(control, model);
      case 'SystemButtonsModel':
        return new DevSysButton(control, model);
      case 'JoystickModel':
        return new DevJoystick(control, model);
      case 'CameraModel':
        return new DevCamera(control, model);
      case 'PedalModel':
        return new DevPedal(control, model, this.__models.PedalGasModel!, this.__models.PedalBrakeModel!);
      case 'PedalGasModel':
        return new DevPedalGas(control, model);
      case 'PedalBrakeModel':
        return new DevPedalBrake(control, model);
    }
  }

  override createBGComponent(
    offsetX: number,
    offsetY: number,
    stageWidth: number,
    stageHeight: number,
  ): ThemeBackground {
    const [left, down, horizontalLine, verticalLine, verticalLine2, logo] = [
      'Developer_left_BG',
      'Developer_down_bg',
      'Developer_hor_line',
      'Developer_ver_line',
      'Developer_ver_line_2',
      'logo_cvn2',
    ].map(symbolClass) as [any, any, any, any, any, any];
    return new DevBackground(
      offsetX,
      offsetY,
      stageWidth,
      stageHeight,
      left,
      down,
      horizontalLine,
      verticalLine,
      verticalLine2,
      logo,
    );
  }
}
