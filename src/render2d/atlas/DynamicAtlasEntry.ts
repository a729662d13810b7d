import { as3 } from '../../kernel/class';
import { DynamicAtlas } from './DynamicAtlas';
import type { DynamicAtlasNode } from './DynamicAtlasNode';

/** The place of one image in an atlas. */
export class DynamicAtlasEntry {
  static {
    as3(this, 'flash.__native.atlas::DynamicAtlasEntry');
  }

  /** Index of the atlas in its owner's list, and its id, which no other atlas ever has. */
  _aIndex: int = 0;
  _aID: int = 0;
  /** In an atlas of fixed slots: the cell and the slot in it; -1 otherwise. */
  _groupID: int = -1;
  _id: int = -1;
  /** In a packed atlas: the rectangle that the image lies in. */
  _node: DynamicAtlasNode | null = null;
  /** In the atlas bitmap. */
  _posX: number = 0;
  _posY: number = 0;
  _used: boolean = false;
  /** Never evicted. */
  _undel: boolean = false;
  /** The place is new or has new pixels. */
  _dirty: boolean = false;
  /** The frame in which the image was placed or drawn last. */
  _frame: number = -1;
  /** The owner's key; null when the place is free. */
  _userData: unknown = null;

  init(
    aIndex: int,
    aID: int,
    groupID: int,
    id: number,
    node: DynamicAtlasNode | null,
    posX: number,
    posY: number,
  ): void {
    this._aIndex = aIndex;
    this._aID = aID;
    this._groupID = groupID;
    this._id = id | 0;
    this._node = node;
    this._posX = posX;
    this._posY = posY;
    this._used = this._undel = this._dirty = false;
    this._frame = -1;
    this._userData = null;
  }

  /** Whether the place still belongs to the key. */
  verify(key: unknown): boolean {
    return this._userData === key;
  }

  /** Keeps the place for another while, if it still belongs to the key. */
  refresh(key: unknown): void {
    if (this._userData === key) this._frame = DynamicAtlas._frameNumber;
  }

  clear(): void {
    this._used = this._undel = false;
    this._userData = null;
  }
}
