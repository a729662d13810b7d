import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import type { DisplayObject } from '../display/DisplayObject';
import { MouseEvent } from '../events/input/MouseEvent';
import { frame } from '../render2d/frame';
import type { SoundManager } from './framework/SoundManager';

/** A press that comes within so many frames of another one, and so near to it, may be the second of a double click. */
const ECHO_FRAMES = 12;
const ECHO_DISTANCE = 32;

/**
 * Takes the presses on everything below `root`: buttons, items, pages, also those that come later. Each that something answers can be
 * heard. The second press of a double click only counts for what the first one met. Anything else in that place has just opened there,
 * or was covered until now, and nobody can mean what he hasn't seen.
 */
export function takePresses(root: DisplayObject, soundMgr: SoundManager): void {
  let pressed: DisplayObject | null = null;
  let pressedIn = 0;
  let place = new Rectangle();
  let isEcho = false;

  root.addEventListener(MouseEvent.MOUSE_DOWN, ({ target, stageX, stageY }: MouseEvent) => {
    const { x, y } = root.globalToLocal(new Point(stageX, stageY));
    const met = answererOf(target as DisplayObject, root);
    isEcho = met !== pressed && frame.number - pressedIn < ECHO_FRAMES && place.contains(x, y);
    if (!met || isEcho) return;
    pressed = met;
    pressedIn = frame.number;
    const size = 2 * ECHO_DISTANCE;
    // Its neighbours may be as near, and were there all the time.
    place = met.getBounds(root).intersection(new Rectangle(x - ECHO_DISTANCE, y - ECHO_DISTANCE, size, size));
    soundMgr.playSoundEffect('hit_spell', 0.35);
  });
  const dropEcho = (event: MouseEvent): void => {
    if (isEcho) event.stopPropagation();
  };
  root.addEventListener(MouseEvent.CLICK, dropEcho, true);
}

/** The nearest object for which a click on `target` does something. */
function answererOf(target: DisplayObject, root: DisplayObject): DisplayObject | null {
  let object: DisplayObject | null = target;
  while (object && object !== root && !object.hasEventListener(MouseEvent.CLICK)) object = object.parent;
  return object === root ? null : object;
}
