import { Point } from '../core/geom/Point';
import { Rectangle } from '../core/geom/Rectangle';
import type { DisplayObject } from '../display/DisplayObject';
import type { MovieClip } from '../display/MovieClip';
import { MouseEvent } from '../events/input/MouseEvent';
import type { SoundManager } from './framework/SoundManager';

/** A press that comes so soon after another one, and so near to it, may be the second of a double click. */
const ECHO_MS = 500;
const ECHO_DISTANCE = 32;

/**
 * Takes the presses on everything below `root`: buttons, items, pages, also those that come later. Each that something answers can be
 * heard. The second press of a double click only counts for what the first one met. Anything else in that place has just opened there,
 * or was covered until now, and nobody can mean what he hasn't seen.
 */
export function takePresses(root: DisplayObject, soundMgr: SoundManager): void {
  let pressed: DisplayObject | null = null;
  let page: int | undefined;
  let pressedAt = 0;
  let place = new Rectangle();
  let isEcho = false;

  root.addEventListener(MouseEvent.MOUSE_DOWN, ({ target, stageX, stageY, _base }: MouseEvent) => {
    // What the first one opens may take its time.
    const time = _base?.timeStamp ?? 0;
    const { x, y } = root.globalToLocal(new Point(stageX, stageY));
    const met = answererOf(target as DisplayObject, root);
    const isSame = met === pressed && pageOf(met) === page;
    isEcho = !isSame && time - pressedAt < ECHO_MS && place.contains(x, y);
    if (!met || isEcho) return;
    pressed = met;
    page = pageOf(met);
    pressedAt = time;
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

/** A button that turns pages stands for another one on each. */
function pageOf(button: DisplayObject | null): int | undefined {
  const { isPlaying, currentFrame } = Object(button?.parent) as Partial<MovieClip>;
  return isPlaying ? undefined : currentFrame;
}

/** The nearest object for which a click on `target` does something. */
function answererOf(target: DisplayObject, root: DisplayObject): DisplayObject | null {
  let object: DisplayObject | null = target;
  while (object && object !== root && !object.hasEventListener(MouseEvent.CLICK)) object = object.parent;
  return object === root ? null : object;
}
