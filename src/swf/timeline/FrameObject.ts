import { as3, declares } from '../../kernel/class';
import { flagsOf, lookFlags, placedProperties } from '../instance/placedProperties';
import { HAS_CHARACTER, HAS_CLASS, HAS_CLIP_DEPTH, HAS_MATRIX, type TagPlaceObject } from '../tags/TagPlaceObject';

/** The index of a tag, where one has said something. */
type TagIndex = int | undefined;
type Letter = (typeof placedProperties)[number]['letter'];

const NONE = -1;
/** A mark that names no tag. */
const AGAIN = -2;
const nothing: readonly int[] = placedProperties.map(() => NONE);

/** Has for each property the index of the tag that has said it last, under the letter by which programs read it. */
class Letters {
  static {
    const fields = Object.fromEntries(placedProperties.map(({ letter }) => [letter, 'int']));
    declares(this, { fields: { ...fields, said: 'Array' }, hidden: ['said'] });
    placedProperties.forEach(({ letter }, i) =>
      Object.defineProperty(this.prototype, letter, {
        get(this: Letters): TagIndex {
          const index = this.said[i]!;
          return index >= 0 ? index : index === AGAIN ? 1 : undefined;
        },
      }),
    );
  }

  /** @internal For each of `placedProperties` the tag that has said it last, or less than 0. Others may hold the same list. */
  said: readonly int[] = nothing;
}

/**
 * What a frame shows at one depth: not the values themselves, but for each of them the index of the tag that set it last. So a
 * frame costs little, and shows the same whichever way it is reached.
 */
export class FrameObject extends (Letters as new () => Letters & { readonly [L in Letter]: TagIndex }) {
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
  /** The tag that placed the character. */
  p: TagIndex = undefined;
  /** The one that set its matrix. Most tags do nothing else, so this stands apart from what is said more rarely. */
  m: TagIndex = undefined;

  /** Without a tag the object is empty. */
  constructor(tagIndex: int = -1, tag: TagPlaceObject | null = null) {
    super();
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
  update(tagIndex: int, tag: TagPlaceObject): void {
    const flags = flagsOf(tag);
    if (flags & HAS_MATRIX) this.m = tagIndex;
    if (flags & lookFlags)
      this.said = this.said.map((before, i) => (flags & placedProperties[i]!.flag ? tagIndex : before));
  }

  /** Takes what the tag says and forgets the rest. */
  set(tagIndex: int, tag: TagPlaceObject): void {
    this.m = undefined;
    this.said = nothing;
    this.update(tagIndex, tag);
  }

  /** @internal The character was taken away and placed again within the frame. `r` just tells that, and names no tag. */
  __markPlacedAgain(): void {
    this.said = this.said.map((before, i) => (placedProperties[i]!.letter === 'r' ? AGAIN : before));
  }

  /** For the next frame, in which nothing has been placed yet. */
  clone(): FrameObject {
    const copy = new FrameObject();
    copy.depth = this.depth;
    copy.clipDepth = this.clipDepth;
    copy.characterId = this.characterId;
    copy.className = this.className;
    copy.p = this.p;
    copy.m = this.m;
    copy.said = this.said;
    return copy;
  }

  toString(indent: uint = 0): string {
    const layer = this.layer === undefined ? '' : ` (Layer ${this.layer})`;
    let text = `\n${' '.repeat(indent + 2)}Depth: ${this.depth}${layer}, CharacterId: ${this.characterId}, `;
    if (this.className !== undefined) text += `ClassName: ${this.className}, `;
    text += `PlacedAt: ${this.p}`;
    const changes = placedProperties.map(({ letter, title }) => [title, this[letter]]);
    // Programs read it behind the name.
    changes.splice(1, 0, ['Matrix', this.m]);
    for (const [title, index] of changes) if (index !== undefined) text += `, LastModified${title}At: ${index}`;
    return this.k ? `${text}, IsKeyframe` : text;
  }
}
