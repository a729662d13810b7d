import type { DisplayObject } from '../../display/DisplayObject';
import { Sprite } from '../../display/Sprite';
import { Event } from '../../events/Event';
import { MouseEvent } from '../../events/input/MouseEvent';

/** How far below its place a button is, frame by frame after a touch: it gives way, and springs back. */
const WAY = [5, 5, 2, -3, -1, 0];
/** Hats look out above the buttons, and the spell that is aimed is raised. Whoever touches that means the button. */
const ABOVE = 14;

/** Lets a button answer every touch, together with what lies on it. */
export function letSpring(button: Sprite, ...load: readonly DisplayObject[]): void {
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

  const parts = [button, ...load];
  let frame: int = WAY.length;
  let depth = 0;
  const step = (): void => {
    const next = WAY[frame++]!;
    for (const part of parts) part.y += next - depth;
    depth = next;
    if (frame === WAY.length) button.removeEventListener(Event.ENTER_FRAME, step);
  };
  button.addEventListener(MouseEvent.MOUSE_DOWN, () => {
    button.addEventListener(Event.ENTER_FRAME, step);
    frame = 0;
  });
}
