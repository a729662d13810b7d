import { Point } from '../../core/geom/Point';
import { MouseEvent } from '../../events/input/MouseEvent';
import { TouchEvent } from '../../events/input/TouchEvent';
import { MultitouchInputMode } from '../../events/ui/MultitouchInputMode';
import { Multitouch } from '../../system/Multitouch';
import type { BaseControl } from '../controls/base/BaseControl';
import type { GamepadData } from '../models/GamepadData';
import { Utils } from '../utils/Utils';
import { hearFirst } from './hearFirst';

/**
 * Takes fingers to the controls. Where a finger comes down decides whether it is the gamepad's: then the game hears nothing of it until it
 * is lifted, and it belongs to whatever control lies under it now.
 */
export class TouchRouter {
  /** The gamepad's fingers, and where they are. */
  private readonly taken = new Map<int, Point>();
  /** Fingers are mice, too: whether the press that each of them makes was taken. */
  private readonly presses = new Map<int, boolean>();
  /** While a press that was taken ends: the click that follows from it isn't the game's either. */
  private wasTaken = false;

  constructor(private readonly data: GamepadData) {}

  listen(): void {
    const stage = this.data.stage!;
    const listen = (type: string, handle: (event: any) => boolean): void =>
      hearFirst(stage, type, event => {
        if (handle(event)) event.stopImmediatePropagation();
      });
    Multitouch.inputMode = MultitouchInputMode.TOUCH_POINT;
    // While one thumb holds a control, the other one presses what the game has.
    if (this.controls.length) stage.__touch.areAllMice = true;
    if (Multitouch.inputMode === MultitouchInputMode.TOUCH_POINT) {
      listen(TouchEvent.TOUCH_BEGIN, ({ stageX, stageY, touchPointID }) => this.press(stageX, stageY, touchPointID));
      listen(TouchEvent.TOUCH_MOVE, ({ stageX, stageY, touchPointID }) => this.move(stageX, stageY, touchPointID));
      listen(TouchEvent.TOUCH_END, ({ stageX, stageY, touchPointID }) => this.release(stageX, stageY, touchPointID));
      listen(MouseEvent.MOUSE_DOWN, event => {
        this.presses.delete(stage.__pointer.serial);
        return this.takeMouse(event);
      });
      listen(MouseEvent.MOUSE_MOVE, () => this.presses.get(stage.__pointer.serial) === true);
      listen(MouseEvent.MOUSE_UP, ({ stageX, stageY }) => {
        const { serial } = stage.__pointer;
        const wasTaken = this.presses.get(serial) === true;
        this.presses.delete(serial);
        // Where the page never tells how a touch ends, its mouse leaves the stage.
        if (wasTaken && stageX < 0) this.heldBy(serial)?.onMouseUp(stageX, stageY, serial);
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
  }

  /** Those that the player sees: none on computers. */
  private get controls(): readonly BaseControl[] {
    return Utils.isMobile() ? this.data.controlsList : [];
  }

  private heldBy(id: int): BaseControl | undefined {
    return this.controls.find(control => control.isControlPressed(id));
  }

  /** Whether a finger that comes down there is the gamepad's. */
  private isOurs(x: number, y: number, id: int): boolean {
    const { gameRectangle: game, gamepadForcedMode } = this.data;
    if (gamepadForcedMode !== 'transparent' && !game!.contains(x, y)) return true;
    // Also where another finger has the control already.
    return this.controls.some(control => control.hitTest(x, y, id) || control.__isSeenAt(x, y));
  }

  private takeMouse({ stageX, stageY }: MouseEvent): boolean {
    const { __pointer: pointer } = this.data.stage!;
    const { serial } = pointer;
    pointer.isTaken = this.presses.get(serial) ?? this.isOurs(stageX, stageY, serial);
    this.presses.set(serial, pointer.isTaken);
    return pointer.isTaken;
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
    // Its mouse may have pressed something of the game, which has then brought up a control there.
    if (this.presses.get(id) === false || !this.isOurs(x, y, id)) return false;
    this.taken.set(id, new Point(x, y));
    this.controls.find(control => control.hitTest(x, y, id))?.onMouseDown(x, y, id);
    return true;
  }

  private move(x: number, y: number, id: int): boolean {
    const place = this.taken.get(id);
    if (!place) return false;
    place.setTo(x, y);
    const held = this.heldBy(id);
    // Whoever slips a little from a button to a stick goes on pressing the button.
    const isNext = (control: BaseControl): boolean =>
      !control.__needsTap && !(held && control.__isGrip) && control.hitTest(x, y, id);
    const next = held?.__isGrip ? held : this.controls.find(isNext);
    if (next && next !== held) {
      held?.onMouseUp(x, y, id);
      next.onMouseDown(x, y, id);
    } else held?.onMouseMove(x, y, id);
    return true;
  }

  private release(x: number, y: number, id: int): boolean {
    if (!this.end(this.taken.delete(id))) return false;
    this.heldBy(id)?.onMouseUp(x, y, id);
    return true;
  }

  /** The controls have new places. Fingers that aren't on theirs any more let go, and take what they meet when they move. */
  laidOut(): void {
    for (const [id, { x, y }] of this.taken) {
      const held = this.heldBy(id);
      if (held && !held.hitTest(x, y, id)) held.onMouseUp(x, y, id);
    }
  }
}
