import type { DisplayObjectContainerInternal } from './DisplayObjectContainerInternal';
import type { DisplayObjectInternal } from './DisplayObjectInternal';

const depthOf = (object: DisplayObjectInternal): int => {
  let depth = 0;
  for (let node = object.__parentInternal; node; node = node.__parentInternal) depth++;
  return depth;
};

/** What `meet` found: the nearest common ancestor and those of its children under which the two objects stand. */
const meeting = {
  parent: null as DisplayObjectContainerInternal | null,
  object: null as DisplayObjectInternal | null,
  target: null as DisplayObjectInternal | null,
};

/** Finds where the ancestors of two objects meet. Neither may itself be an ancestor of the other. */
function meet(object: DisplayObjectInternal, target: DisplayObjectInternal): boolean {
  let a = object;
  let b = target;
  let difference = depthOf(a) - depthOf(b);
  for (; difference > 0; difference--) a = a.__parentInternal!;
  for (; difference < 0; difference++) b = b.__parentInternal!;
  if (a === b) return false;
  while (a.__parentInternal !== b.__parentInternal) {
    a = a.__parentInternal!;
    b = b.__parentInternal!;
  }
  meeting.parent = a.__parentInternal;
  meeting.object = a;
  meeting.target = b;
  return meeting.parent !== null;
}

/** The nearest container that holds both objects, or null. */
export const findCommonParent = (
  object: DisplayObjectInternal,
  target: DisplayObjectInternal,
): DisplayObjectContainerInternal | null => (meet(object, target) ? meeting.parent : null);

/** Whether the object is drawn before the target, so that the target may cover it. */
export function isDrawnBelow(object: DisplayObjectInternal, target: DisplayObjectInternal): boolean {
  if (!meet(object, target)) return false;
  const { _children } = meeting.parent!;
  return _children.indexOf(meeting.object!) < _children.indexOf(meeting.target!);
}

/** Whether the object is the other one or is shown below it, be it as a child or as a state. */
export function isInside(object: DisplayObjectInternal, other: DisplayObjectInternal): boolean {
  let node: DisplayObjectInternal | undefined = object;
  while (node && node !== other) node = (node.__parent ?? node.__stageParent)?.__internal;
  return node !== undefined;
}
