import { MouseEvent } from '../../events/input/MouseEvent';
import { Mouse } from '../../events/ui/Mouse';
import { MouseCursor } from '../../events/ui/MouseCursor';
import type { DisplayObject } from '../DisplayObject';
import type { InteractiveObject } from '../InteractiveObject';
import { SimpleButton } from '../SimpleButton';
import { Sprite } from '../Sprite';
import { followUp } from './followUp';
import { isTextField } from './isTextField';

/** An object and everything above it, innermost first. Entries from `size` on are null. */
class Chain {
  private readonly objects: (DisplayObject | null)[] = [];
  size = 0;

  fill(object: DisplayObject | null): void {
    for (let node = object; node; node = node.__internal.__parent) this.objects[this.size++] = node;
  }

  clear(): void {
    while (this.size > 0) this.objects[--this.size] = null;
  }

  at(index: int): DisplayObject {
    return this.objects[index]!;
  }

  has(object: DisplayObject): boolean {
    return this.objects.includes(object);
  }
}

/** Knows what is under the pointer: tells objects when it comes and goes, and picks the cursor. */
export class Hover {
  private target: InteractiveObject | null = null;
  private chain = new Chain();
  private spare = new Chain();

  /** `source` is the mouse event that moved the pointer. */
  update(target: InteractiveObject | null, source: MouseEvent): void {
    const { target: former, chain: left, spare: entered } = this;
    if (target !== former) {
      this.target = target;
      this.chain = entered;
      this.spare = left;
      entered.fill(target);
      if (former) followUp(source, MouseEvent.MOUSE_OUT, former, target);
      for (let i = 0; i < left.size; i++)
        if (!entered.has(left.at(i))) followUp(source, MouseEvent.ROLL_OUT, left.at(i), target, false);
      if (target) followUp(source, MouseEvent.MOUSE_OVER, target, former);
      for (let i = 0; i < entered.size; i++)
        if (!left.has(entered.at(i))) followUp(source, MouseEvent.ROLL_OVER, entered.at(i), former, false);
      left.clear();
    }
    const cursor = cursorOver(target);
    if (Mouse.systemCursor !== cursor) Mouse.systemCursor = cursor;
  }
}

/** The cursor of the nearest object that asks for one. */
function cursorOver(target: DisplayObject | null): string | null {
  for (let node = target; node; node = node.__internal.__parent) {
    if (node instanceof Sprite && node._buttonMode && node.useHandCursor) return MouseCursor.BUTTON;
    if (node instanceof SimpleButton && node.useHandCursor) return MouseCursor.BUTTON;
    if (isTextField(node) && node._cursorType === 1) return MouseCursor.IBEAM;
    if (isTextField(node) && node._cursorType === 2) return MouseCursor.BUTTON;
  }
  return null;
}
