/*
 * Walks depth first through what a display object leads to, adding up object count, buffer bytes
 * and texture bytes in one Census. The recursive visit shares that record and a set of visited
 * objects, which ends cycles and keeps anything reached by two ways from counting twice.
 */
import { DisplayObject } from '../display/DisplayObject';
import { DisplayObjectContainer } from '../display/DisplayObjectContainer';
import type { DisplayObjectContainerInternal } from '../display/internal/DisplayObjectContainerInternal';
import { WTextureBase } from '../gpu/WTextureBase';

const MAX_COUNT = 1_000_000;
/** How far from a display object other objects are followed. */
const MAX_DEPTH = 20;

export interface Census {
  count: number;
  textures: number;
  vram: number;
  ram: number;
}

/** Counts the objects that can be reached from a display object, their buffers and textures. */
export function takeCensus(root: DisplayObject): Census {
  const census: Census = { count: 0, textures: 0, vram: 0, ram: 0 };
  const visited = new Set<object>();
  const visit = (value: unknown, depth: number): void => {
    if (typeof value !== 'object' || value === null || visited.has(value) || census.count > MAX_COUNT) return;
    const isShown = value instanceof DisplayObject;
    // Checked before the object is marked as visited, so one that is too far away here can still
    // be counted when a shorter way leads to it.
    if (!isShown && depth > MAX_DEPTH) return;
    visited.add(value);
    census.count++;
    if (isShown) {
      // Children get the depth unchanged, so a deep display tree doesn't use up MAX_DEPTH.
      if (value instanceof DisplayObjectContainer) for (const child of childrenOf(value)) visit(child, depth);
      for (const member of Object.values(value)) visit(member, depth);
    } else if (value instanceof ArrayBuffer) census.ram += value.byteLength;
    else if (ArrayBuffer.isView(value)) visit(value.buffer, depth + 1);
    else if (value instanceof WTextureBase) {
      census.vram += value.__width * value.__height * 4;
      census.textures++;
    } else if (typeof XMLHttpRequest !== 'undefined' && value instanceof XMLHttpRequest)
      visit(value.response, depth + 1);
    else {
      // Of a Map only the values are followed, not the keys.
      const members = value instanceof Map || value instanceof Set ? value.values() : Object.values(value);
      for (const member of members) visit(member, depth + 1);
    }
  };
  visit(root, 0);
  return census;
}

function childrenOf(container: DisplayObjectContainer): DisplayObject[] {
  // Only the first _childrenLength entries count as children.
  const { _children, _childrenLength } = container.__internal as DisplayObjectContainerInternal;
  return _children.slice(0, _childrenLength).map(child => child.__external);
}
