/** 32-bit values for a number of vertices. Each upload replaces the whole content. */
export abstract class WVertexBuffer3D {
  __numVertices: int = 0;
  /** 32-bit values a vertex. */
  __vertexSize: int = 0;
  /** Bytes a vertex. */
  __stride: int = 0;

  abstract uploadFromTypedArray(data: Float32Array | null): void;
  abstract dispose(): void;
}
