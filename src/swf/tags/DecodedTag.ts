import type { ByteArray } from '../../core/utils/ByteArray';
import { declares } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import type { SWFData } from '../SWFData';
import { DescribedTag } from './Tag';

/**
 * A tag that is decoded into a picture or a sound, and then lets go of its data. The movie still holds them, so a copy or a new
 * file gets them from there.
 */
export class DecodedTag extends DescribedTag {
  static {
    declares(this);
  }

  /** @internal The movie's data, until the tag is decoded. */
  declare __data: SWFData | null;
  declare private _file: SWFData | null;
  declare private _bodyStart: uint;
  declare private _bodyLength: uint;

  constructor(contentLength: uint = 0) {
    super();
    this.__data = null;
    this._file = null;
    this._bodyStart = 0;
    this._bodyLength = 0;
  }

  parse(data: SWFData, length: uint, version: uint, async: boolean = false): void {
    this.__data = this._file = data;
    this._bodyStart = data.position;
    this._bodyLength = Math.min(length, data.tagEnd - data.position);
    super.parse(data, length, version, async);
  }

  publish(data: SWFData, version: uint): void {
    if (this.__payload()) super.publish(data, version);
    else this.__reread().publish(data, version);
  }

  clone(): this {
    return this.__payload() ? super.clone() : this.__reread().clone();
  }

  /** @internal The data that decoding releases. */
  __payload(): ByteArray | null {
    return null;
  }

  private __reread(): this {
    if (!this._file)
      throw new Error(`${this.toString()}has been decoded and released its data, which no movie holds either.`);
    const again = new (this.constructor as new () => this)();
    const { _bodyStart: start, _bodyLength: length } = this;
    this._file.readAt(start, start + length, file => again.parse(file, length, 0));
    return again;
  }
}
