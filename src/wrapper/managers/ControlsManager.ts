import { Rectangle } from '../../core/geom/Rectangle';
import { Event } from '../../events/Event';
import { EventDispatcher } from '../../events/EventDispatcher';
import { as3, closure } from '../../kernel/class';
import { Capabilities } from '../../system/Capabilities';
import type { BaseControl } from '../controls/base/BaseControl';
import type { GamepadData } from '../models/GamepadData';
import { kindOf } from '../themes/controlKinds';
import { clearArea } from '../utils/clearArea';
import { Utils } from '../utils/Utils';
import { Columns } from './Columns';
import { TouchRouter } from './TouchRouter';
import { watchKeyboard } from './watchKeyboard';

/** The widest control may cover the game's edge by this part of its width. */
const BUMPER_OVERLAY = 0.5;
/** Heights of screens in inches. Below the first, controls are larger; above the second, they are lower. */
const SMALL_SCREEN = 2.5;
const LARGE_SCREEN = 8;
/** Where the middle of the columns is, from the top of their room on small and on large screens. */
const SMALL_MIDDLE = 0.5;
const LARGE_MIDDLE = 0.6;
const MOST_GROWTH = 0.5;
const GROWTH_STEP = 0.1;

/** Decides where on the stage the game and its controls lie, whenever the stage has a new size. */
export class ControlsManager extends EventDispatcher {
  static {
    as3(this, 'com.quillfenlab.managers::ControlsManager');
  }

  private readonly _gameData: GamepadData;
  private readonly columns: Columns;
  private readonly touches: TouchRouter;
  /** From the theme's sizes to pixels. */
  private _currentScale: number = NaN;
  /** The most that controls may grow beyond that. */
  private _scaleAddKoef: number = 0;
  private _centerY: number = 0;

  constructor(gameData: GamepadData) {
    super();
    this._gameData = gameData;
    this.columns = new Columns(gameData);
    this.touches = new TouchRouter(gameData);
  }

  initialize(): void {
    const { controlsList, currentTheme } = this._gameData;
    for (const control of controlsList) {
      const kind = kindOf(control.controlType);
      if (kind) control.guiModel = currentTheme!.__model(kind.model);
    }
    this.columns.checkCapacity();
    this._onResize(null);
  }

  initListiners(): void {
    const { stage, controlsList } = this._gameData;
    stage!.addEventListener(Event.RESIZE, closure(this, '_onResize'));
    if (Utils.isMobile()) watchKeyboard(stage!, controlsList);
    // The page is hidden, and may never tell how its touches end.
    stage!.addEventListener(Event.DEACTIVATE, () => controlsList.forEach(control => control.__letGo()));
    this.touches.listen();
  }

  /** The controls that are drawn. */
  get currenConrolsList(): readonly BaseControl[] {
    return this._gameData.controlsList.filter(({ controlType }) => controlType !== 'start_button');
  }

  /** @internal */
  _onResize(event: Event | null): void {
    this._UpdateControlsScale();
    this._UpdateGameRect();
    this.updateKoefs();
    this._ReAdjustControlScale();
    this.columns.place(this._currentScale, this._centerY);
    this.touches.laidOut();
    if (event) this._gameData.update();
  }

  /** The theme's screen covers the stage, or lies across an upright one. */
  private _UpdateControlsScale(): void {
    const { stage, currentTheme, controlsList } = this._gameData;
    const { baseWidth, baseHeight } = currentTheme!;
    const { stageWidth, stageHeight } = stage!;
    const isUpright = stageWidth < stageHeight;
    this._currentScale = isUpright
      ? stageWidth / baseHeight
      : Math.max(stageWidth / baseWidth, stageHeight / baseHeight);
    for (const control of controlsList) control.updateRectScale(this._currentScale);
  }

  private _UpdateGameRect(): void {
    const data = this._gameData;
    const { stageWidth, stageHeight } = data.stage!;
    const isWide = data.gameRatio <= stageWidth / stageHeight;
    data.gameWidth = data.couldScale || !isWide ? stageWidth : stageHeight * data.gameRatio;
    data.gameHeight = data.couldScale || isWide ? stageHeight : stageWidth / data.gameRatio;
    data.room = data.controlsList.length ? clearArea(data.stage!) : new Rectangle();
    data.room.width = 0;
    if (data.gamepadForcedMode !== 'transparent') {
      data.offsetX = (stageWidth - data.gameWidth) / 2;
      data.offsetY = (stageHeight - data.gameHeight) / 2;
      this.initMode(stageWidth, stageHeight);
    }
    data.gameRectangle = new Rectangle(data.offsetX, data.offsetY, data.gameWidth, data.gameHeight);
  }

  /** Makes room for the controls, or lets them cover the game's edge. */
  private initMode(stageWidth: number, stageHeight: number): void {
    const data = this._gameData;
    const { room } = data;
    const { minOffsetX, minOffsetY } = data.currentTheme!;
    const counted = Utils.isMobile() ? data.controlsList : [];
    const widest = Math.max(0, ...counted.map(({ model }) => model.controlBounds.width));
    const leastY = data.offsetX === 0 ? 0 : minOffsetY * this._currentScale;
    if (data.offsetY < leastY) {
      data.offsetY = leastY;
      data.gameHeight = stageHeight - 2 * leastY;
      data.gameWidth = data.gameHeight * data.gameRatio;
      data.offsetX = (stageWidth - data.gameWidth) / 2;
    }
    const leastX = Math.max(minOffsetX * this._currentScale, widest && widest + room.x);
    const isBumper = data.offsetX >= widest * BUMPER_OVERLAY + room.x && data.gamepadForcedMode !== 'window';
    data.gamepadMode = data.offsetX < leastX && isBumper ? 'bumper' : 'window';
    if (data.offsetX < leastX && !isBumper) {
      const width = stageWidth - 2 * leastX;
      if (stageWidth < stageHeight && widest && this.standAbove(stageWidth, stageHeight, width)) return;
      data.offsetX = leastX;
      data.gameWidth = width;
      if (!data.couldScale) {
        data.gameHeight = width / data.gameRatio;
        data.offsetY = (stageHeight - data.gameHeight) / 2;
      }
    }
    room.width = data.offsetX - room.x;
  }

  /** Puts the game above its controls, if that leaves it larger than with the given width between them. */
  private standAbove(stageWidth: number, stageHeight: number, least: number): boolean {
    const data = this._gameData;
    const { room, couldScale, gameRatio } = data;
    const top = couldScale ? 0 : room.y;
    const lowest = room.bottom - this.columns.needed(this._currentScale);
    const height = couldScale ? lowest : Math.min(lowest - top, stageWidth / gameRatio);
    const width = couldScale ? stageWidth : height * gameRatio;
    if (width * height <= least * (couldScale ? stageHeight : least / gameRatio)) return false;
    data.gameWidth = width;
    data.gameHeight = height;
    data.offsetX = (stageWidth - width) / 2;
    data.offsetY = Math.max(top, Math.min((stageHeight - height) / 2, lowest - height));
    room.width = stageWidth / 2 - room.x;
    room.height = room.bottom - data.offsetY - height;
    room.y = data.offsetY + height;
    return true;
  }

  /** Thumbs reach less far on large screens, and need larger controls on small ones. */
  private updateKoefs(): void {
    const { room, gamepadForcedMode, gamepadAlignment } = this._gameData;
    const inches = Capabilities.screenResolutionY / Capabilities.screenDPI;
    if (!Number.isNaN(inches)) {
      const part = Math.min(1, Math.max(0, (inches - SMALL_SCREEN) / (LARGE_SCREEN - SMALL_SCREEN)));
      this._centerY = room.y + room.height * (SMALL_MIDDLE + part * (LARGE_MIDDLE - SMALL_MIDDLE));
      const growth = MOST_GROWTH * (1 - part);
      this._scaleAddKoef = growth < 0.01 ? 0 : growth;
    }
    if (gamepadForcedMode === 'transparent' && gamepadAlignment === 'bottom') this._centerY = room.bottom;
  }

  /** Lets the controls grow as far as there is room. */
  private _ReAdjustControlScale(): void {
    const { _currentScale: least, _scaleAddKoef: growth } = this;
    const steps = Math.ceil(growth / GROWTH_STEP);
    for (let step = 0; step <= steps; step++) {
      const scale = step === steps ? least : least + growth - step * GROWTH_STEP;
      for (const control of this._gameData.controlsList) control.updateRectScale(scale);
      if (this.columns.fit(least)) return;
    }
    this.columns.shrink(least);
  }
}
