import { Error } from '../../kernel/errors';
import { SWFSoundInfo } from '../data/sounds';
import { TagEnd } from '../tags/genericTags';
import type { ITag } from '../tags/ITag';
import { TagStartSound } from '../tags/soundTags';
import { TagFrameLabel } from '../tags/structureTags';
import {
  HAS_BLEND_MODE,
  HAS_CHARACTER,
  HAS_CLIP_DEPTH,
  HAS_COLOR,
  HAS_FILTERS,
  HAS_MATRIX,
  HAS_NAME,
  HAS_RATIO,
  HAS_VISIBLE,
  MOVE,
  TagPlaceObject2,
  TagPlaceObject3,
  TagRemoveObject2,
  TagShowFrame,
} from '../tags/TagPlaceObject';
import type { Character } from './Character';
import { blendCodeOf, colorOf, matrixOf, type Look } from './placement';

export interface SoundOptions {
  /** Stops the sound in place of starting it. */
  stops?: boolean;
  /** Does nothing while the sound plays. */
  once?: boolean;
  loops?: uint;
}

export const soundInfo = ({ stops = false, once = false, loops = 0 }: SoundOptions = {}): SWFSoundInfo =>
  Object.assign(new SWFSoundInfo(), { syncStop: stops, syncNoMultiple: once, hasLoops: loops > 0, loopCount: loops });

/** A character at its depth, to be changed from frame to frame. What a change leaves out stays as it was. */
export class Placed {
  constructor(
    private readonly timeline: Timeline,
    readonly depth: uint,
    private look: Look,
  ) {}

  change(look: Look): this {
    this.look = { ...this.look, ...look };
    this.timeline.__place(this.depth, look, { flags: MOVE, whole: this.look });
    return this;
  }

  /** Another character takes the place. */
  replace(character: Character): this {
    this.timeline.__place(this.depth, {}, { flags: MOVE | HAS_CHARACTER, characterId: character.id, whole: this.look });
    return this;
  }

  remove(): void {
    this.timeline.tags.push(Object.assign(new TagRemoveObject2(), { depth: this.depth }));
  }
}

interface Placement {
  flags: uint;
  characterId?: uint;
  name?: string;
  /** The look after a change: places and colours are written whole. */
  whole: Look;
}

/**
 * Fills a timeline frame by frame:
 *
 *     const leg = clip.place(legShape, { x: 10, y: 40 });
 *     clip.label('walk');
 *     for (const rotation of [0, 20, 0, -20]) {
 *       leg.change({ rotation });
 *       clip.frame();
 *     }
 */
export class Timeline {
  readonly tags: ITag[] = [];
  frameCount: uint = 0;
  private topDepth: uint = 0;

  /** Places a character above all others, or at a free depth. Under `name` scripts find it. */
  place(
    character: Character,
    { name, depth = this.topDepth + 1, ...look }: Look & { name?: string; depth?: uint } = {},
  ): Placed {
    this.topDepth = Math.max(this.topDepth, depth);
    this.__place(depth, look, { flags: HAS_CHARACTER, characterId: character.id, name, whole: look });
    return new Placed(this, depth, look);
  }

  /** What `content` places shows only within the character. */
  mask(character: Character, look: Look, content: () => void): Placed {
    const mask = this.place(character, look);
    const tag = this.tags[this.tags.length - 1] as TagPlaceObject2;
    content();
    if (this.topDepth === mask.depth) throw new Error(`The mask at depth ${mask.depth} has nothing to mask.`);
    tag.flags1 |= HAS_CLIP_DEPTH;
    tag.clipDepth = this.topDepth;
    return mask;
  }

  /** Names the frame at hand. */
  label(frameName: string): this {
    this.tags.push(Object.assign(new TagFrameLabel(), { frameName }));
    return this;
  }

  /** Starts, or stops, a sound with the frame at hand. */
  sound(sound: Character, options?: SoundOptions): this {
    this.tags.push(Object.assign(new TagStartSound(), { soundId: sound.id, soundInfo: soundInfo(options) }));
    return this;
  }

  /** Ends the frame at hand; it may show for several. */
  frame(count: uint = 1): this {
    for (let i = 0; i < count; i++) this.tags.push(new TagShowFrame());
    this.frameCount += count;
    return this;
  }

  /** @internal The tags with an end. What stands behind the last frame gets one of its own. */
  __finish(): ITag[] {
    if (!(this.tags[this.tags.length - 1] instanceof TagShowFrame)) this.frame();
    return [...this.tags, new TagEnd()];
  }

  /** @internal */
  __place(depth: uint, look: Look, { flags, characterId, name, whole }: Placement): void {
    const { filters, blendMode, visible, ratio } = look;
    const flags2 =
      (filters ? HAS_FILTERS : 0) | (blendMode ? HAS_BLEND_MODE : 0) | (visible === undefined ? 0 : HAS_VISIBLE);
    const tag = flags2 ? new TagPlaceObject3() : new TagPlaceObject2();
    tag.depth = depth;
    tag.flags2 = flags2;
    tag.flags1 = flags;
    if (characterId !== undefined) tag.characterId = characterId;
    if (name !== undefined) {
      tag.flags1 |= HAS_NAME;
      tag.instanceName = name;
    }
    const isNew = !(flags & MOVE);
    if (isNew || places.some(key => look[key] !== undefined)) {
      tag.flags1 |= HAS_MATRIX;
      tag.matrix = matrixOf(whole);
    }
    if (look.alpha !== undefined || look.color) {
      tag.flags1 |= HAS_COLOR;
      tag.colorTransform = colorOf(whole);
    }
    if (ratio !== undefined) {
      tag.flags1 |= HAS_RATIO;
      tag.ratio = Math.round(ratio * 0xffff);
    }
    if (filters) tag.filterList = [...filters];
    if (blendMode) tag.blendMode = blendCodeOf(look);
    if (visible !== undefined) tag.visible = visible ? 1 : 0;
    this.tags.push(tag);
  }
}

const places = ['x', 'y', 'scale', 'scaleX', 'scaleY', 'rotation', 'matrix'] as const;
