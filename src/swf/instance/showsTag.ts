import type { DisplayObject } from '../../display/DisplayObject';
import { declares } from '../../kernel/class';
import type { SWF } from '../SWF';
import type { ITag } from '../tags/ITag';
import { becomeSymbol } from './birth';
import type { DisplayClass } from './kinds';

type Constructor = new (...values: any[]) => DisplayObject;

interface DefinitionTag extends ITag {
  characterId: uint;
}

const isTag = (value: unknown): value is DefinitionTag =>
  typeof value === 'object' && value !== null && 'type' in value && 'characterId' in value;

/**
 * What the classes share that show a single character: its tag, once there is one, builds the content. `kind` is the class's name
 * among the instance classes. Made by the game's code without a tag, the object is one of the public class; `ownArguments` tells
 * what its constructor gets then.
 */
export function showsTag<T extends ITag, B extends Constructor>(
  Base: B,
  kind: DisplayClass,
  ownArguments: (values: readonly unknown[]) => readonly unknown[] = () => [],
) {
  const accepts = (value: unknown): value is DefinitionTag & T => isTag(value) && value.__shownAs === kind;

  class Character extends Base {
    static {
      declares(this);
    }

    declare __tag: (DefinitionTag & T) | null;
    /** The movie. */
    declare __data: SWF | null;
    declare __constructed: int;

    constructor(...values: any[]) {
      super(...ownArguments(values));
      becomeSymbol(this, new.target, values);
    }

    /** @internal */
    presetTag(definition: unknown): void {
      if (accepts(definition)) this.__tag ??= definition;
    }

    /** @internal */
    constructFromTag(...values: unknown[]): void {
      if (this.__constructed) return;
      const tag = values.find(accepts) ?? this.__tag;
      if (!tag) return;
      this.__tag = tag;
      this.__data = tag.root ?? null;
      const internal = this.__internal;
      internal.__swfUID = this.__data?.uid ?? -1;
      internal.__swfTagUID = tag.characterId;
      internal.__updateReferenceCount();
      this.__constructed = 1;
      this.__build(tag);
    }

    /** @internal Makes the content. */
    __build(tag: T): void {}

    override __stopAllMovieClips(forUnload: boolean, swfUID: int): void {
      if (swfUID >= 0 && swfUID === this.__internal.__swfUID) this.__data = this.__tag = null;
      super.__stopAllMovieClips(forUnload, swfUID);
    }
  }
  return Character;
}
