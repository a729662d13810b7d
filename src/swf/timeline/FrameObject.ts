import { as3 } from '../../kernel/class';
import {
  HAS_BLEND_MODE,
  HAS_CHARACTER,
  HAS_CLASS,
  HAS_CLIP_DEPTH,
  HAS_COLOR,
  HAS_FILTERS,
  HAS_MATRIX,
  HAS_NAME,
  HAS_RATIO,
  HAS_VISIBLE,
  type TagPlaceObject,
} from '../tags/TagPlaceObject';

/** The index of a tag, where one has said something. */
type TagIndex = int | undefined;

/**
 * What a frame shows at one depth: not the values themselves, but for each of them the index of the tag that set it last. So a
 * frame costs little, and shows the same whichever way it is reached.
 */
export class FrameObject {
  static {
    as3(this, 'flash.__native.format.swf.timeline::FrameObject');
  }

  depth: uint = 0;
  /** Set where the object masks what lies above it, up to this depth. */
  clipDepth: uint | undefined = undefined;
  characterId: uint = 0;
  className: string | undefined = undefined;
  /** The place of the depth among all that the timeline uses, where layers are built. */
  layer: int | undefined = undefined;
  /** 1 in the frame in which a tag has placed a character here. */
  k: 1 | undefined = undefined;
  /** The tags that placed the character, and that set its name, matrix, colours, filters, ratio, visibility and blend mode. */
  p: TagIndex = undefined;
  n: TagIndex = undefined;
  m: TagIndex = undefined;
  c: TagIndex = undefined;
  f: TagIndex = undefined;
  r: TagIndex = undefined;
  v: TagIndex = undefined;
  b: TagIndex = undefined;
  /** The character was taken away and placed again within a frame: `r` is just a mark then and names no tag. */
  isPlacedAgain: boolean = false;

  /** Without a tag the object is empty. */
  constructor(tagIndex: int = -1, tag: TagPlaceObject | null = null) {
    if (tagIndex < 0 || !tag) return;
    const { flags1, flags2 } = tag;
    this.depth = tag.depth;
    if (flags1 & HAS_CLIP_DEPTH) this.clipDepth = tag.clipDepth;
    if (flags1 & HAS_CHARACTER) this.characterId = tag.characterId;
    if (flags2 & HAS_CLASS) this.className = tag.className ?? undefined;
    this.p = tagIndex;
    this.update(tagIndex, tag);
  }

  /** Takes what the tag says; the rest stays as it was. */
  update(tagIndex: int, { flags1, flags2 }: TagPlaceObject): void {
    if (flags1 & HAS_NAME) this.n = tagIndex;
    if (flags1 & HAS_MATRIX) this.m = tagIndex;
    if (flags1 & HAS_COLOR) this.c = tagIndex;
    if (flags2 & HAS_FILTERS) this.f = tagIndex;
    if (flags1 & HAS_RATIO) {
      this.r = tagIndex;
      this.isPlacedAgain = false;
    }
    if (flags2 & HAS_VISIBLE) this.v = tagIndex;
    if (flags2 & HAS_BLEND_MODE) this.b = tagIndex;
  }

  /** Takes what the tag says and forgets the rest. */
  set(tagIndex: int, tag: TagPlaceObject): void {
    this.n = this.m = this.c = this.f = this.r = this.v = this.b = undefined;
    this.isPlacedAgain = false;
    this.update(tagIndex, tag);
  }

  /** For the next frame, in which nothing has been placed yet. */
  clone(): FrameObject {
    const copy = new FrameObject();
    copy.depth = this.depth;
    copy.clipDepth = this.clipDepth;
    copy.characterId = this.characterId;
    copy.className = this.className;
    copy.p = this.p;
    copy.n = this.n;
    copy.m = this.m;
    copy.c = this.c;
    copy.f = this.f;
    copy.r = this.r;
    copy.v = this.v;
    copy.b = this.b;
    copy.isPlacedAgain = this.isPlacedAgain;
    return copy;
  }

  toString(indent: uint = 0): string {
    const layer = this.layer === undefined ? '' : ` (Layer ${this.layer})`;
    let text = `\n${' '.repeat(indent + 2)}Depth: ${this.depth}${layer}, CharacterId: ${this.characterId}, `;
    if (this.className !== undefined) text += `ClassName: ${this.className}, `;
    text += `PlacedAt: ${this.p}`;
    for (const [key, what] of Object.entries(modified) as [keyof typeof modified, string][])
      if (this[key] !== undefined) text += `, LastModified${what}At: ${this[key]}`;
    return this.k ? `${text}, IsKeyframe` : text;
  }
}

const modified = {
  n: 'Name',
  m: 'Matrix',
  c: 'ColorTransform',
  f: 'FilterList',
  r: 'Ratio',
  v: 'Visible',
  b: 'BlendMode',
} as const;
