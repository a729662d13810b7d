import { getNextPowerOfTwo } from '../../core/utils/getNextPowerOfTwo';
import { as3 } from '../../kernel/class';
import type { Address } from '../../kernel/codec/ModuleCPP';
import { DynamicAtlas } from '../../render2d/atlas/DynamicAtlas';
import type { DynamicAtlasEntry } from '../../render2d/atlas/DynamicAtlasEntry';
import { DynamicAtlasFixedScheme } from '../../render2d/atlas/DynamicAtlasFixedScheme';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';

/**
 * Holds pictures of glyphs, or of a single large one. Texts on show tell of their glyphs often enough that small ones keep their
 * slots, and of large ones in every frame: a title that grows frame by frame would else take a texture for each.
 */
export class FontAtlas extends DynamicAtlasFixedScheme {
  static {
    as3(this, 'flash.__native.text::FontAtlas');
  }

  static readonly _DEFAULT_FONT_ATLAS_WH: int = 512;
  /** Cells a side. */
  static readonly _DEFAULT_FONT_ATLAS_SCHEME_WH: int = 2;
  /** Slots a side of each cell. */
  static readonly _DEFAULT_FONT_ATLAS_SCHEME: readonly int[] = [2, 4, 8, 16];
  /** From this size on, a glyph that finds no slot gets an atlas of its own. */
  static readonly _DEFAULT_FONT_ATLAS_MAX_ENTRY_WH: int = 128;

  constructor(index: int, glyphSide: int) {
    if (glyphSide < FontAtlas._DEFAULT_FONT_ATLAS_MAX_ENTRY_WH) {
      const { _DEFAULT_FONT_ATLAS_WH, _DEFAULT_FONT_ATLAS_SCHEME_WH, _DEFAULT_FONT_ATLAS_SCHEME } = FontAtlas;
      super(index, _DEFAULT_FONT_ATLAS_WH, _DEFAULT_FONT_ATLAS_SCHEME_WH, _DEFAULT_FONT_ATLAS_SCHEME);
    } else super(index, getNextPowerOfTwo(glyphSide), 1, [1]);
  }

  override initBitmapData(): void {
    this._sysBitmapData = new SystemBitmapData(SystemBitmapData.CPP_BUFFER, this._wh, this._wh, true, 0);
  }

  get isOwn(): boolean {
    return this._fragmentWH === 1;
  }

  /** An atlas of a single glyph that was on show neither in this frame nor in the last. */
  isForgotten(): boolean {
    return this.isOwn && this._entryGroups[0]!._entries[0]!._frame + 2 <= DynamicAtlas._frameNumber;
  }

  override selectPos(
    width: number,
    height: number,
    key: unknown,
    entry: DynamicAtlasEntry | null,
  ): DynamicAtlasEntry | null {
    // A small glyph would keep the slot for long.
    if (this.isOwn && Math.max(width, height) < FontAtlas._DEFAULT_FONT_ATLAS_MAX_ENTRY_WH) return null;
    if (this.isForgotten()) this.__clearSlots();
    return super.selectPos(width, height, key, entry);
  }

  /** Copies a picture from the codec module's memory into a slot. */
  uploadFragment(picture: Address, width: uint, height: uint, { _posX, _posY }: DynamicAtlasEntry): void {
    const bitmap = this._sysBitmapData!;
    const size = width * height * 4;
    bitmap.__getTexture()?.fragmentUploadFromCPPMemory(picture, size, _posX, _posY, width, height);
    // Only texts show the atlas, and they know of their glyphs: no other object need look for changed pixels.
    bitmap._filled = false;
    bitmap._version++;
    // In this frame glyphs are drawn from here: copying them to the other images pays when no new ones come.
    bitmap._updatedInFrame = DynamicAtlas._frameNumber;
  }

  override dispose(): void {
    this.__clearSlots();
    super.dispose();
  }

  private __clearSlots(): void {
    for (const group of this._entryGroups) for (const entry of group._entries) group.freeAtlasEntry(entry);
  }
}
