import { as3 } from '../../kernel/class';
import type { DynamicAtlasEntry } from './DynamicAtlasEntry';

/**
 * A rectangle of a packed atlas. It is either a leaf, which may hold an image, or cut into two children, side by side or one
 * above the other.
 */
export class DynamicAtlasNode {
  static {
    as3(this, 'flash.__native.atlas::DynamicAtlasNode');
  }

  parent: DynamicAtlasNode | null = null;
  childLeft: DynamicAtlasNode | null = null;
  childRight: DynamicAtlasNode | null = null;
  posX: number = NaN;
  posY: number = NaN;
  width: number = NaN;
  height: number = NaN;
  data: DynamicAtlasEntry | null = null;
  /** The node belongs to a tree. */
  used: boolean = false;

  init(parent: DynamicAtlasNode | null, x: number, y: number, width: number, height: number): this {
    this.parent = parent;
    this.childLeft = this.childRight = null;
    this.posX = x;
    this.posY = y;
    this.width = width;
    this.height = height;
    this.data = null;
    this.used = true;
    return this;
  }

  clear(): void {
    this.parent = null;
    this.used = false;
  }
}
