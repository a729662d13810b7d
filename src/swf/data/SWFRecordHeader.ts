/*
 * Holds a tag's type and the sizes of its header and body as separate numbers, whose sum is the
 * span of the whole tag.
 */
import { as3 } from '../../kernel/class';

/** What stands in front of every tag. */
export class SWFRecordHeader {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFRecordHeader');
  }

  constructor(
    public type: uint,
    public contentLength: uint,
    public headerLength: uint,
  ) {}

  get tagLength(): uint {
    return this.headerLength + this.contentLength;
  }

  toString(): string {
    return `[SWFRecordHeader] type: ${this.type}, headerLength: ${this.headerLength}, contentlength: ${this.contentLength}`;
  }
}
