/** What every texture has. */
export abstract class WTextureBase {
  /** Bytes of texture storage counted at this moment, and the most there ever were. */
  static __vramUsed: int = 0;
  static __vramUsedMax: int = 0;

  /** Size of level 0 in pixels; 0 for cube and video textures. */
  __width: int = 0;
  __height: int = 0;
  /** The storage of level 0 exists. */
  __inited: boolean = false;
  /** For the owner: whether the content has transparent pixels. */
  __transparent: boolean = false;
  __optimizeForRenderToTexture: boolean = false;
  __streamingLevels: int = 0;
  /** The frame in which the texture was last made, filled or bound. */
  __lastFrame: int = 0;
  /** The bitmap that owns the texture. */
  __parent: object | null = null;

  /** Allocates the storage of level 0 if there is none yet. */
  abstract init(): void;
  abstract dispose(): void;
  /** Writes a rectangle of RGBA pixels, row 0 being the top; a width or height of -1 stands for the whole level. */
  abstract fragmentUploadFromTypedArray(
    data: Uint8Array | null,
    x?: int,
    y?: int,
    width?: int,
    height?: int,
    level?: int,
    premultiply?: boolean,
  ): void;
  /** The same from the codec module's memory. */
  abstract fragmentUploadFromCPPMemory(
    pointer: int,
    size: int,
    x?: int,
    y?: int,
    width?: int,
    height?: int,
    level?: int,
    premultiply?: boolean,
  ): void;
}
