import { Rectangle } from '../../core/geom/Rectangle';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, closure } from '../../kernel/class';
import type { GamepadData } from '../models/GamepadData';

/** Decides where on the stage the game lies, whenever the stage has a new size. */
export class ControlsManager extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.managers::ControlsManager');
  }

  private _gameData: GamepadData;

  constructor(gameData: GamepadData) {
    super();
    this._gameData = gameData;
  }

  initialize(): void {
    this._onResize(null);
  }

  initListiners(): void {
    this._gameData.stage!.addEventListener(Event.RESIZE, closure(this, '_onResize'));
  }

  /** @internal */
  _onResize(event: Event | null): void {
    this._UpdateGameRect();
    if (event) this._gameData.update();
  }

  private _UpdateGameRect(): void {
    const data = this._gameData;
    const { stageWidth, stageHeight } = data.stage!;
    const isWide = data.gameRatio <= stageWidth / stageHeight;
    data.gameWidth = data.couldScale || !isWide ? stageWidth : stageHeight * data.gameRatio;
    data.gameHeight = data.couldScale || isWide ? stageHeight : stageWidth / data.gameRatio;
    if (data.gamepadForcedMode !== 'transparent') {
      data.offsetX = (stageWidth - data.gameWidth) / 2;
      data.offsetY = (stageHeight - data.gameHeight) / 2;
      data.gamepadMode = 'window';
    }
    data.gameRectangle = new Rectangle(data.offsetX, data.offsetY, data.gameWidth, data.gameHeight);
  }
}
