import { as3 } from '../../kernel/class';
import { DynamicAtlas } from './DynamicAtlas';
import type { DynamicAtlasEntry } from './DynamicAtlasEntry';
import { DynamicAtlasEntryGroup } from './DynamicAtlasEntryGroup';

/** Frames that a slot may go unused before another image takes it. */
export const KEEP_FRAMES = 60;

/** An atlas of square slots in a few sizes. An image takes a slot of the smallest size that holds it. */
export class DynamicAtlasFixedScheme extends DynamicAtlas {
  static {
    as3(this, 'flash.__native.atlas.fixed_scheme::DynamicAtlasFixedScheme');
  }

  /** The cells in row order, and the side of the slots of each. */
  readonly _entryGroups: DynamicAtlasEntryGroup[];
  readonly _entryGroupsWH: number[];

  /**
   * @param _fragmentWH cells a side
   * @param _fragmentScheme into how many slots a side each cell is cut
   */
  constructor(
    index: number,
    side: number,
    readonly _fragmentWH: int,
    readonly _fragmentScheme: readonly int[],
  ) {
    super(index, side, 0);
    this.initBitmapData();
    const cell = side / _fragmentWH;
    this._entryGroups = _fragmentScheme.map((divisor, k) => {
      const x = (k % _fragmentWH) * cell;
      const y = Math.floor(k / _fragmentWH) * cell;
      return new DynamicAtlasEntryGroup(index, this._id, k, x, y, cell, divisor);
    });
    this._entryGroupsWH = this._entryGroups.map(group => group._entryWH);
    this._maxFragmentWH = Math.max(...this._entryGroupsWH);
  }

  override selectPos(
    width: number,
    height: number,
    key: unknown,
    entry: DynamicAtlasEntry | null,
  ): DynamicAtlasEntry | null {
    const side = Math.max(width, height);
    if (side > this._maxFragmentWH) return null;
    if (entry?._aID === this._id && entry.verify(key)) {
      const group = this._entryGroups[entry._groupID]!;
      if (group._entryWH >= side) {
        this.assignPos(key, entry);
        return entry;
      }
      group.freeAtlasEntry(entry);
    }
    let tried = Infinity;
    for (let k = this._entryGroups.length - 1; k >= 0; k--) {
      const group = this._entryGroups[k]!;
      if (group._entryWH < side) continue;
      // Larger slots are for larger images.
      if (group._entryWH > tried) return null;
      tried = group._entryWH;
      let slot = group.selectTargetAtlasEntry();
      if (!slot) {
        group.cleanup(DynamicAtlas._frameNumber, KEEP_FRAMES);
        slot = group.selectTargetAtlasEntry();
      }
      if (!slot) continue;
      this.assignPos(key, slot);
      return slot;
    }
    return null;
  }

  override assignPos(key: unknown, entry: DynamicAtlasEntry): void {
    entry._userData = key;
    entry._frame = DynamicAtlas._frameNumber;
  }

  override freePos(key: unknown, entry: DynamicAtlasEntry | null): void {
    if (entry?.verify(key)) this._entryGroups[entry._groupID]?.freeAtlasEntry(entry);
  }
}
