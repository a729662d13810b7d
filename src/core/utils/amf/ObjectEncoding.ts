import { as3 } from '../../../kernel/class';
import { strict } from '../../../kernel/types';
import { IDynamicPropertyWriter } from './IDynamicPropertyWriter';

/** The versions of AMF, the format of stored objects. */
export class ObjectEncoding {
  static {
    as3(this, 'flash.net::ObjectEncoding');
  }

  static readonly AMF0: uint = 0;
  static readonly AMF3: uint = 3;
  static readonly DEFAULT: uint = 3;
  private static writer: IDynamicPropertyWriter | null = null;

  /** Kept for scripts; nothing consults it. */
  static get dynamicPropertyWriter(): IDynamicPropertyWriter | null {
    return this.writer;
  }
  static set dynamicPropertyWriter(value) {
    this.writer = strict(value, IDynamicPropertyWriter);
  }
}
