import { as3 } from '../../kernel/class';
import { Font as PublicFont } from '../../text/Font';
import type { SWF } from '../SWF';
import { TagDefineFont } from '../tags/TagDefineFont';
import { becomeSymbol } from './birth';

/** A font of a movie, by the file that stands for it. Without one it has no name. Classes that are linked to it extend this one. */
export class Font extends PublicFont {
  static {
    as3(this, 'flash.__native.format.swf.instance::Font', {
      fields: { __tag: null, __data: null, __constructed: 0 },
    });
  }

  declare __tag: TagDefineFont | null;
  /** The movie. */
  declare __data: SWF | null;
  declare __constructed: int;

  constructor(...values: unknown[]) {
    super();
    becomeSymbol(this, new.target, values);
  }

  /** @internal */
  presetTag(definition: unknown): void {
    if (definition instanceof TagDefineFont) this.__tag ??= definition;
  }

  /** @internal */
  constructFromTag(...values: unknown[]): void {
    if (this.__constructed) return;
    this.presetTag(values.find(value => value instanceof TagDefineFont));
    if (!this.__tag) return;
    this.__data = this.__tag.root ?? null;
    this.__constructed = 1;
    this.__copyFrom(PublicFont.__findEmbeddedFontByTag(this.__tag.characterId, this.__data?.getHash() ?? null));
  }
}
