import { as3 } from '../../kernel/class';
import { lastNeeded } from '../frame';
import { DynamicAtlasEntry } from './DynamicAtlasEntry';

/** A square cell of an atlas, divided into equal square slots. */
export class DynamicAtlasEntryGroup {
  static {
    as3(this, 'flash.__native.atlas::DynamicAtlasEntryGroup');
  }

  readonly _size: int;
  /** Side of a slot. */
  readonly _entryWH: number;
  /** The slots in row order. */
  readonly _entries: DynamicAtlasEntry[] = [];
  /** Indexes of free slots; the last one is handed out next. */
  private readonly _entryFreeIndexes: int[] = [];

  constructor(
    readonly _aIndex: int,
    readonly _aID: int,
    readonly _id: int,
    x: number,
    y: number,
    side: number,
    divisor: int,
  ) {
    this._size = divisor * divisor;
    this._entryWH = side / divisor;
    for (let i = 0; i < this._size; i++) {
      const entry = new DynamicAtlasEntry();
      const column = i % divisor;
      const row = Math.floor(i / divisor);
      entry.init(_aIndex, _aID, _id, i, null, x + column * this._entryWH, y + row * this._entryWH);
      this._entries.push(entry);
      this._entryFreeIndexes.unshift(i);
    }
  }

  selectTargetAtlasEntry(): DynamicAtlasEntry | null {
    const index = this._entryFreeIndexes.pop();
    if (index === undefined) return null;
    const entry = this._entries[index]!;
    entry._used = true;
    return entry;
  }

  freeAtlasEntry(entry: DynamicAtlasEntry): void {
    if (!entry._used) return;
    entry.clear();
    this._entryFreeIndexes.push(entry._id);
  }

  /** Frees the slots that nobody used in the last `keep` frames. */
  cleanup(frame: number, keep: number): void {
    for (const entry of this._entries)
      if (entry._used && !entry._undel && lastNeeded(entry._frame) + keep <= frame) this.freeAtlasEntry(entry);
  }
}
