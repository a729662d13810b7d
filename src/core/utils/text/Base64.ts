import { fromBase64, toBase64 } from '../../../kernel/base64';
import { as3 } from '../../../kernel/class';
import { ByteArray } from '../ByteArray';

/** Byte arrays as Base64 text, as saved games are stored. */
export class Base64 {
  static {
    as3(this, 'flash.__native.utils::Base64');
  }

  static encode(bytes: ByteArray): string {
    return toBase64(bytes.__data());
  }

  /** Reads up to the first character that is no Base64. */
  static decode(text: string): ByteArray {
    return new ByteArray().__wrap(fromBase64(text));
  }
}
