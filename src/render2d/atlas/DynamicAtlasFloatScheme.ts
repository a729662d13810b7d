/*
 * Hands out rectangles of one atlas bitmap from a binary tree in which a leaf is free or holds one
 * image. selectPos tries the caller's old place first, then the tree; as a last resort it evicts
 * idle images, joins free neighbours and tries again. Refused sizes and the largest free square
 * are remembered between calls, so that a hopeless request ends before the tree is walked. Nodes
 * and entries are pooled, so an entry that a caller still holds may by now belong to another
 * image.
 */
import { ObjectPool } from '../../core/utils/pools/ObjectPool';
import { as3 } from '../../kernel/class';
import { frame } from '../frame';
import { DynamicAtlas } from './DynamicAtlas';
import { DynamicAtlasEntry } from './DynamicAtlasEntry';
import { DynamicAtlasNode } from './DynamicAtlasNode';
import { EntryRequest } from './EntryRequest';

const nodes = new ObjectPool<DynamicAtlasNode>(
  () => new DynamicAtlasNode(),
  node => node.clear(),
);
const entries = new ObjectPool<DynamicAtlasEntry>(
  () => new DynamicAtlasEntry(),
  entry => entry.clear(),
);
const requests = new ObjectPool<EntryRequest>(() => new EntryRequest());

/**
 * An atlas that packs images of any size. Free rectangles are cut in two until one fits exactly. When nothing fits, images
 * that were not drawn for a while make room, at most once in that while.
 */
export class DynamicAtlasFloatScheme extends DynamicAtlas {
  static {
    as3(this, 'flash.__native.atlas.float_scheme::DynamicAtlasFloatScheme');
  }

  /** Sizes that found no room since the last eviction. */
  declare _rejectionList: (EntryRequest | null)[];
  readonly _rootNode: DynamicAtlasNode;
  /** The tree is walked with this stack, left before right. */
  private readonly _nodeStack: DynamicAtlasNode[] = [];
  /**
   * So far back that the first shortage may evict at once, even at frame 0.
   */
  _cleanupFrame: int = -100000;

  constructor(index: number, side: number, maxFragmentSide: number, width: number = side) {
    super(index, side, maxFragmentSide, width);
    this.initBitmapData();
    this._rootNode = nodes.get().init(null, 0, 0, width, side);
  }

  override selectPos(
    width: number,
    height: number,
    key: unknown,
    entry: DynamicAtlasEntry | null,
  ): DynamicAtlasEntry | null {
    if (Math.max(width, height) > this._maxFragmentWH) return null;
    if (entry?._aID === this._id && entry.verify(key)) {
      const leaf = entry._node!;
      if (leaf.data === entry && leaf.used && leaf.width >= width && leaf.height >= height) {
        this.assignPos(key, entry);
        return entry;
      }
      // The old place is given up before a larger one is sought, so an image for which no room is
      // found ends up with none.
      this.freePos(key, entry);
    }
    let placed = this._checkRejection(width, height) ? this._insertOrReject(width, height) : null;
    if (!placed) {
      const now = DynamicAtlas._frameNumber;
      // With a keep time of 42 frames, an eviction at frame 100 rules out another up to and
      // including frame 142.
      if (this._cleanupFrame + keepFrames() >= now) return null;
      this._cleanupFrame = now;
      this._cleanup(now);
      this._pack();
      // The refused sizes are not consulted here: when nothing was evicted they are still listed,
      // although joining free neighbours may have made room.
      placed = this._insertOrReject(width, height);
    }
    if (placed) this.assignPos(key, placed);
    return placed;
  }

  override assignPos(key: unknown, entry: DynamicAtlasEntry): void {
    entry._userData = key;
    entry._frame = DynamicAtlas._frameNumber;
    entry._used = true;
  }

  override freePos(key: unknown, entry: DynamicAtlasEntry | null): void {
    // A released entry has a null key and would match a null one, so its node must also still
    // point back to it; otherwise it could be released twice.
    if (!entry?.verify(key) || entry._node?.data !== entry) return;
    entry._node.data = null;
    entries.release(entry);
  }

  private _insertOrReject(width: number, height: number): DynamicAtlasEntry | null {
    const entry = this._insert(width, height);
    if (!entry) this._addRejection(width, height);
    return entry;
  }

  private _insert(width: number, height: number): DynamicAtlasEntry | null {
    const stack = this._nodeStack;
    stack.length = 0;
    stack.push(this._rootNode);
    for (let node = stack.pop(); node; node = stack.pop()) {
      // Children are never larger than their parent, so a node that is too small rules out
      // everything below it.
      if (node.data || node.width < width || node.height < height) continue;
      const { childLeft, childRight, posX: x, posY: y } = node;
      if (childLeft) {
        stack.push(childRight!, childLeft);
        continue;
      }
      const across = node.width - width;
      const down = node.height - height;
      // Two cuts at most lead here, one for each side. For 100 by 50 in an empty square of 4096,
      // the first leaves a row of 4096 by 50 and the second takes 100 by 50 from its left end.
      if (across === 0 && down === 0) {
        const entry = (node.data = entries.get());
        entry.init(this._index, this._id, -1, -1, node, x, y);
        // Must follow init, which resets the flag.
        entry._dirty = true;
        return entry;
      }
      const left = (node.childLeft = nodes.get());
      const right = (node.childRight = nodes.get());
      // Cut so that the larger rest stays whole.
      if (across > down) {
        left.init(node, x, y, width, node.height);
        right.init(node, x + width, y, across, node.height);
      } else {
        left.init(node, x, y, node.width, height);
        right.init(node, x, y + height, node.width, down);
      }
      stack.push(left);
    }
    return null;
  }

  /** False for sizes that cannot fit, so that the tree need not be walked. */
  private _checkRejection(width: number, height: number): boolean {
    // A free rectangle that holds the image has a shorter side at least as long as the image's
    // shorter side.
    if (Math.min(width, height) > this._maxFreeSquare) return false;
    for (let i = 0; i < this._rejectionListSize; i++) {
      const refused = this._rejectionList[i]!;
      // Once 64 by 64 is refused, 64 by 70 is too, but 70 by 60 is still tried.
      if (refused.width <= width && refused.height <= height) return false;
    }
    return true;
  }

  private _addRejection(width: number, height: number): void {
    // The second try in selectPos can refuse the same size again, which would otherwise be listed
    // twice.
    for (let i = 0; i < this._rejectionListSize; i++) {
      const refused = this._rejectionList[i]!;
      if (refused.width === width && refused.height === height) return;
    }
    this._rejectionList[this._rejectionListSize++] = requests.get().init(width, height);
  }

  private _clearRejectionList(): void {
    while (this._rejectionListSize > 0) {
      requests.release(this._rejectionList[--this._rejectionListSize]);
      this._rejectionList[this._rejectionListSize] = null;
    }
  }

  /** Frees the places of images that were not drawn lately. */
  private _cleanup(now: number): void {
    const oldest = now - keepFrames();
    let freed = false;
    const stack = this._nodeStack;
    stack.length = 0;
    stack.push(this._rootNode);
    for (let node = stack.pop(); node; node = stack.pop()) {
      const { data: entry, childLeft, childRight } = node;
      if (childLeft) stack.push(childRight!, childLeft);
      else if (entry && !entry._undel && entry._frame <= oldest) {
        node.data = null;
        entries.release(entry);
        freed = true;
      }
    }
    if (freed) this._clearRejectionList();
  }

  /** Joins free neighbours, then measures the largest free square. */
  private _pack(): void {
    const stack = this._nodeStack;
    stack.length = 0;
    stack.push(this._rootNode);
    let largest = 0;
    for (let node = stack.pop(); node; node = stack.pop()) {
      const { childLeft: left, childRight: right } = node;
      // Given back earlier in this walk.
      if (!node.used) continue;
      if (!left) {
        if (!node.data) largest = Math.max(largest, Math.min(node.width, node.height));
      } else if (isFree(left) && isFree(right!)) {
        // The right child may still lie on the stack; its release clears the used flag, by which
        // the walk then skips it.
        nodes.release(left);
        nodes.release(right);
        node.childLeft = node.childRight = null;
        // The parent may now have two free children itself.
        stack.push(node.parent ?? node);
      } else stack.push(right!, left);
    }
    this._maxFreeSquare = largest;
  }
}

/**
 * A cut node does not count as free even if all below it is; its children have to be joined first.
 */
const isFree = (node: DynamicAtlasNode): boolean => !node.data && !node.childLeft;
const keepFrames = (): number => DynamicAtlas._keepTime * frame.rate;
