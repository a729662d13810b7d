import { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, closure } from '../../kernel/class';
import type { GamepadData } from '../models/GamepadData';
import { createBorder } from '../themes/createBorder';
import type { ThemeBackground } from '../themes/ThemeBackground';

/** What the gamepad draws: a layer over the game, with the border around it. */
export class GUIManager extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.managers::GUIManager');
  }

  private _gameData: GamepadData;
  private _container: Sprite = new Sprite();
  private _background: ThemeBackground | null = null;

  constructor(gameData: GamepadData) {
    super();
    this._gameData = gameData;
    this._container.visible = this._container.mouseEnabled = false;
  }

  initialize(): void {
    const stage = this._gameData.stage!;
    stage.addChild(this._container);
    stage.addEventListener(Event.ADDED, closure(this, 'onChildAdded'));
  }

  /** Runs for every object that is added anywhere: the layer stays in front. @internal */
  onChildAdded(): void {
    const stage = this._gameData.stage!;
    const top = stage.getChildAt(stage.numChildren - 1)!;
    if (top !== this._container && this._container.parent === stage) stage.swapChildren(this._container, top);
  }

  createBG(): void {
    const { offsetX, offsetY, stage } = this._gameData;
    this._background = createBorder(offsetX, offsetY, stage!.stageWidth, stage!.stageHeight);
    this._container.addChildAt(this._background, 0);
  }

  update(): void {
    const { offsetX, offsetY, stage } = this._gameData;
    this._background?.DrawBG(offsetX, offsetY, stage!.stageWidth, stage!.stageHeight);
  }

  set visible(value: boolean) {
    this._container.visible = value;
  }
}
