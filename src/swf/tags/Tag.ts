import { as3, declares, hidden, type Class, type Interface } from '../../kernel/class';
import type { ClassRecord, MemberRecord } from '../../kernel/record';
import { SWFTagFactory } from '../factories/SWFTagFactory';
import type { DisplayClass } from '../instance/kinds';
import { describe, Described, type DescribedClass, type Part } from '../layout';
import type { SWF } from '../SWF';
import { SWFData } from '../SWFData';
import { ITag } from './ITag';

export class Tag {
  static {
    as3(this, 'flash.__native.format.swf.tags::Tag');
  }

  /** What every printed tag begins with: "[26:PlaceObject2] ". */
  static toStringCommon(code: uint, name: string, indent: uint = 0): string {
    return `${' '.repeat(indent)}[${String(code).padStart(2, '0')}:${name}] `;
  }
}

/** What tells a class of tags from the others. */
export interface TagKind {
  readonly code: uint;
  readonly version: uint;
  readonly level: uint;
  /** The header always has the long form. */
  readonly hasLongHeader?: boolean;
}

/** What all tags with a description share: the bounds of the body, the header, the beginning of the text. */
export class DescribedTag extends Described implements ITag {
  static {
    // The movie's business, and none of the format's.
    declares(this, { fields: { root: 'flash.__native.format.swf::SWF' }, hidden: ['root'] });
  }

  /** The tag's code. */
  declare static readonly TYPE: uint;
  /** @internal */
  declare readonly __kind: TagKind & { readonly name: string };
  /** @internal */
  declare readonly __shownAs?: DisplayClass;

  root?: SWF | null;

  /** The factory hands over the length of the body; only some tags want it. */
  constructor(contentLength: uint = 0) {
    super();
    this.root = null;
  }

  get type(): uint {
    return this.__kind.code;
  }
  get name(): string {
    return this.__kind.name;
  }
  get version(): uint {
    return this.__kind.version;
  }
  get level(): uint {
    return this.__kind.level;
  }

  parse(data: SWFData, length: uint, version: uint, async: boolean = false): void {
    const outerEnd = data.enterTag(length);
    try {
      this.__read(data, this.level, version);
    } finally {
      data.tagEnd = outerEnd;
    }
  }

  publish(data: SWFData, version: uint): void {
    const body = data.__newPart();
    this.__write(body, this.level, version);
    data.writeTagHeader(this.type, body.length, this.__kind.hasLongHeader);
    data.writeBytes(body);
  }

  toString(indent: uint = 0, flags: uint = 0): string {
    return Tag.toStringCommon(this.type, this.name, indent) + this.__text(indent, flags);
  }

  /** @internal The text behind the name. */
  __text(indent: uint, flags: uint): string {
    return '';
  }
}

const SWF_DATA = 'flash.__native.format.swf::SWFData';
const protocol: MemberRecord = {
  methods: {
    parse: ['void', SWF_DATA, 'uint', 'uint', 'Boolean?'],
    publish: ['void', SWF_DATA, 'uint'],
    toString: ['String', 'uint?', 'uint?'],
    clone: ['flash.__native.format.swf.tags::IDefinitionTag'],
  },
  accessors: { type: 'readonly uint', name: 'readonly String', version: 'readonly uint', level: 'readonly uint' },
};

/** A class of tags to extend: `class TagSetTabIndex extends tag([ui16('depth', 'tabIndex')])`. */
export function tag<const P extends readonly Part<any>[]>(parts: P): DescribedClass<typeof DescribedTag, P>;
export function tag<const P extends readonly Part<any>[], B extends typeof DescribedTag>(
  parts: P,
  base: B,
): DescribedClass<B, P>;
export function tag(parts: readonly Part<any>[], base = DescribedTag): unknown {
  return describe(base, parts, protocol);
}

interface TagRow {
  code: uint;
  /** 1 where missing. */
  version?: uint;
  level?: uint;
  hasLongHeader?: boolean;
  /** What the tag is beyond a tag: `IDisplayListTag`, `IDefinitionTag` … */
  is?: Interface;
  /** The instance class that shows the character, also for the classes that extend this one. */
  shownAs?: DisplayClass;
  isDynamic?: boolean;
  /** What a new tag holds, where that is not what its description says. */
  initial?: Readonly<Record<string, unknown>>;
  /** False for tags that files may hold but nobody wants to read. */
  isRead?: boolean;
}

/** Registers a class of tags, under "Tag" and its name. The build adds the last argument. */
export function tagClass<C extends Class<ITag>>(cls: C, name: string, row: TagRow, record: ClassRecord = {}): void {
  const { code, version = 1, level = 1, hasLongHeader, is = ITag, shownAs, isDynamic, initial, isRead = true } = row;
  as3<Class>(
    cls,
    `flash.__native.format.swf.tags::Tag${name}`,
    { implements: [is], constants: { TYPE: code }, dynamic: isDynamic, fields: initial },
    record,
  );
  hidden(cls.prototype, '__kind', { name, code, version, level, hasLongHeader });
  if (shownAs) hidden(cls.prototype, '__shownAs', shownAs);
  // Found here they need no call: the tag loop asks every tag. A class may compute its version.
  for (const [member, value] of Object.entries({ type: code, name, version, level }))
    if (!Object.prototype.hasOwnProperty.call(cls.prototype, member)) hidden(cls.prototype, member, value);
  if (isRead) SWFTagFactory.sTypeToClass[code] = cls as unknown as new (contentLength: uint) => ITag;
}
