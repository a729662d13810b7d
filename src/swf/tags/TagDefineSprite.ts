import { Error } from '../../kernel/errors';
import { SWFData } from '../SWFData';
import { SWFTimelineContainer } from '../SWFTimelineContainer';
import { IDefinitionTag } from './ITag';
import { Tag, tagClass } from './Tag';

const DEEPEST = 20;

/** A clip with a timeline of its own: its body is a run of tags. */
export class TagDefineSprite extends SWFTimelineContainer implements IDefinitionTag {
  static {
    tagClass(this, 'DefineSprite', { code: 39, version: 3, is: IDefinitionTag });
  }

  // What `tagClass` gives every tag.
  declare static readonly TYPE: uint;
  declare readonly type: uint;
  declare readonly name: string;
  declare readonly version: uint;
  declare readonly level: uint;

  characterId: uint = 0;
  /** What the file says; the frames that there are count. */
  frameCount: uint = 0;
  /** Where the timeline stands in the movie, until it is read. */
  private folded: { data: SWFData; version: uint; start: uint; end: uint } | null = null;

  /** The length that the factory hands over means nothing to a timeline. */
  constructor() {
    super();
  }

  /** How many sprites the tag stands within. */
  private get depth(): uint {
    let depth = 0;
    for (let outer = this.rootTimelineContainer; outer !== outer.rootTimelineContainer; depth++)
      outer = outer.rootTimelineContainer;
    return depth;
  }

  parse(data: SWFData, length: uint, version: uint, async: boolean = false): void {
    // Sprites define none of their own; damaged movies could do so until the stack ends.
    if (this.depth > DEEPEST) throw new Error(`Sprites are defined within each other, more than ${DEEPEST} deep.`);
    const outerEnd = data.enterTag(length);
    this.characterId = data.readUI16();
    this.frameCount = data.readUI16();
    this.folded = { data, version, start: data.position, end: data.tagEnd };
    data.position = Math.max(data.position, data.tagEnd);
    data.tagEnd = outerEnd;
  }

  /**
   * @internal Reads the timeline, if nobody needed it before. Whoever looks a character up gets it unfolded: most clips of a
   * movie are not shown at once, and many never. Of a damaged one what stands before the damage is left.
   */
  __unfold(): this {
    if (!this.folded) return this;
    const { data, version, start, end } = this.folded;
    this.folded = null;
    try {
      data.readAt(start, end, () => this.parseTags(data, version));
    } catch {
      // The tag loop has reported it.
    }
    return this;
  }

  publish(data: SWFData, version: uint): void {
    this.__unfold();
    const body = data.__newPart();
    body.writeUI16(this.characterId);
    body.writeUI16(this.frameCount);
    this.publishTags(body, version);
    data.writeTagHeader(this.type, body.length);
    data.writeBytes(body);
  }

  clone(): TagDefineSprite {
    throw new Error('Not implemented yet.');
  }

  toString(indent: uint = 0, flags: uint = 0): string {
    this.__unfold();
    const head = Tag.toStringCommon(this.type, this.name, indent);
    return `${head}ID: ${this.characterId}, FrameCount: ${this.frameCount}${super.toString(indent)}`;
  }
}
