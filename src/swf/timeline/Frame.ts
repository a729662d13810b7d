import { as3 } from '../../kernel/class';
import type { TagStartSound, TagStartSound2 } from '../tags/soundTags';
import { MOVE, type TagPlaceObject, type TagRemoveObject } from '../tags/TagPlaceObject';
import { DepthMap } from './DepthMap';
import { FrameObject } from './FrameObject';
import type { FrameStep } from './FrameStep';

/** A frame of a timeline. It shares with the frames before it whatever has not changed since. */
export class Frame {
  static {
    as3(this, 'flash.__native.format.swf.timeline::Frame');
  }

  /** What frames without any objects answer. */
  static readonly sHelperEmptyObjects: readonly FrameObject[] = [];

  /** Counted from 0. */
  frameNumber: uint;
  /** The tags of the frame, the one that ends it included. */
  tagIndexStart: uint;
  tagIndexEnd: uint = 0;
  /** The labels of the frame, or of the nearest one before it that has any. */
  currentLabel: readonly string[] | undefined = undefined;
  currentFrameLabel: readonly string[] | undefined = undefined;
  /** What is defined within the frame. */
  characters: uint[] | undefined = undefined;
  sounds: TagStartSound[] | undefined = undefined;
  soundClasses: TagStartSound2[] | undefined = undefined;
  /** The frame whose objects this one shows. It has objects of its own, if any. */
  _source: Frame | undefined = undefined;
  _objects: DepthMap | undefined = undefined;
  /** The depths at which a character has been placed within the frame. */
  private keyframes: uint[] | undefined = undefined;
  _objectsSorted: readonly FrameObject[] | undefined = undefined;
  /** @internal The way here from the frame before, once a clip has taken it; null where there is none. */
  __step: FrameStep | null | undefined = undefined;

  constructor(frameNumber: uint = 0, tagIndexStart: uint = 0) {
    this.frameNumber = frameNumber;
    this.tagIndexStart = tagIndexStart;
  }

  getObjects(): DepthMap | undefined {
    return (this._source ?? this)._objects;
  }

  /** The lowest first. */
  getObjectsSortedByDepth(): readonly FrameObject[] {
    const owner = this._source ?? this;
    return (owner._objectsSorted ??= owner._objects?.toArray() ?? Frame.sHelperEmptyObjects);
  }

  placeObject(tagIndex: uint, tag: TagPlaceObject): void {
    this.__beforeWrite();
    const { depth, characterId, flags1 } = tag;
    const before = this._objects!.get(depth);
    const object = before ? before.clone() : new FrameObject(tagIndex, tag);
    if (before) {
      const isSame = characterId === before.characterId;
      if (characterId && !isSame) {
        object.p = tagIndex;
        object.characterId = characterId;
      }
      if (flags1 & MOVE || (characterId && isSame)) object.update(tagIndex, tag);
      else object.set(tagIndex, tag);
    }
    if (characterId || !before) {
      object.k = 1;
      (this.keyframes ??= []).push(depth);
    }
    this._objects = this._objects!.with(object);
  }

  removeObject({ depth }: TagRemoveObject): void {
    this.__beforeWrite();
    this._objects = this._objects!.without(depth);
  }

  /** The next frame, which begins with everything that this one shows. The caller numbers it. */
  clone(): Frame {
    const copy = new Frame();
    copy._source = this._source ?? this;
    return copy;
  }

  /** @internal Gives the frame objects of its own. */
  __beforeWrite(): void {
    const source = this._source;
    this._source = undefined;
    this._objectsSorted = undefined;
    this._objects ??= source?._objects ?? DepthMap.empty;
    // What has been placed in the frame before has not been placed in this one.
    for (const depth of source?.keyframes ?? []) {
      const object = this._objects.get(depth);
      if (object?.k) this._objects = this._objects.with(object.clone());
    }
  }

  toString(indent: uint = 0): string {
    const { frameNumber, tagIndexStart, tagIndexEnd, characters } = this;
    let text = `${' '.repeat(indent)}[${frameNumber}] Start: ${tagIndexStart}, Length: ${tagIndexEnd - tagIndexStart + 1}`;
    if (this.currentLabel) text += `, currentLabel: ${this.currentLabel.join()}`;
    if (this.currentFrameLabel) text += `, currentFrameLabel: ${this.currentFrameLabel.join()}`;
    if (characters?.length) text += `\n${' '.repeat(indent + 2)}Defined CharacterIDs: ${characters.join(', ')}`;
    for (const object of this.getObjectsSortedByDepth()) text += object.toString(indent);
    return text;
  }
}
