/*
 * Keeps a picture as zlib-compressed pixels and turns it into a bitmap on the first request.
 * getInstance runs decode once, and while no bitmap exists it hands out a placeholder. decode
 * checks the stated size, inflates into a separate array, fills the bitmap and reports it to the
 * movie that __data leads to. Only then does __gc drop the compressed bytes and __data, so that
 * order matters.
 */
import { IOError } from '../../core/errors/IOError';
import type { ByteArray } from '../../core/utils/ByteArray';
import { SubByteArray } from '../../core/utils/SubByteArray';
import { Event } from '../../events/Event';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { ui16, ui8 } from '../codecs';
import { BitmapFormat } from '../data/constants';
import type { OnEnd } from '../listenOnce';
import { rest, when } from '../parts';
import { DecodedTag } from './DecodedTag';
import { IDefinitionBitsTag } from './ITag';
import { placeholder } from './placeholder';
import { tag, tagClass } from './Tag';
import { unpackPixels } from './unpackPixels';

/** No stream of zlib data becomes longer than this many times itself. */
const MOST_INFLATED = 1032;

/** A picture as compressed pixels. It is decoded when somebody wants to see it. */
export class TagDefineBitsLossless extends tag(
  [
    ui16('characterId'),
    ui8('bitmapFormat'),
    ui16('bitmapWidth', 'bitmapHeight'),
    when(({ bitmapFormat }) => bitmapFormat === BitmapFormat.BIT_8, ui8('bitmapColorTableSize')),
    rest('zlibBitmapData'),
  ],
  DecodedTag,
) {
  static {
    tagClass(this, 'DefineBitsLossless', {
      code: 20,
      version: 2,
      hasLongHeader: true,
      is: IDefinitionBitsTag,
      shownAs: 'Bitmap',
      isDynamic: true,
      initial: { decodeSynchronous: 1, _decoded: 0, _instance: null },
    });
  }

  static get sHelperEmptyInstance(): BitmapData {
    return placeholder();
  }

  declare decodeSynchronous: int;
  declare private _decoded: int;
  declare private _instance: BitmapData | null;

  getInstance(): BitmapData {
    // The flag is set before the attempt, so a picture that fails is not decoded again at each
    // request; later calls return the placeholder.
    if (!this._decoded) {
      this._decoded = 1;
      try {
        this.decode();
      } catch (error) {
        const movie = this.__data?.root;
        if (!movie) throw error;
        // Whoever draws it has more to draw.
        movie.__tellUndecoded(this);
      }
    }
    return this._instance ?? placeholder();
  }

  decode(onComplete: OnEnd = null, onError: OnEnd = null): int {
    const { bitmapWidth: width, bitmapHeight: height, zlibBitmapData: bytes } = this;
    const size = width * height * 4;
    // A few damaged bytes must not cost a picture of gigabytes.
    if (size > (bytes.length + 1) * MOST_INFLATED * 4)
      throw new IOError('There was an error decompressing the data.', 2058);
    // In an array of its own: the tag keeps the compressed data in case the rest fails.
    const unpacked = new SubByteArray(bytes);
    unpacked.uncompress('zlib', size);

    // Level 1 gives an opaque bitmap, level 2 one with alpha.
    const isTransparent = this.level > 1;
    const bitmap = new SystemBitmapData(SystemBitmapData.SWF, width, height, isTransparent, 0, false);
    const pixels = bitmap.__beginModifyPixels();
    if (pixels) unpackPixels(this, unpacked.__data(), pixels, bitmap.width, bitmap.height);
    bitmap.__endModifyPixels();

    this._instance = bitmap;
    this.__data?.root?.__addBitmapData(bitmap, this);
    // Must come last, since it clears the __data that the line above needs. An error before this
    // point leaves the compressed bytes in place.
    this.__gc();
    onComplete?.(new Event(Event.COMPLETE));
    return 1;
  }

  __roundToMultipleOfFour(value: int): int {
    // Rounds up: 5 becomes 8, while 8 stays 8.
    return (value + 3) & ~3;
  }

  /** @internal */
  __gc(): void {
    this.zlibBitmapData?.clear();
    this.zlibBitmapData = null!;
    this.__data = null;
  }

  /** @internal */
  __payload(): ByteArray | null {
    return this.zlibBitmapData;
  }

  __text(indent: uint, flags: uint): string {
    const format = BitmapFormat.toString(this.bitmapFormat);
    return `ID: ${this.characterId}, Format: ${format}, Size: (${this.bitmapWidth},${this.bitmapHeight})`;
  }
}

/** With alpha; the colours are premultiplied by it. */
export class TagDefineBitsLossless2 extends TagDefineBitsLossless {
  /**
   * The layout and the decoding are inherited; level 2 is what makes decode ask for a transparent
   * bitmap.
   */
  static {
    tagClass(this, 'DefineBitsLossless2', {
      code: 36,
      version: 3,
      level: 2,
      hasLongHeader: true,
      is: IDefinitionBitsTag,
      isDynamic: true,
    });
  }
}
