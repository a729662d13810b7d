import { as3 } from '../../kernel/class';
import { SWFData } from '../SWFData';
import type { SWFRecordHeader } from './SWFRecordHeader';

/** A tag as bytes. */
export class SWFRawTag {
  static {
    as3(this, 'flash.__native.format.swf.data::SWFRawTag');
  }

  header: SWFRecordHeader | null = null;
  private _data: SWFData | null = null;
  private _start: uint = 0;
  private _bytes: SWFData | null = null;

  constructor(data: SWFData | null = null) {
    if (data) this.parse(data);
  }

  /** A window on the whole tag, header included. Most tags are parsed without anybody asking for it. */
  get bytes(): SWFData | null {
    if (this._data) {
      this._bytes = new SWFData(this._data, this._start, this._start + this.header!.tagLength);
      this._data = null;
    }
    return this._bytes;
  }

  /** Leaves the position at the tag's body. */
  parse(data: SWFData, reuse: boolean = false): void {
    this._data = data;
    this._start = data.position;
    this.header = data.readTagHeader(reuse);
  }

  publish(data: SWFData): void {
    if (this.bytes) data.writeBytes(this.bytes);
  }
}
