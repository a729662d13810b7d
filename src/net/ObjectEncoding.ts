import { as3 } from '../kernel/class';
import type { IDynamicPropertyWriter } from './IDynamicPropertyWriter';

/** The versions of AMF, the format of stored objects. */
export class ObjectEncoding {
  static {
    as3(this, 'flash.net::ObjectEncoding');
  }

  static readonly AMF0: uint = 0;
  static readonly AMF3: uint = 3;
  static readonly DEFAULT: uint = 3;
  /** Kept for scripts; nothing consults it. */
  static dynamicPropertyWriter: IDynamicPropertyWriter | null = null;
}
