/*
 * Wraps one native index buffer, which the context makes in the constructor, and passes uploads
 * and disposal on to it. `Context3D.drawTriangles` gets the native buffer through `__native()`.
 * Size and usage are set at construction, and no method here changes them later.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { VectorUint, type Vector } from '../../core/vector/vectors';
import { as3 } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import type { WIndexBuffer3D } from '../WIndexBuffer3D';
import { Context3DBufferUsage } from './constants';
import { Context3D } from './Context3D';

/** The vertices of triangles, three for each. Each upload replaces all of them by a part of the source. */
export class IndexBuffer3D {
  static {
    as3(this, 'flash.display3D::IndexBuffer3D', {
      meta: [native('IndexBuffer3DObject', 'IndexBuffer3DClass', { construct: 'native' }), api('674')],
    });
  }

  private readonly __wIBO: WIndexBuffer3D;

  constructor(context3D: Context3D, numIndices: int, bufferUsage: string) {
    // Translated first, so an unknown usage throws before a buffer is asked for.
    const usage = Context3DBufferUsage.toNative(bufferUsage);
    this.__wIBO = strict(context3D, Context3D)!.__wctx3D.createIndexBuffer(numIndices | 0, usage);
  }

  uploadFromVector(data: Vector<uint>, startOffset: int, count: int): void {
    this.__wIBO.uploadFromVector(strict(data, VectorUint)!, startOffset | 0, count | 0);
  }

  /**
   * The two offsets are passed on separately and not added here, as the first is in bytes and the
   * second is not.
   */
  uploadFromByteArray(data: ByteArray, byteArrayOffset: int, startOffset: int, count: int): void {
    this.__wIBO.uploadFromByteArray(strict(data, ByteArray)!, byteArrayOffset | 0, startOffset | 0, count | 0);
  }

  dispose(): void {
    this.__wIBO.dispose();
  }

  /** @internal */
  __native(): WIndexBuffer3D {
    return this.__wIBO;
  }
}
