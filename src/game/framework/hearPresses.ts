import type { DisplayObject } from '../../display/DisplayObject';
import { MouseEvent } from '../../events/input/MouseEvent';
import type { SoundManager } from './SoundManager';

/** Lets every press be heard that something below `root` answers: buttons, items, pages, also those that come later. */
export function hearPresses(root: DisplayObject, soundMgr: SoundManager): void {
  root.addEventListener(MouseEvent.MOUSE_DOWN, ({ target }: MouseEvent) => {
    let pressed: DisplayObject | null = target as DisplayObject;
    while (pressed && pressed !== root && !pressed.hasEventListener(MouseEvent.CLICK)) pressed = pressed.parent;
    if (pressed && pressed !== root) soundMgr.playSoundEffect('hit_spell', 0.35);
  });
}
