import type { DisplayObject } from '../DisplayObject';
import { DisplayObjectContainer } from '../DisplayObjectContainer';
import { SimpleButton } from '../SimpleButton';

/** Milliseconds after which no further shape is begun. */
const PATIENCE = 4;

/**
 * Paints the shapes of something that is about to appear on a layer, so that it then takes no time. To be called in every frame until then:
 * each call paints a few, and keeps those that are ready.
 */
export function paintAhead(object: DisplayObject, layer: DisplayObjectContainer): void {
  const end = performance.now() + PATIENCE;
  // For the scale at which it will be seen.
  if (object.__internal.__renderParent !== layer) object.__setRenderParent(layer);
  visit(object, end);
}

function visit(object: DisplayObject, end: number): void {
  const { __internal: internal } = object;
  const { _graphics: graphics } = internal;
  if (!internal.__visible) return;
  const cache = graphics && (graphics._cache ?? graphics._suitableCache);
  if (cache) cache.__use();
  else if (graphics?._commandsLength && performance.now() < end)
    graphics.__getCache(internal, internal.__getWorldTransform());
  if (object instanceof SimpleButton && object.upState) visit(object.upState, end);
  if (object instanceof DisplayObjectContainer)
    for (let i = 0; i < object.numChildren; i++) visit(object.getChildAt(i)!, end);
}
