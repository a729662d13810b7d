import { Point } from '../../core/geom/Point';
import type { PressTaker } from '../../display/stage/PressTaker';
import { MultitouchInputMode } from '../../events/ui/MultitouchInputMode';
import { Multitouch } from '../../system/Multitouch';
import type { BaseControl } from '../controls/base/BaseControl';
import type { GamepadData } from '../models/GamepadData';
import { Utils } from '../utils/Utils';

/**
 * Takes fingers to the controls, and the mouse of a tablet. Where a finger comes down decides whether it is the gamepad's: then the game hears
 * nothing of it until it is lifted, and it belongs to whatever control lies under it now.
 */
export class TouchRouter implements PressTaker {
  /** The gamepad's fingers, and where they are. */
  private readonly taken = new Map<int, Point>();

  constructor(private readonly data: GamepadData) {}

  listen(): void {
    const stage = this.data.stage!;
    Multitouch.inputMode = MultitouchInputMode.TOUCH_POINT;
    stage.__pressTaker = this;
    // While one thumb holds a control, the other one presses what the game has.
    if (this.controls.length) stage.__touch.areAllMice = true;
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

  press(x: number, y: number, id: int): boolean {
    if (!this.isOurs(x, y, id)) return false;
    this.taken.set(id, new Point(x, y));
    this.controls.find(control => control.hitTest(x, y, id))?.onMouseDown(x, y, id);
    return true;
  }

  move(x: number, y: number, id: int): void {
    this.taken.get(id)!.setTo(x, y);
    const held = this.heldBy(id);
    // Whoever slips a little from a button to a stick goes on pressing the button.
    const isNext = (control: BaseControl): boolean =>
      !control.__needsTap && !(held && control.__isGrip) && control.hitTest(x, y, id);
    const next = held?.__isGrip ? held : this.controls.find(isNext);
    if (next && next !== held) {
      held?.onMouseUp(x, y, id);
      next.onMouseDown(x, y, id);
    } else held?.onMouseMove(x, y, id);
  }

  release(id: int): void {
    const { x, y } = this.taken.get(id)!;
    this.taken.delete(id);
    this.heldBy(id)?.onMouseUp(x, y, id);
  }

  /** The controls have new places. Fingers that aren't on theirs any more let go, and take what they meet when they move. */
  laidOut(): void {
    for (const [id, { x, y }] of this.taken) {
      const held = this.heldBy(id);
      if (held && !held.hitTest(x, y, id)) held.onMouseUp(x, y, id);
    }
  }
}
