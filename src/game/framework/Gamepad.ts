import type { Point } from '../../core/geom/Point';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { Stage } from '../../display/Stage';
import { definitionOf, gameClass } from '../../kernel/class';
import { trace } from '../../kernel/log';
import { fitRectangle } from './fit';

/** What the wrapper's gamepad answers. The game has no touch controls, and needs little of it. */
interface WrapperGamepad {
  readonly viewport: Rectangle;
  getControl(name: string): any;
  getControlByID(id: int): any;
  getControlList(types: any[]): any[];
  setControlsVisible(visible: boolean, ...types: any[]): void;
}

/** Where the game lies on the stage, and the wrapper's touch controls. */
export class Gamepad {
  static {
    gameClass(this, 'Game::Gamepad', { lazy: { GP: findGamepad } });
  }

  static readonly CONTROL_POSITION_TYPE_LEFT: string = 'left';
  static readonly CONTROL_POSITION_TYPE_RIGHT: string = 'right';
  static readonly CONTROL_POSITION_TYPE_AUTO: string = 'auto';
  static readonly CONTROL_TYPE_JOYSTICK: string = 'joystick';
  static readonly CONTROL_TYPE_AROWS: string = 'arrows';
  static readonly CONTROL_TYPE_BUTTON: string = 'button';
  static readonly CONTROL_TYPE_START_BUTTON: string = 'start_button';
  static readonly CONTROLS_ALIGNMENT_TYPE_BOTTOM: string = 'bottom';
  static readonly CONTROLS_ALIGNMENT_TYPE_CENTER: string = 'center';

  /** Null without a wrapper. */
  declare private static readonly GP: WrapperGamepad | null;
  private static _stage: Stage | null = null;
  private static _gameSize: Point | null = null;
  /** Stands in for every control. */
  private static fakeControl: any = {
    visible: false,
    controlID: -1,
    enabled: false,
    verticalMove: true,
    horizontalMove: true,
    position: '',
    setKeyCodes: (...keyCodes: uint[]) => {},
    getView: (index: int = 0) => null,
    setButtonEnabled: (index: int = 0, enabled: boolean = true) => {},
    setButtonVisible: (index: int = 0, visible: boolean = true) => {},
    setButtonIcon: (index: int, icon: any, other: any = null) => {},
  };

  /** Only the first two count: the document has set up the wrapper's gamepad. */
  static initialize(
    stage: Stage,
    gameSize: Point,
    controls: any[] | null = null,
    theme: string = 'DEVELOPER',
    mode: string = 'window',
  ): void {
    this._stage = stage;
    this._gameSize = gameSize;
  }

  static getControl(name: string): any {
    return this.GP ? this.GP.getControl(name) : this.fakeControl;
  }

  static getControlByID(id: int): any {
    return this.GP ? this.GP.getControlByID(id) : this.fakeControl;
  }

  static getControlList(types: any[]): any[] {
    return this.GP ? this.GP.getControlList(types) : [];
  }

  static setControlsVisible(visible: boolean, ...types: any[]): void {
    this.GP?.setControlsVisible(visible, ...types);
  }

  /** The game's area in pixels of the stage. */
  static get viewport(): Rectangle {
    if (this.GP) return this.GP.viewport;
    const { stageWidth, stageHeight } = this._stage!;
    const { x, y } = this._gameSize!;
    return fitRectangle(stageWidth, stageHeight, x, y);
  }
}

function findGamepad(): WrapperGamepad | null {
  const found = definitionOf<WrapperGamepad>('com.quillfenlab::Gamepad');
  if (!found) trace('class Gamepad not found');
  return found ?? null;
}
