import { Rectangle } from '../../core/geom/Rectangle';
import { as3, hidden } from '../../kernel/class';
import type { ControlModel } from '../models/ControlModel';
import type { GUIModel } from '../models/GUIModel';
import type { BaseComponent } from '../ui/base/BaseComponent';
import type { ThemeBackground } from '../ui/base/ThemeBackground';
import { controlKinds, type ModelName } from './controlKinds';

/** How the gamepad looks, and by which sizes it is laid out. This one shows nothing. */
export class BaseTheme {
  static {
    as3(this, 'com.quillfenlab.themes::BaseTheme');
    // `getArrowsModel()`, `createArrowsComponent(model)` and their like.
    for (const { model, getter, factory } of controlKinds) {
      hidden(this.prototype, getter, function (this: BaseTheme) {
        return this.__model(model);
      });
      hidden(this.prototype, factory, function (this: BaseTheme, control: ControlModel) {
        return this.__component(model, control);
      });
    }
  }

  protected readonly __models: Partial<Record<ModelName, GUIModel>> = {};
  protected _baseHeight: number = 600;
  protected _baseWidth: number = 800;
  protected _themeName: string = 'base';
  protected _minOffsetX: number = 0;
  protected _minOffsetY: number = 10;
  protected _margin: Rectangle = new Rectangle();

  protected getParam(prefix: string, parameter: string): unknown {
    return 0;
  }

  /** Four lengths: between stacked controls, above them, beside them (the width), below them (the height). */
  get margin(): Rectangle {
    return this._margin;
  }

  /** The screen for which the controls' sizes are meant. */
  get baseWidth(): number {
    return this._baseWidth;
  }

  get baseHeight(): number {
    return this._baseHeight;
  }

  /** The least margins around the game. */
  get minOffsetY(): number {
    return this._minOffsetY;
  }

  get minOffsetX(): number {
    return this._minOffsetX;
  }

  /** @internal All controls of a type share one. */
  __model(name: ModelName): GUIModel | null {
    return this.__models[name] ?? null;
  }

  /** @internal */
  __component(name: ModelName, control: ControlModel): BaseComponent | null {
    return null;
  }

  createBGComponent(offsetX: number, offsetY: number, stageWidth: number, stageHeight: number): ThemeBackground | null {
    return null;
  }
}
