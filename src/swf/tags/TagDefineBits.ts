/** Pictures as whole JPEG, PNG or GIF files. */
import type { ByteArray } from '../../core/utils/ByteArray';
import { SubByteArray } from '../../core/utils/SubByteArray';
import type { Bitmap } from '../../display/Bitmap';
import { Loader } from '../../display/loading/Loader';
import { Event } from '../../events/Event';
import { IOErrorEvent } from '../../events/loading/IOErrorEvent';
import type { BitmapData } from '../../render2d/bitmap/BitmapData';
import { SystemBitmapData } from '../../render2d/bitmap/SystemBitmapData';
import { fixed8, ui16 } from '../codecs';
import { BitmapType } from '../data/constants';
import { type Part } from '../layout';
import { listenOnce, type OnEnd } from '../listenOnce';
import { notStored, ownBytes, rest, view } from '../parts';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { DecodedTag } from './DecodedTag';
import { IDefinitionBitsTag } from './ITag';
import { joinTables } from './joinTables';
import { placeholder } from './placeholder';
import { tag, tagClass } from './Tag';

const signatures: readonly (readonly [type: uint, ...bytes: number[]])[] = [
  [BitmapType.JPEG, 0xff, 0xd8],
  // Old movies have a misplaced pair of end and start marks in front.
  [BitmapType.JPEG, 0xff, 0xd9],
  [BitmapType.PNG, 0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a],
  [BitmapType.GIF89A, 0x47, 0x49, 0x46, 0x38, 0x39, 0x61],
];

/** Stands behind the picture and tells what it is. */
const sniffed: Part<{ bitmapType: number }> = {
  read(record, data) {
    const bytes = record.bitmapData.__data() as Uint8Array;
    const found = signatures.find(([, ...signature]) => signature.every((byte, i) => bytes[i] === byte));
    if (found) record.bitmapType = found[0];
  },
  write() {},
  members: [{ name: 'bitmapType', type: 'uint', initial: BitmapType.JPEG }],
};

const bitmapData = view('bitmapData', ownBytes);

export class TagDefineBits extends tag([ui16('characterId'), bitmapData, notStored(sniffed)], DecodedTag) {
  static {
    tagClass(this, 'DefineBits', {
      code: 6,
      hasLongHeader: true,
      is: IDefinitionBitsTag,
      shownAs: 'Bitmap',
      isDynamic: true,
      initial: { decodeSynchronous: 0, jpegTablesTag: null, bitmapAlphaData: null, _instance: null, _loader: null },
    });
  }

  /** What stands for every picture that is not decoded yet. */
  static get sHelperEmptyInstance(): BitmapData {
    return placeholder();
  }

  declare decodeSynchronous: int;
  /** The tables that all pictures of the first generation share. */
  declare jpegTablesTag: TagJPEGTables | null;
  /** One byte for each pixel, compressed. */
  declare bitmapAlphaData: ByteArray | null;
  declare private _instance: BitmapData | null;
  declare _loader: Loader | null;

  getInstance(): BitmapData {
    return this._instance ?? placeholder();
  }

  decode(onComplete: OnEnd = null, onError: OnEnd = null): int {
    const loader = (this._loader = new Loader());
    loader._predefinedType = SystemBitmapData.SWF;
    if (this.bitmapAlphaData?.length) {
      loader._predefinedAlphaData = this.bitmapAlphaData;
      loader._predefinedTransparent = true;
    }
    listenOnce(loader.contentLoaderInfo, [Event.COMPLETE, IOErrorEvent.IO_ERROR], event => {
      const isComplete = event.type === Event.COMPLETE;
      if (isComplete) {
        this._instance = (loader.content as Bitmap).bitmapData!;
        this.__data?.root?.__addBitmapData(this._instance, this);
      }
      this.__gc();
      (isComplete ? onComplete : onError)?.(event);
    });
    const tables = this.type === TagDefineBits.TYPE ? this.jpegTablesTag?.jpegTables : null;
    loader.__loadBytes(tables?.length ? joinTables(tables, this.bitmapData) : this.bitmapData, null, 1);
    return 1;
  }

  /** @internal */
  __gc(): void {
    this.bitmapData = null!;
    this.bitmapAlphaData = null;
    this._loader = null;
    this.__data = null;
  }

  /** @internal */
  __payload(): ByteArray | null {
    return this.bitmapData;
  }

  __text(indent: uint, flags: uint): string {
    return `ID: ${this.characterId}, BitmapLength: ${this.bitmapData?.length ?? 0}`;
  }
}

export class TagDefineBitsJPEG2 extends tag([ui16('characterId'), bitmapData, sniffed], TagDefineBits) {
  static {
    tagClass(this, 'DefineBitsJPEG2', {
      code: 21,
      version: 2,
      level: 2,
      hasLongHeader: true,
      is: IDefinitionBitsTag,
      isDynamic: true,
    });
  }

  /** Other pictures than JPEG came later than the tag. */
  get version(): uint {
    return this.bitmapType === BitmapType.JPEG ? this.__kind.version : 8;
  }

  __text(indent: uint, flags: uint): string {
    return `ID: ${this.characterId}, ${this.__typeText()}, BitmapLength: ${this.bitmapData?.length ?? 0}`;
  }

  /** @internal */
  __typeText(): string {
    return `Type: ${BitmapType.toString(this.bitmapType)}`;
  }
}

/** The length of the picture, whatever stands between, the picture, and its alpha. */
const withAlpha = (...between: Part<any>[]): Part<{ bitmapAlphaData: ByteArray | null }> => ({
  read(record, data, variant, version) {
    const length = data.readUI32();
    for (const part of between) part.read(record, data, variant, version);
    const start = data.position;
    const end = Math.min(start + length, data.tagEnd);
    record.bitmapData = new SubByteArray(data, start, end);
    data.position = end;
    alpha.read(record, data, variant, version);
  },
  write(record, data, variant, version) {
    data.writeUI32(record.bitmapData.length);
    for (const part of between) part.write(record, data, variant, version);
    data.writeBytes(record.bitmapData);
    alpha.write(record, data, variant, version);
  },
  members: [...between.flatMap(part => part.members), ...alpha.members],
});
const alpha = view('bitmapAlphaData');

export class TagDefineBitsJPEG3 extends tag([ui16('characterId'), withAlpha(), sniffed], TagDefineBitsJPEG2) {
  static {
    tagClass(this, 'DefineBitsJPEG3', {
      code: 35,
      version: 3,
      level: 3,
      hasLongHeader: true,
      is: IDefinitionBitsTag,
      isDynamic: true,
    });
  }

  __text(indent: uint, flags: uint): string {
    const alphaLength = this.bitmapAlphaData?.length ?? 0;
    return [
      `ID: ${this.characterId}`,
      this.__typeText(),
      `HasAlphaData: ${alphaLength > 0}`,
      ...(alphaLength > 0 ? [`BitmapAlphaLength: ${alphaLength}`] : []),
      `BitmapLength: ${this.bitmapData?.length ?? 0}`,
    ].join(', ');
  }
}

export class TagDefineBitsJPEG4 extends tag(
  [ui16('characterId'), withAlpha(fixed8('deblockParam')), sniffed],
  TagDefineBitsJPEG3,
) {
  static {
    tagClass(this, 'DefineBitsJPEG4', {
      code: 90,
      version: 10,
      level: 4,
      hasLongHeader: true,
      is: IDefinitionBitsTag,
    });
  }

  /** Stored, but no decoder smooths by it. */
  declare deblockParam: number;

  get version(): uint {
    return this.__kind.version;
  }

  __typeText(): string {
    return `${super.__typeText()}, DeblockParam: ${this.deblockParam}`;
  }
}

export class TagJPEGTables extends tag([rest('_jpegTables')]) {
  static {
    tagClass(this, 'JPEGTables', { code: 8 });
  }

  __process(timeline: SWFTimelineContainer): void {
    timeline.jpegTablesTag = this;
  }

  get jpegTables(): ByteArray {
    return this._jpegTables;
  }

  __text(indent: uint, flags: uint): string {
    return `Length: ${this._jpegTables.length}`;
  }
}
