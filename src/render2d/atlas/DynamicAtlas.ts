import { as3 } from '../../kernel/class';
import { SystemBitmapData } from '../bitmap/SystemBitmapData';
import type { DynamicAtlasEntry } from './DynamicAtlasEntry';

/**
 * A texture that holds many small images, so that they can be drawn in one batch. This base owns the texture and
 * the atlas's identity; how regions are placed is up to the subclasses.
 *
 * An entry is only worth what its atlas says: whoever keeps one compares its `_aID` with the atlas's `_id` first.
 */
export class DynamicAtlas {
  static {
    as3(this, 'flash.__native.atlas::DynamicAtlas');
  }
  /** @internal The identity of the next atlas; no two atlases of the page share one. */
  static _lastID: number = 0;
  /** @internal The stage's frame count, stored by the 2D renderer. */
  static _frameNumber: number = 0;
  /** @internal Seconds that a region may go unused before another image can take its place. */
  static _keepTime: number = 2;

  /** @internal */
  _sysBitmapData: SystemBitmapData | null;
  /** @internal Percent of the area, as the last clean-up found it. */
  _usedArea: number;
  /** @internal */
  _freeArea: number;
  /** @internal */
  _maxFreeSquare: number;
  /** @internal Sizes that found no room since the last clean-up. */
  _rejectionList: ({ width: number; height: number } | null)[];
  /** @internal */
  _rejectionListSize: int;
  /** @internal */
  _id: number;
  /** @internal Place in its owner's list of atlases. */
  _index: number;
  /** @internal Side of the texture: of a narrow one the height. */
  _wh: number;
  /** @internal */
  _width: number;
  /** @internal Longest side of an image that the atlas takes. */
  _maxFragmentWH: number;

  constructor(index: number, side: number, maxFragmentSide: number, width: number = side) {
    this._sysBitmapData = null;
    this._usedArea = 0;
    this._freeArea = 1;
    this._maxFreeSquare = maxFragmentSide;
    this._rejectionList = Array.from({ length: 16 }, () => null);
    this._rejectionListSize = 0;
    this._id = DynamicAtlas._lastID++;
    this._index = index;
    this._wh = side;
    this._width = width;
    this._maxFragmentWH = maxFragmentSide;
  }

  /** @internal Makes the texture. Each scheme's constructor calls it, so that an atlas can bring a texture of its own. */
  initBitmapData(): void {
    this._sysBitmapData = SystemBitmapData.__popBuffer(this._width, this._wh, true, true);
  }

  /**
   * @internal Finds room for an image of `userData`, and answers null when there is none. `entry` is the region that the
   * image had before: it is kept where it still fits, otherwise given back.
   */
  selectPos(
    width: number,
    height: number,
    userData: unknown,
    entry: DynamicAtlasEntry | null,
  ): DynamicAtlasEntry | null {
    return null;
  }

  /** @internal Makes `userData` the owner of the region, used in this frame. */
  assignPos(userData: unknown, entry: DynamicAtlasEntry): void {}

  /** @internal Gives the region back if it still belongs to `userData`. */
  freePos(userData: unknown, entry: DynamicAtlasEntry | null): void {}

  /** @internal */
  dispose(): void {
    this._sysBitmapData?.dispose();
  }
}
