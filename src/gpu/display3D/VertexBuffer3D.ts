/*
 * Wraps one native vertex buffer, made by the context in the constructor, and passes uploads and
 * disposal on to it. `Context3D.setVertexBufferAt` gets the native buffer through `__native()` and
 * says which part of a vertex an input reads.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { VectorNumber, type Vector } from '../../core/vector/vectors';
import { as3 } from '../../kernel/class';
import { api, native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import type { WVertexBuffer3D } from '../WVertexBuffer3D';
import { Context3DBufferUsage } from './constants';
import { Context3D } from './Context3D';

/** Vertices. Each upload replaces all of them by a part of the source. */
export class VertexBuffer3D {
  static {
    as3(this, 'flash.display3D::VertexBuffer3D', {
      meta: [native('VertexBuffer3DObject', 'VertexBuffer3DClass', { construct: 'native' }), api('674')],
    });
  }

  private readonly __wVBO: WVertexBuffer3D;

  /**
   * `data32PerVertex` counts values of 32 bits. A position of three numbers and a texture
   * coordinate of two make 5, so four vertices take 20 numbers or 80 bytes.
   */
  constructor(context3D: Context3D, numVertices: int, data32PerVertex: int, bufferUsage: string) {
    this.__wVBO = strict(context3D, Context3D)!.__wctx3D.createVertexBuffer(
      numVertices | 0,
      data32PerVertex | 0,
      Context3DBufferUsage.toNative(bufferUsage),
    );
  }

  uploadFromVector(data: Vector<number>, startVertex: int, numVertices: int): void {
    this.__wVBO.uploadFromVector(strict(data, VectorNumber), startVertex | 0, numVertices | 0);
  }

  /**
   * `byteArrayOffset` is in bytes while the other two count vertices, so they cannot be added
   * without scaling.
   */
  uploadFromByteArray(data: ByteArray, byteArrayOffset: int, startVertex: int, numVertices: int): void {
    this.__wVBO.uploadFromByteArray(strict(data, ByteArray)!, byteArrayOffset | 0, startVertex | 0, numVertices | 0);
  }

  dispose(): void {
    this.__wVBO.dispose();
  }

  /** @internal */
  __native(): WVertexBuffer3D {
    return this.__wVBO;
  }
}
