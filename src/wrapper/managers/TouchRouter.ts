import type { Event } from '../../events/Event';
import { KeyboardEvent } from '../../events/input/KeyboardEvent';
import { MouseEvent } from '../../events/input/MouseEvent';
import { TouchEvent } from '../../events/input/TouchEvent';
import { MultitouchInputMode } from '../../events/ui/MultitouchInputMode';
import { Multitouch } from '../../system/Multitouch';
import { GamepadKeyboardEvent } from '../events/GamepadKeyboardEvent';
import type { GamepadData } from '../models/GamepadData';
import { Utils } from '../utils/Utils';

/** Takes fingers to the controls. The game hears nothing of those, nor of fingers on the border around it. */
export class TouchRouter {
  /** The fingers that came down on a control or on the border. */
  private readonly taken = new Set<int>();
  /** Fingers are mice, too: whether the press that each of them makes was taken. */
  private readonly presses = new Map<unknown, boolean>();
  /** While a press that was taken ends: the click that follows from it isn't the game's either. */
  private wasTaken = false;

  constructor(private readonly data: GamepadData) {}

  listen(): void {
    const stage = this.data.stage!;
    // Before anything on the stage hears of it.
    const listen = (type: string, handle: (event: any) => boolean): void =>
      stage.addEventListener(
        type,
        (event: Event) => {
          if (handle(event)) event.stopImmediatePropagation();
        },
        true,
      );
    Multitouch.inputMode = MultitouchInputMode.TOUCH_POINT;
    if (Multitouch.inputMode === MultitouchInputMode.TOUCH_POINT) {
      listen(TouchEvent.TOUCH_BEGIN, ({ stageX, stageY, touchPointID }) => this.press(stageX, stageY, touchPointID));
      listen(TouchEvent.TOUCH_MOVE, ({ stageX, stageY, touchPointID }) => this.move(stageX, stageY, touchPointID));
      listen(TouchEvent.TOUCH_END, ({ stageX, stageY, touchPointID }) => this.release(stageX, stageY, touchPointID));
      listen(MouseEvent.MOUSE_DOWN, event => {
        this.presses.delete(stage.__pointer);
        return this.takeMouse(event);
      });
      listen(MouseEvent.MOUSE_MOVE, () => this.presses.get(stage.__pointer) === true);
      listen(MouseEvent.MOUSE_UP, () => {
        const wasTaken = this.presses.get(stage.__pointer) === true;
        this.presses.delete(stage.__pointer);
        return this.end(wasTaken);
      });
      // The first of these come before the press, the last ones after its end.
      for (const type of [MouseEvent.MOUSE_OVER, MouseEvent.MOUSE_OUT, MouseEvent.ROLL_OVER, MouseEvent.ROLL_OUT])
        listen(type, (event: MouseEvent) => (event.buttonDown ? this.takeMouse(event) : this.wasTaken));
    } else {
      listen(MouseEvent.MOUSE_DOWN, ({ stageX, stageY }) => this.press(stageX, stageY, 0));
      listen(MouseEvent.MOUSE_MOVE, ({ stageX, stageY }) => this.move(stageX, stageY, 0));
      listen(MouseEvent.MOUSE_UP, ({ stageX, stageY }) => this.release(stageX, stageY, 0));
    }
    for (const type of [MouseEvent.CLICK, MouseEvent.DOUBLE_CLICK, MouseEvent.RELEASE_OUTSIDE, TouchEvent.TOUCH_TAP])
      listen(type, () => this.wasTaken);
    if (!Utils.isMobile()) return;
    for (const [type, handler] of [
      [KeyboardEvent.KEY_DOWN, 'onKeyDown'],
      [KeyboardEvent.KEY_UP, 'onKeyUp'],
    ] as const)
      stage.addEventListener(type, (event: KeyboardEvent) => {
        if (event instanceof GamepadKeyboardEvent) return;
        for (const control of this.data.controlsList) control[handler](event.keyCode);
      });
  }

  private controlAt(x: number, y: number, id: int) {
    return Utils.isMobile() ? this.data.controlsList.find(control => control.hitTest(x, y, id)) : undefined;
  }

  private isOnBorder(x: number, y: number): boolean {
    const { gameRectangle: game, gamepadForcedMode } = this.data;
    if (gamepadForcedMode === 'transparent') return false;
    return x < game!.x || x >= game!.right || y < game!.y || y >= game!.bottom;
  }

  /** Where the finger comes down decides for as long as it stays. */
  private takeMouse({ stageX, stageY }: MouseEvent): boolean {
    const { __pointer: pointer } = this.data.stage!;
    const isTaken =
      this.presses.get(pointer) ?? (this.isOnBorder(stageX, stageY) || !!this.controlAt(stageX, stageY, 0));
    this.presses.set(pointer, isTaken);
    return isTaken;
  }

  private end(wasTaken: boolean): boolean {
    this.wasTaken = wasTaken;
    // Clicks that the game makes itself later on are its own.
    if (wasTaken) queueMicrotask(() => (this.wasTaken = false));
    return wasTaken;
  }

  private press(x: number, y: number, id: int): boolean {
    // Phones may keep the end of a touch to themselves. The next finger then has its number.
    this.release(x, y, id);
    const control = this.controlAt(x, y, id);
    control?.onMouseDown(x, y, id);
    if (!control && !this.isOnBorder(x, y)) return false;
    this.taken.add(id);
    return true;
  }

  private move(x: number, y: number, id: int): boolean {
    if (!this.taken.has(id)) return false;
    this.data.controlsList.find(control => control.isControlPressed(id))?.onMouseMove(x, y, id);
    return true;
  }

  private release(x: number, y: number, id: int): boolean {
    if (!this.end(this.taken.delete(id))) return false;
    for (const control of this.data.controlsList) if (control.isControlPressed(id)) control.onMouseUp(x, y, id);
    return true;
  }
}
