import { WTextureBase } from './WTextureBase';
import type { PixelSource } from './bitmaps';

/** A 2D texture. */
export abstract class WTexture extends WTextureBase {
  /** A page element was uploaded: the texture cache refuses such textures. */
  __fromDOMElement: boolean = false;

  /** Makes RGBA pixels, row 0 being the top, the content of a level. */
  abstract uploadFromTypedArray(data: Uint8Array | null, level?: int): void;
  abstract uploadFromBitmapData(bitmap: PixelSource | null, level?: int): void;
  abstract uploadFromCppMemory(pointer: int, size: int, level?: int): void;
  /** Makes a canvas or image of the texture's size its content. Only for a texture without storage (no `init` before). */
  abstract uploadFromElement(element: HTMLCanvasElement | HTMLImageElement): void;
}
