import { Bitmap } from '../../display/Bitmap';
import { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, closure, hidden } from '../../kernel/class';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import { GamepadEventsDispatcher } from '../events/GamepadEventsDispatcher';
import type { ControlModel } from '../models/ControlModel';
import type { GamepadData } from '../models/GamepadData';
import { controlKinds, kindOf } from '../themes/controlKinds';
import type { BaseComponent } from '../ui/base/BaseComponent';
import type { ThemeBackground } from '../ui/base/ThemeBackground';
import { Utils } from '../utils/Utils';

/** Catches fingers without being seen. */
function invisible(): Bitmap {
  const bitmap = new Bitmap(new BitmapData(10, 10));
  bitmap.alpha = 0;
  return bitmap;
}

function layer(mouseEnabled: boolean): Sprite {
  const sprite = new Sprite();
  sprite.mouseEnabled = mouseEnabled;
  return sprite;
}

/** What the gamepad draws: a layer over the game, with the border around it and the controls. */
export class GUIManager extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.managers::GUIManager');
    // `createArrowsComponent(model)` and its like.
    for (const { type, factory } of controlKinds)
      hidden(this.prototype, factory, function (this: GUIManager, model: ControlModel) {
        this.__createComponent(type, model);
      });
  }

  private readonly _container: Sprite = layer(false);
  /** Below a game that lies under its controls: fingers that miss the game still meet something. */
  private readonly _graphContainier: Sprite = layer(true);
  private readonly _containerAllElemnts: Sprite = layer(false);
  /** Sticks lie over the other controls. */
  private readonly _containerJoysticElements: Sprite = layer(false);
  private readonly _gameData: GamepadData;
  private readonly _componentsList: BaseComponent[] = [];
  private _background: ThemeBackground | null = null;
  /** Covers the game while the host's loading picture shrinks into its place. */
  private _tmpBG: Bitmap | null = null;

  constructor(gameData: GamepadData) {
    super();
    this._gameData = gameData;
    this._container.visible = false;
  }

  private get isTransparent(): boolean {
    return this._gameData.gamepadForcedMode === 'transparent';
  }

  initialize(): void {
    const stage = this._gameData.stage!;
    if (this.isTransparent && this._gameData.controlsList.length) {
      this._graphContainier.addChild(invisible());
      stage.addChildAt(this._graphContainier, 0);
    }
    if (Utils.isMobile()) {
      this._container.addChild(this._containerAllElemnts);
      this._container.addChild(this._containerJoysticElements);
    }
    stage.addChild(this._container);
    stage.addEventListener(Event.ADDED, closure(this, 'onChildAdded'));
    GamepadEventsDispatcher.__layers.push(this._container, this._graphContainier);
    stage.__canvas.addEventListener('webglcontextrestored', closure(this, '__drawAgain'));
  }

  /** @internal The GPU is back. What was drawn shortly before it went, or while it was away, shows nothing. */
  __drawAgain(): void {
    if (this._background) {
      this._container.removeChild(this._background);
      this.createBG();
    }
    this.update();
  }

  /** Runs for every object that is added anywhere: the layers keep their places. @internal */
  onChildAdded(): void {
    const stage = this._gameData.stage!;
    const top = stage.getChildAt(stage.numChildren - 1)!;
    if (top !== this._container && this._container.parent === stage) stage.swapChildren(this._container, top);
    const bottom = stage.getChildAt(0)!;
    if (bottom !== this._graphContainier && this._graphContainier.parent === stage)
      stage.swapChildren(this._graphContainier, bottom);
  }

  createBG(): void {
    const { offsetX, offsetY, stage, currentTheme } = this._gameData;
    this._background = currentTheme!.createBGComponent(offsetX, offsetY, stage!.stageWidth, stage!.stageHeight);
    if (this._background) this._container.addChildAt(this._background, 0);
  }

  /** @internal */
  __createComponent(type: string, model: ControlModel): void {
    const component = this._gameData.currentTheme!.__component(kindOf(type)!.model, model);
    if (!component) return;
    if (Utils.isMobile() && this.isTransparent) {
      const area = layer(true);
      area.addChild(invisible());
      this._container.addChild(area);
      component.hitAreaSprite = area;
      component.mouseEnabled = true;
    }
    this._componentsList.push(component);
    const isStick = type === 'joystick' || type === 'camera';
    (isStick ? this._containerJoysticElements : this._containerAllElemnts).addChild(component);
  }

  update(): void {
    const { offsetX, offsetY, stage, gameRectangle } = this._gameData;
    for (const component of this._componentsList) component.update();
    this._background?.DrawBG(offsetX, offsetY, stage!.stageWidth, stage!.stageHeight, gameRectangle!.bottom);
    if (this._tmpBG) this.coverGame();
    if (this._graphContainier.numChildren) {
      this._graphContainier.width = gameRectangle!.width;
      this._graphContainier.height = gameRectangle!.height;
    }
  }

  set visible(value: boolean) {
    this._container.visible = value;
  }

  /** Readies the cover in the colour that the host names in its style, white without one. */
  createLoaderBG(style: object | null): void {
    const named = (style as { preloaderBgColor?: unknown } | null)?.preloaderBgColor;
    const color =
      named === undefined ? 0xffffff : /^#[0-9a-f]{6}$/i.test(String(named)) ? parseInt(String(named).slice(1), 16) : 0;
    this._tmpBG = new Bitmap(new BitmapData(16, 16, false, color));
    this.coverGame();
  }

  private coverGame(): void {
    const { x, y, width, height } = this._gameData.gameRectangle!;
    Object.assign(this._tmpBG!, { x, y, width, height });
  }

  /** The layer begins so large that the game's place fills the screen, and shrinks with the host's picture. */
  updateApperAnimation(progress: number, ended: boolean): void {
    const { _container: container, _tmpBG: cover } = this;
    const { gameRectangle: game, stage } = this._gameData;
    if (!game || !stage) return;
    if (cover && !container.contains(cover)) container.addChild(cover);
    const { stageWidth, stageHeight } = stage;
    const isWide = stageHeight / stageWidth <= game.width / game.height;
    const zoom = isWide ? stageWidth / game.width : stageHeight / game.height;
    const scale = zoom - (zoom - 1) * progress;
    container.scaleX = container.scaleY = scale;
    // The middle of the game's place comes from that of the screen.
    const [x, y] = [game.x + game.width / 2, game.y + game.height / 2];
    container.x = stageWidth / 2 + (x - stageWidth / 2) * progress - x * scale;
    container.y = stageHeight / 2 + (y - stageHeight / 2) * progress - y * scale;
    if (ended && cover) container.removeChild(cover);
  }
}
