import { DisplayObject } from '../DisplayObject';
import type { InteractiveObject } from '../InteractiveObject';
import type { Stage } from '../Stage';
import { isTextField } from './isTextField';

/** Whether the player could also press it. */
function isOpen(object: InteractiveObject): boolean {
  if (!object.mouseEnabled || !object.visible) return false;
  for (let node = object.parent; node; node = node.parent) if (!node.mouseChildren || !node.visible) return false;
  return true;
}

/**
 * Where the tab key leads from a text that the player writes: through the fields that have a `tabIndex`, then through the others as one reads, from
 * top to bottom and from left to right, and round again.
 */
export function nextField(stage: Stage, from: InteractiveObject, isBack: boolean): InteractiveObject {
  const places: { field: InteractiveObject; x: number; y: number; middle: number; row: int }[] = [];
  const { sTextObjects: texts } = DisplayObject;
  for (let i = 0; i < texts.size; i++) {
    const field = texts.at(i);
    if (!isTextField(field) || field._type !== 'input' || (field !== from && !isOpen(field))) continue;
    const { x, y, height } = field.getBounds(stage);
    places.push({ field, x, y, middle: y + height / 2, row: 0 });
  }
  places.sort((a, b) => a.y - b.y);
  // Neighbours may lie a little higher or lower.
  let first = places[0]!;
  for (const place of places) {
    place.row = first.row;
    if (place.y < first.middle) continue;
    place.row++;
    first = place;
  }
  // Without a `tabIndex` it is -1, which makes the largest number.
  places.sort((a, b) => (a.field.tabIndex >>> 0) - (b.field.tabIndex >>> 0) || a.row - b.row || a.x - b.x);
  const at = places.findIndex(({ field }) => field === from);
  return places[(at + (isBack ? places.length - 1 : 1)) % places.length]!.field;
}
