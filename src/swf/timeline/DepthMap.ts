import type { FrameObject } from './FrameObject';

/** How many bits of the depth a node looks at, and so how many entries it has. */
const BITS = 4;
const WIDTH = 1 << BITS;

/** The entries of a node are nodes, or at the lowest level what stands at the depths. */
type Node = readonly (Node | FrameObject | undefined)[];

/**
 * What stands at each depth. A map never changes: `with` and `without` answer another one, which shares all nodes but the few on
 * the way to the depth. So a long timeline costs what happens in it, however much stands still meanwhile.
 */
export class DepthMap {
  static readonly empty = new DepthMap([], 0, 0);

  private constructor(
    private readonly root: Node,
    /** The bits below those that the root looks at. */
    private readonly shift: uint,
    readonly size: uint,
  ) {}

  get(depth: uint): FrameObject | undefined {
    if (depth >>> this.shift >= WIDTH) return undefined;
    let node = this.root;
    for (let { shift } = this; shift > 0; shift -= BITS) {
      const next = node[(depth >>> shift) % WIDTH];
      if (!next) return undefined;
      node = next as Node;
    }
    return node[depth % WIDTH] as FrameObject | undefined;
  }

  /** What stands at the depth, or else at the next one above it that has anything. */
  from(depth: uint): FrameObject | undefined {
    return depth >>> this.shift < WIDTH ? findFrom(this.root, this.shift, depth) : undefined;
  }

  with(object: FrameObject): DepthMap {
    const { depth } = object;
    let { root, shift } = this;
    for (; depth >>> shift >= WIDTH; shift += BITS) root = root.length ? [root] : root;
    return new DepthMap(replace(root, shift, depth, object)!, shift, this.size + (this.get(depth) ? 0 : 1));
  }

  without(depth: uint): DepthMap {
    if (!this.get(depth)) return this;
    return new DepthMap(replace(this.root, this.shift, depth, undefined) ?? [], this.shift, this.size - 1);
  }

  /** The lowest first. */
  toArray(): FrameObject[] {
    const objects: FrameObject[] = [];
    for (let object = this.from(0); object; object = this.from(object.depth + 1)) objects.push(object);
    return objects;
  }
}

function findFrom(node: Node, shift: uint, depth: uint): FrameObject | undefined {
  const start = depth >>> shift;
  for (let i = start; i < node.length; i++) {
    const entry = node[i];
    if (!entry || shift === 0) {
      if (entry) return entry as FrameObject;
      continue;
    }
    const found = findFrom(entry as Node, shift - BITS, i === start ? depth - (start << shift) : 0);
    if (found) return found;
  }
  return undefined;
}

/** A copy of the node with another object at the depth; undefined when nothing is left in it. */
function replace(node: Node | undefined, shift: uint, depth: uint, object: FrameObject | undefined): Node | undefined {
  const index = depth >>> shift;
  const copy = node ? node.slice() : [];
  while (copy.length < index) copy.push(undefined);
  copy[index] =
    shift === 0 ? object : replace(copy[index] as Node | undefined, shift - BITS, depth - (index << shift), object);
  while (copy.length > 0 && !copy[copy.length - 1]) copy.pop();
  return copy.length ? copy : undefined;
}
