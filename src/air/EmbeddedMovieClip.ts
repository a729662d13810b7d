import { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { strict } from '../kernel/types';

/** Compilers put movies into classes of this type. Here they are embedded otherwise. */
export class EmbeddedMovieClip {
  static {
    as3(this, 'flash.compiler.embed::EmbeddedMovieClip');
  }

  constructor(bytes: ByteArray, width: number, height: number) {
    strict(bytes, ByteArray);
  }
}
