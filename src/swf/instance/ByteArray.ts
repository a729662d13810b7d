/*
 * Fills a byte array from the binary data tag of a movie, once per object.
 */
import { ByteArray as PublicByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import type { SWF } from '../SWF';
import { TagDefineBinaryData } from '../tags/fileTags';
import { becomeSymbol } from './birth';

/** Bytes that a movie carries. Classes that are linked to them extend it. */
export class ByteArray extends PublicByteArray {
  static {
    as3(this, 'flash.__native.format.swf.instance::ByteArray', {
      fields: { __tag: null, __movie: null, __constructed: 0 },
    });
  }

  /**
   * `declare` emits no field, so nothing in the class body resets these; their starting values
   * stand in the `as3` call.
   */
  declare __tag: TagDefineBinaryData | null;
  declare __movie: SWF | null;
  declare __constructed: int;

  constructor(...values: unknown[]) {
    super();
    becomeSymbol(this, new.target, values);
  }

  /** @internal */
  presetTag(definition: unknown): void {
    // The first tag stays; a later one is ignored.
    if (definition instanceof TagDefineBinaryData) this.__tag ??= definition;
  }

  /** @internal */
  constructFromTag(...values: unknown[]): void {
    // A second call must not load the bytes again over changes made since. A call that finds no
    // tag leaves the flag at 0, so a later one can still succeed.
    if (this.__constructed) return;
    this.presetTag(values.find(value => value instanceof TagDefineBinaryData));
    if (!this.__tag) return;
    this.__movie = this.__tag.root ?? null;
    this.__constructed = 1;
    this.__fromByteArray(this.__tag.binaryData, true);
  }
}
