import type { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { WContext3DBufferUsage } from './constants';
import { copyInto, viewOf } from './sources';
import type { WContext3D } from './WContext3D';

/** 32-bit values for a number of vertices. Each upload replaces the whole content. */
export class WVertexBuffer3D {
  static {
    as3(this, 'flash.__native.renderer3D.buffers::WVertexBuffer3D');
  }

  protected readonly __gl: WebGL2RenderingContext;
  readonly __id: WebGLBuffer | null;
  /** Bytes a vertex. */
  readonly __stride: int;

  /** `__vertexSize`: 32-bit values a vertex. */
  constructor(
    context: WContext3D,
    readonly __numVertices: int,
    readonly __vertexSize: int,
    private readonly __usage: WContext3DBufferUsage = WContext3DBufferUsage.STATIC_DRAW,
  ) {
    this.__gl = context.__gl;
    this.__id = this.__gl.createBuffer();
    this.__stride = 4 * __vertexSize;
  }

  uploadFromTypedArray(data: Float32Array | null): void {
    if (!data) return;
    const gl = this.__gl;
    gl.bindBuffer(gl.ARRAY_BUFFER, this.__id);
    gl.bufferData(gl.ARRAY_BUFFER, data, this.__usage);
  }

  /** Takes `numVertices` vertices of the source, from `startVertex` on. */
  uploadFromVector(values: ArrayLike<number> | null, startVertex: int, numVertices: int): void {
    if (!values) return;
    const data = new Float32Array(numVertices * this.__vertexSize);
    this.uploadFromTypedArray(copyInto(data, values, startVertex * this.__vertexSize));
  }

  uploadFromByteArray(bytes: ByteArray, byteOffset: int, startVertex: int, numVertices: int): void {
    const start = byteOffset + startVertex * this.__stride;
    this.uploadFromTypedArray(viewOf(Float32Array, bytes, start, numVertices * this.__vertexSize));
  }

  dispose(): void {
    this.__gl.deleteBuffer(this.__id);
  }
}

export class WGLVertexBuffer extends WVertexBuffer3D {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.buffers::WGLVertexBuffer');
  }
}

export class WGL20VertexBuffer extends WGLVertexBuffer {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl20.buffers::WGL20VertexBuffer');
  }

  /** Writes `length` values of the source, from `srcOffset` on; the rest of the buffer stays. */
  fragmentUploadFromTypedArray(dstByteOffset: int, source: Float32Array | null, srcOffset: int, length: int): void {
    if (!source) return;
    const gl = this.__gl;
    gl.bindBuffer(gl.ARRAY_BUFFER, this.__id);
    gl.bufferSubData(gl.ARRAY_BUFFER, dstByteOffset, source, srcOffset, length);
  }
}

export class WGL10VertexBuffer extends WGLVertexBuffer {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl10.buffers::WGL10VertexBuffer');
  }
}
