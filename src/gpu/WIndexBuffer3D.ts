/*
 * Owns one WebGL buffer for indices. Uploads from lists and byte arrays are first turned into a
 * 16-bit array, then take the same path: bind through the context, then hand over the data.
 */
import type { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { WContext3DBufferUsage } from './constants';
import { copyInto, viewOf } from './sources';
import type { WContext3D } from './WContext3D';

/** 16-bit indices of triangles. Each upload replaces the whole content. */
export class WIndexBuffer3D {
  static {
    as3(this, 'flash.__native.renderer3D.buffers::WIndexBuffer3D');
  }

  private readonly __gl: WebGL2RenderingContext;
  readonly __id: WebGLBuffer | null;
  /**
   * Matches the 16-bit uploads. Bits of an `Int16Array` are read as unsigned too, so -1 becomes
   * index 65535.
   */
  readonly __elementType: GLenum;

  constructor(
    private readonly __context: WContext3D,
    readonly __numIndices: int,
    private readonly __usage: WContext3DBufferUsage = WContext3DBufferUsage.STATIC_DRAW,
  ) {
    this.__gl = __context.__gl;
    this.__id = this.__gl.createBuffer();
    this.__elementType = this.__gl.UNSIGNED_SHORT;
  }

  uploadFromTypedArray(data: Uint16Array | Int16Array | null): void {
    if (!data) return;
    const gl = this.__gl;
    // Draws rely on the context's record of what is bound.
    this.__context.__bindIndexBuffer(this);
    gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, data, this.__usage);
  }

  /** Takes `count` indices of the source, from `startOffset` on. */
  uploadFromVector(values: ArrayLike<number>, startOffset: int, count: int): void {
    this.uploadFromTypedArray(copyInto(new Uint16Array(count), values, startOffset));
  }

  uploadFromByteArray(bytes: ByteArray, byteOffset: int, startOffset: int, count: int): void {
    // `startOffset` counts indices of two bytes each, `byteOffset` counts bytes: 10 and 6 give
    // byte 22.
    this.uploadFromTypedArray(viewOf(Uint16Array, bytes, byteOffset + 2 * startOffset, count));
  }

  /**
   * `__id` still names the deleted buffer, so nothing may be uploaded or drawn with this object
   * afterwards.
   */
  dispose(): void {
    this.__gl.deleteBuffer(this.__id);
  }
}

export class WGLIndexBuffer extends WIndexBuffer3D {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.buffers::WGLIndexBuffer');
  }
}
