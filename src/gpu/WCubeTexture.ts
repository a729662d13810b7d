import { IllegalOperationError } from '../core/errors/IllegalOperationError';
import type { ByteArray } from '../core/utils/ByteArray';
import { Event } from '../events/Event';
import { as3 } from '../kernel/class';
import { scheduler } from '../kernel/scheduler';
import { pixelsFor, type PixelSource } from './bitmaps';
import { viewOf } from './sources';
import { twins } from './twins';
import type { WContext3D } from './WContext3D';
import { WTextureBase } from './WTextureBase';

/** Six square faces: +X, −X, +Y, −Y, +Z, −Z. */
export class WCubeTexture extends WTextureBase {
  static {
    as3(this, 'flash.__native.renderer3D.textures::WCubeTexture');
  }

  /** Edge length of level 0. */
  readonly __size: int;
  /** Bit n: something was uploaded to side n. */
  __uploadedSides: int = 0;

  constructor(context: WContext3D, size: int, optimizeForRenderToTexture: boolean, streamingLevels: int = 0) {
    super(context, context.__gl.TEXTURE_CUBE_MAP);
    this.__size = size;
    this.__optimizeForRenderToTexture = optimizeForRenderToTexture;
    this.__streamingLevels = streamingLevels;
  }

  /** Sides that got nothing yet become empty: a cube can only be drawn into, or read, when it is complete. */
  init(): void {
    if (this.__inited) return;
    for (let side = 0; side < 6; side++)
      if (!((this.__uploadedSides >> side) & 1)) this.__define(side, 0, this.__size, null);
    super.init();
  }

  /** Makes RGBA pixels the content of a level of a side. */
  uploadFromTypedArray(data: Uint8Array | null, side: uint, level: int = 0): void {
    const size = this.__size >> level;
    if (!data || !size) return;
    if (!(side >= 0 && side < 6)) throw new IllegalOperationError();
    this.__define(side, level, size, data);
    this.__uploadedSides |= 1 << side;
    this.__mipmapped = level > 0;
  }

  private __define(side: int, level: int, size: int, data: Uint8Array | null): void {
    const gl = this.__gl;
    const bound = this.__bind(false);
    const face = gl.TEXTURE_CUBE_MAP_POSITIVE_X + side;
    gl.texImage2D(face, level, gl.RGBA, size, size, 0, gl.RGBA, gl.UNSIGNED_BYTE, data);
    gl.bindTexture(this.__textureTarget, bound);
  }

  uploadFromBitmapData(bitmap: PixelSource | null, side: uint, level: int = 0): void {
    const size = this.__size >> level;
    if (bitmap && size) this.uploadFromTypedArray(pixelsFor(bitmap, size, size), side, level);
  }

  uploadFromByteArray(bytes: ByteArray, byteOffset: int, side: uint, level: int = 0): void {
    this.uploadFromTypedArray(viewOf(Uint8Array, bytes, byteOffset), side, level);
  }

  /** Compressed cubes are not read; only the answer comes. */
  uploadCompressedTextureFromByteArray(bytes: ByteArray, byteOffset: int, async: boolean = false): void {
    if (async) scheduler.setTimeout(() => this.dispatchEvent(new Event(Event.TEXTURE_READY)), 1);
  }

  /** Sides are uploaded whole. */
  fragmentUploadFromTypedArray(): void {}
}

export const [WGL20CubeTexture, WGL10CubeTexture] = twins(WCubeTexture, 'textures', 'CubeTexture');
