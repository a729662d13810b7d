import { as3 } from '../../kernel/class';

/** A size that found no room in an atlas. */
export class EntryRequest {
  static {
    as3(this, 'flash.__native.atlas::EntryRequest');
  }

  width: int = 0;
  height: int = 0;

  init(width: int, height: int): this {
    this.width = width;
    this.height = height;
    return this;
  }
}
