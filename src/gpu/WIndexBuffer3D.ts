/** 16-bit indices of triangles. Each upload replaces the whole content. */
export abstract class WIndexBuffer3D {
  __numIndices: int = 0;

  abstract uploadFromTypedArray(data: Uint16Array | Int16Array | null): void;
  abstract dispose(): void;
}
