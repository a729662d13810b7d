/** The tags that put characters at depths and take them away again. */
import { BlendMode } from '../../render2d/blendModes';
import { codec, of, rgba, text, ui16, ui8 } from '../codecs';
import { SWFClipActions } from '../data/clipActions';
import { SWFColorTransform, SWFColorTransformWithAlpha } from '../data/colorTransforms';
import { anyFilter } from '../data/filters';
import { SWFMatrix } from '../data/SWFMatrix';
import { Described, type Part } from '../layout';
import { list, notStored, when } from '../parts';
import { SWFData } from '../SWFData';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { ColorUtils } from '../utils/ColorUtils';
import { IDisplayListTag } from './ITag';
import { tag, tagClass } from './Tag';

/** What a placement says, as the bits of `flags1`. */
export const MOVE = 0x01;
/**
 * Bits add up: `flags1` of 0x26 is HAS_CHARACTER, HAS_MATRIX and HAS_NAME (0x02 + 0x04 + 0x20).
 */
export const HAS_CHARACTER = 0x02;
export const HAS_MATRIX = 0x04;
export const HAS_COLOR = 0x08;
export const HAS_RATIO = 0x10;
export const HAS_NAME = 0x20;
export const HAS_CLIP_DEPTH = 0x40;
export const HAS_ACTIONS = 0x80;
/** The bits of `flags2`. */
export const HAS_FILTERS = 0x01;
/**
 * These values repeat those of `flags1` with other meanings: 0x02 is HAS_CHARACTER there and
 * HAS_BLEND_MODE here. Test each mask only against its own field.
 */
export const HAS_BLEND_MODE = 0x02;
export const HAS_CACHE = 0x04;
export const HAS_CLASS = 0x08;
export const HAS_VISIBLE = 0x20;
export const HAS_BACKGROUND = 0x40;

/**
 * The condition looks at the record itself, so `flags1` has to stand earlier in a layout than any
 * part wrapped here. The same holds for `flags2` below.
 */
const flagged1 = <const P extends readonly Part<any>[]>(flag: uint, ...parts: P) =>
  when(({ flags1 }) => flags1 & flag, ...parts);
const flagged2 = <const P extends readonly Part<any>[]>(flag: uint, ...parts: P) =>
  when(({ flags2 }) => flags2 & flag, ...parts);

/**
 * Reading creates the variant with alpha, while writing leaves the format to the value's own
 * `publish`. The first generation does not use this codec but reads its transform with
 * `readCXFORM`.
 */
const colorTransform = codec<SWFColorTransform>('flash.__native.format.swf.data::SWFColorTransform', null, {
  read: data => new SWFColorTransformWithAlpha(data),
  write: (data, value) => value.publish(data),
});

/**
 * The order is that of the bytes in the file, shared by the later generations.
 * `TagPlaceObject2.__read` repeats it by hand, so a change here has to be made there as well.
 */
const placement = [
  flagged1(HAS_CHARACTER, ui16('characterId')),
  flagged1(HAS_MATRIX, of(SWFMatrix)('matrix')),
  flagged1(HAS_COLOR, colorTransform('colorTransform')),
  flagged1(HAS_RATIO, ui16('ratio')),
  flagged1(HAS_NAME, text('instanceName')),
  flagged1(HAS_CLIP_DEPTH, ui16('clipDepth')),
] as const;

/** The first two generations write the actions for the movie's version, the later ones for that of the tag. */
const clipActions = (versionOfTag?: uint) =>
  flagged1(
    HAS_ACTIONS,
    codec<SWFClipActions>('flash.__native.format.swf.data::SWFClipActions', null, {
      // Reading goes by the version that is handed in; only writing prefers the tag's own.
      read: (data, _, version) => new SWFClipActions(data, version),
      // `??` falls back to the movie's version only if no version was given, so a 0 would be taken
      // as a version.
      write: (data, value, _, version) => value.publish(data, versionOfTag ?? version),
    })('clipActions'),
  );

/** The highest bit says nothing and is not written. */
const secondFlags = codec<number>('uint', 0, {
  read: data => data.readUI8(),
  // The mask clears bit 0x80: 0xA1 is written as 0x21.
  write: (data, value) => data.writeUI8(value & 0x7f),
});

/**
 * Both flag bytes come first, since the conditions of the later parts depend on them. The class
 * name stands before the character id, unlike the other additions, which follow the clip depth.
 */
const withClass = (versionOfTag: uint) =>
  [
    ui8('flags1'),
    secondFlags('flags2'),
    ui16('depth'),
    flagged2(HAS_CLASS, text('className')),
    ...placement,
    flagged2(HAS_FILTERS, list('filterList', ui8, anyFilter, null)),
    flagged2(HAS_BLEND_MODE, ui8('blendMode')),
    flagged2(HAS_CACHE, ui8('bitmapCache')),
    flagged2(HAS_VISIBLE, ui8('visible')),
    flagged2(HAS_BACKGROUND, rgba('bitmapBackgroundColor')),
    clipActions(versionOfTag),
  ] as const;

/** An AMF value of any kind; nothing where the tag ends before it. */
const metaData: Part<{ metaData: unknown }> = {
  read(record, data) {
    // `tagEnd` is the limit of this tag; without the check the next tag's bytes would be taken for
    // a value. If nothing is left, `metaData` keeps its initial null.
    if (data.position < data.tagEnd) record.metaData = data.readObject();
  },
  write(record, data) {
    // Null writes no bytes at all, which `read` turns back into null.
    if (record.metaData !== null) data.writeObject(record.metaData);
  },
  members: [{ name: 'metaData', type: 'Object', initial: null }],
};

/** The first generation has no flags; its colour transform is there when there are bytes left for it. */
const flagless: Part = {
  read(record, data) {
    // The flags are made up here, so that code which tests `flags1`, such as `__placementText`,
    // can treat this generation like the others.
    record.flags1 = HAS_CHARACTER | HAS_MATRIX;
    record.characterId = data.readUI16();
    record.depth = data.readUI16();
    record.matrix = data.readMATRIX();
    // Having no bytes left is the only sign that there is no transform. HAS_COLOR then stays
    // unset, and `write` leaves the transform out again.
    if (data.position >= data.tagEnd) return;
    record.flags1 |= HAS_COLOR;
    record.colorTransform = data.readCXFORM();
  },
  write({ flags1, characterId, depth, matrix, colorTransform: color }, data) {
    data.writeUI16(characterId);
    data.writeUI16(depth);
    data.writeMATRIX(matrix);
    // Goes by the flag, not by the value: a transform set without HAS_COLOR is not written.
    if (flags1 & HAS_COLOR) data.writeCXFORM(color);
  },
  members: [],
};

/** Has the members of all generations: the timeline reads them alike. */
export class TagPlaceObject extends tag([flagless, notStored(...withClass(0), metaData)]) {
  static {
    tagClass(this, 'PlaceObject', {
      code: 4,
      is: IDisplayListTag,
      initial: { _matrix: null, _matrixAt: 0, _matrixData: null },
    });
    // An accessor on the prototype takes the place of a plain field, so every use of `matrix`,
    // including the assignment in `flagless`, goes through the three underscored fields.
    Object.defineProperty(this.prototype, 'matrix', {
      get(this: TagPlaceObject) {
        return this.__getMatrix();
      },
      set(this: TagPlaceObject, matrix: SWFMatrix | null) {
        this._matrix = matrix;
        // Forgets the position in the movie. Otherwise the next read of `matrix` would decode the
        // old one and overwrite what was just assigned.
        this._matrixAt = 0;
      },
    });
  }

  /** The matrix, or where it stands in the movie. Most placements of a movie are never shown. */
  declare _matrix: SWFMatrix | null;
  /**
   * Position of a matrix that has been skipped but not decoded; 0 means that none is waiting and
   * `_matrix` holds the answer.
   */
  declare _matrixAt: uint;
  /**
   * The movie data that `_matrixAt` points into. It has to stay unchanged until the matrix has
   * been decoded.
   */
  declare _matrixData: SWFData | null;

  __process(timeline: SWFTimelineContainer, index: uint): void {
    timeline.placeObject(index, this);
  }

  /** @internal What `matrix` gives. */
  __getMatrix(): SWFMatrix | null {
    // Decodes on first use only. Later calls return the same object, so changes made to it are
    // kept.
    if (this._matrixAt !== 0) {
      const data = this._matrixData!;
      // The data may be in use by a reader elsewhere. With the matrix at 120 and the reader at
      // 500, the position goes to 120 for decoding and then back to 500.
      const { position } = data;
      data.position = this._matrixAt;
      this._matrix = new SWFMatrix(data);
      data.position = position;
      this._matrixAt = 0;
    }
    return this._matrix;
  }

  __text(indent: uint, flags: uint): string {
    return `Depth: ${this.depth}${this.__placementText()}`;
  }

  /** @internal */
  __placementText(): string {
    // Tests the flags rather than the values, because a field whose bit is not set holds nothing
    // that the file said. Printing the matrix decodes it if it is still waiting.
    const { flags1 } = this;
    let result = '';
    if (flags1 & HAS_CHARACTER) result += `, CharacterID: ${this.characterId}`;
    if (flags1 & HAS_MATRIX) result += `, Matrix: ${this.matrix}`;
    if (flags1 & HAS_COLOR) result += `, ColorTransform: ${this.colorTransform}`;
    if (flags1 & HAS_RATIO) result += `, Ratio: ${this.ratio}`;
    if (flags1 & HAS_NAME) result += `, Name: ${this.instanceName}`;
    if (flags1 & HAS_CLIP_DEPTH) result += `, ClipDepth: ${this.clipDepth}`;
    return result;
  }

  /** @internal */
  __actionText(indent: uint, flags: uint): string {
    // Needs both the bit and a value, since the bit can be set on a tag that has not been given
    // any actions.
    if (!(this.flags1 & HAS_ACTIONS && this.clipActions)) return '';
    return `\n${' '.repeat(indent + 2)}${this.clipActions.toString(indent + 2, flags)}`;
  }
}

export class TagPlaceObject2 extends tag([ui8('flags1'), ui16('depth'), ...placement, clipActions()], TagPlaceObject) {
  static {
    tagClass(this, 'PlaceObject2', { code: 26, version: 3, level: 2, is: IDisplayListTag });
  }

  /** Does what the description says. Movies have more of these tags than of all others, so it does so without detours. */
  override __read(data: SWFData, level: uint, version: uint): void {
    // Keep the steps in the order of the layout above: each field starts where the one before it
    // ended, so one that is missed shifts all that follow.
    const flags = (this.flags1 = data.readUI8());
    this.depth = data.readUI16();
    if (flags & HAS_CHARACTER) this.characterId = data.readUI16();
    if (flags & HAS_MATRIX) {
      // Only remembers where the matrix stands; `__getMatrix` decodes it when somebody asks.
      this._matrixAt = data.position;
      this._matrixData = data;
      // The matrix has no fixed length, so it has to be walked over to find the start of the next
      // field.
      data.skipMATRIX();
    }
    if (flags & HAS_COLOR) this.colorTransform = new SWFColorTransformWithAlpha(data);
    if (flags & HAS_RATIO) this.ratio = data.readUI16();
    if (flags & HAS_NAME) this.instanceName = data.readString();
    if (flags & HAS_CLIP_DEPTH) this.clipDepth = data.readUI16();
    if (flags & HAS_ACTIONS) this.clipActions = new SWFClipActions(data, version);
  }

  __text(indent: uint, flags: uint): string {
    return super.__text(indent, flags) + this.__actionText(indent, flags);
  }
}

export class TagPlaceObject3 extends tag(withClass(8), TagPlaceObject2) {
  static {
    tagClass(this, 'PlaceObject3', { code: 70, version: 8, level: 3, is: IDisplayListTag });
  }

  override __read(data: SWFData, level: uint, version: uint): void {
    // Goes back to reading by the layout. The shortcut inherited from PlaceObject2 knows neither
    // `flags2` nor the fields that depend on it.
    Described.prototype.__read.call(this, data, level, version);
  }

  /** Everything behind the header. */
  prepareBody(): SWFData {
    const body = new SWFData();
    // Uses the tag's own level and version, so the bytes don't depend on the movie they end up in.
    this.__write(body, this.level, this.version);
    return body;
  }

  __text(indent: uint, flags: uint): string {
    const { flags2 } = this;
    const line = (blanks: uint, item: string): string => `\n${' '.repeat(indent + blanks)}${item}`;
    // Starts afresh instead of calling `super.__text`, because the class name goes between the
    // depth and the rest.
    let result = `Depth: ${this.depth}`;
    if (flags2 & HAS_CLASS) result += `, ClassName: ${this.className}`;
    result += this.__placementText();
    if (flags2 & HAS_BLEND_MODE) result += `, BlendMode: ${BlendMode.toString(this.blendMode)}`;
    if (flags2 & HAS_CACHE) result += `, CacheAsBitmap: ${this.bitmapCache}`;
    if (flags2 & HAS_VISIBLE) result += `, Visible: ${this.visible}`;
    if (flags2 & HAS_BACKGROUND) result += `, BackgroundColor: ${ColorUtils.rgbaToString(this.bitmapBackgroundColor)}`;
    if (flags2 & HAS_FILTERS) {
      // The bit can be set while the list is null; then only the heading is printed.
      const filters = (this.filterList ?? []).map((filter, i) => line(4, `[${i}] ${filter.toString(indent + 4)}`));
      result += line(2, 'Filters:') + filters.join('');
    }
    return result + this.__actionText(indent, 0);
  }
}

/**
 * Adds one value at the end and writes its actions for version 19. Reading is inherited from
 * PlaceObject3 and follows this longer layout.
 */
export class TagPlaceObject4 extends tag([...withClass(19), metaData], TagPlaceObject3) {
  static {
    tagClass(this, 'PlaceObject4', { code: 94, version: 19, level: 4, is: IDisplayListTag });
  }

  /** Placements of this generation are read and written, but timelines don't act on them. */
  __process(): void {}

  __text(indent: uint, flags: uint): string {
    const text3 = super.__text(indent, flags);
    // Tells only that there is a value, as it may be of any kind and size.
    return this.metaData === null ? text3 : `${text3}\n${' '.repeat(indent + 2)}MetaData: yes`;
  }
}

export class TagRemoveObject extends tag([ui16('characterId', 'depth')]) {
  static {
    tagClass(this, 'RemoveObject', { code: 5, is: IDisplayListTag });
  }

  __process(timeline: SWFTimelineContainer): void {
    // Hands over the whole tag. RemoveObject2 inherits this method but its layout has no character
    // id, so the depth is what both kinds can offer.
    timeline.removeObject(this);
  }

  __text(indent: uint, flags: uint): string {
    return `CharacterID: ${this.characterId}, Depth: ${this.depth}`;
  }
}

export class TagRemoveObject2 extends tag([ui16('depth')], TagRemoveObject) {
  static {
    tagClass(this, 'RemoveObject2', { code: 28, version: 3, level: 2, is: IDisplayListTag });
  }

  __text(indent: uint, flags: uint): string {
    return `Depth: ${this.depth}`;
  }
}

/** Ends a frame. */
export class TagShowFrame extends tag([]) {
  static {
    tagClass(this, 'ShowFrame', { code: 1, is: IDisplayListTag });
  }

  __process(timeline: SWFTimelineContainer, index: uint): void {
    // The index of this tag is passed on as the place where the frame ends.
    timeline.__closeFrame(index);
  }
}
