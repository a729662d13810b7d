import { as3 } from '../../kernel/class';
import { is } from '../../kernel/types';
import { announcedDefinition, takeBirth } from '../../movies/construction';
import { movies } from '../../movies/movies';
import { BitmapData as PublicBitmapData } from '../../render2d/bitmap/BitmapData';
import type { SWF } from '../SWF';
import { IDefinitionBitsTag } from '../tags/ITag';
import type { TagDefineBits } from '../tags/TagDefineBits';

/** The pixels of a picture of a movie. Classes that are linked to pictures extend it; whatever size they ask for, it is that of theirs. */
export class BitmapData extends PublicBitmapData {
  static {
    as3(this, 'flash.__native.format.swf.instance::BitmapData', {
      fields: { __tag: null, __data: null, __constructed: 0 },
    });
  }

  declare __tag: TagDefineBits | null;
  declare __data: SWF | null;
  declare __constructed: int;

  constructor(width: int = 0, height: int = 0, transparent: boolean = true, fillColor: uint = 0xffffffff) {
    const definition = announcedDefinition() ?? movies.definitionOfClass(new.target);
    const tag = is(definition, IDefinitionBitsTag) ? (definition as TagDefineBits) : null;
    const picture = tag?.getInstance();
    const hasSize = (width | 0) > 0 && (height | 0) > 0;
    if (picture) super(picture.width, picture.height, picture.transparent, 0, false);
    else if (hasSize) super(width, height, transparent, fillColor);
    else super(1, 1, true, 0);
    takeBirth(this);
    if (tag) this.constructFromTag(tag);
    // Neither a picture nor a size: there is nothing to show.
    else if (!hasSize) this.dispose();
  }

  /** @internal Copies the picture. */
  constructFromTag(tag: unknown): void {
    if (this.__constructed || !is(tag, IDefinitionBitsTag)) return;
    this.__tag = tag as TagDefineBits;
    this.__data = tag.root ?? null;
    this.__constructed = 1;
    PublicBitmapData.__clone(this.__tag.getInstance(), this);
  }
}
