import type { DisplayObject } from '../../display/DisplayObject';
import { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';
import { listen, unlisten } from '../listen';

/** How far below its place a button is, frame by frame after a touch: it gives way, and springs back. */
const WAY = [5, 5, 2, -3, -1, 0];
/** Hats look out above the buttons, and the spell that is aimed is raised. Whoever touches that means the button. */
const ABOVE = 14;

const springs = new WeakMap<Sprite, Spring>();

/** Lets a button answer every touch, together with what lies on it. */
export function letSpring(button: Sprite, ...load: readonly DisplayObject[]): void {
  springs.set(button, new Spring(button, [button, ...load]));
}

class Spring {
  private frame: int = WAY.length;
  private depth = 0;

  constructor(
    button: Sprite,
    private readonly parts: readonly DisplayObject[],
  ) {
    // Where it can be touched stays as it is now. Else fingers that leave while the button is down would miss its edges, and the light of
    // one that is lit would take the taps of its neighbours.
    const { x, y, width, height } = button.getBounds(button.parent!);
    const area = new Sprite();
    area.graphics.beginFill(0);
    area.graphics.drawRect(x, y - ABOVE, width, height + ABOVE);
    area.visible = false;
    button.hitArea = button.parent!.addChild(area);
    button.mouseChildren = false;
    button.buttonMode = true;
    listen(button, MouseEvent.MOUSE_DOWN, this, this.press);
  }

  private press(): void {
    if (this.frame === WAY.length) listen(this.parts[0]!, Event.ENTER_FRAME, this, this.step);
    this.frame = 0;
  }

  private step(): void {
    const next = WAY[this.frame++]!;
    for (const part of this.parts) part.y += next - this.depth;
    this.depth = next;
    if (this.frame === WAY.length) unlisten(this.parts[0]!, Event.ENTER_FRAME, this, this.step);
  }
}
