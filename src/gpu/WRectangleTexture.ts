/*
 * Keeps a single-level RGBA texture whose size is fixed at construction. Bitmaps and byte arrays
 * are converted to bytes and end in `uploadFromTypedArray`, which defines the whole level again on
 * each call.
 */
import type { ByteArray } from '../core/utils/ByteArray';
import { as3 } from '../kernel/class';
import { pixelsFor, type PixelSource } from './bitmaps';
import { viewOf } from './sources';
import { twins } from './twins';
import type { WContext3D } from './WContext3D';
import { WTextureBase } from './WTextureBase';

/** A texture of any size with one level, whose storage exists from the start. */
export class WRectangleTexture extends WTextureBase {
  static {
    as3(this, 'flash.__native.renderer3D.textures::WRectangleTexture');
  }

  constructor(context: WContext3D, width: int, height: int, optimizeForRenderToTexture: boolean) {
    super(context, context.__gl.TEXTURE_2D);
    this.__width = width;
    this.__height = height;
    this.__optimizeForRenderToTexture = optimizeForRenderToTexture;
    this.__mipmapped = true;
    // Has to follow the assignments of width and height, which the upload reads. Null allocates
    // the storage without any pixels.
    this.uploadFromTypedArray(null);
    this.vramUpdtate();
  }

  /** Makes RGBA pixels the content; without them it is unspecified. */
  uploadFromTypedArray(data: Uint8Array | null): void {
    const { __gl: gl, __textureTarget: target, __width: width, __height: height } = this;
    // Keeps what `__bind` returns and binds it again after the upload, so that the context's
    // record of bound textures need not change.
    const bound = this.__bind(false);
    gl.texImage2D(target, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, data);
    gl.bindTexture(target, bound);
  }

  uploadFromBitmapData(bitmap: PixelSource | null): void {
    const { __width: width, __height: height } = this;
    if (bitmap && (width || height)) this.uploadFromTypedArray(pixelsFor(bitmap, width || 1, height || 1));
  }

  uploadFromByteArray(bytes: ByteArray, byteOffset: int): void {
    // No length is passed. WebGL needs at least four bytes for each pixel from the offset on: 100
    // by 50 takes 20000.
    this.uploadFromTypedArray(viewOf(Uint8Array, bytes, byteOffset));
  }
}

export const [WGL20RectangleTexture, WGL10RectangleTexture] = twins(WRectangleTexture, 'textures', 'RectangleTexture');
