/*
 * Makes a texture without smaller levels and fills it by passing uploads on to a
 * `WRectangleTexture`. The constructor creates that object and gives it to `__wrap`, so that the
 * base class can dispose of it, bind it and forward its event. Neither the constructor nor the
 * uploads take a level, which sets this class apart from `Texture`.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WRectangleTexture } from '../WRectangleTexture';
import { Context3DTextureFormat } from './constants';
import { Context3D } from './Context3D';
import { TextureBase } from './TextureBase';

/** A 2D texture of any size. */
export class RectangleTexture extends TextureBase {
  static {
    as3(this, 'flash.display3D.textures::RectangleTexture', {
      final: true,
      meta: [native('TextureRectangle3DObject', 'TextureRectangle3DClass', { construct: 'native' })],
    });
  }

  private readonly __wRectangleTexture: WRectangleTexture;

  constructor(context3D: Context3D, width: int, height: int, format: string, optimizeForRenderToTexture: boolean) {
    super(context3D);
    const { __wctx3D: context } = strict(context3D, Context3D)!;
    // An unknown format such as 'rgba' throws here, before a native texture is made.
    const nativeFormat = Context3DTextureFormat.toNative(format);
    this.__wRectangleTexture = this.__wrap(
      context.createRectangleTexture(width | 0, height | 0, nativeFormat, !!optimizeForRenderToTexture),
    );
  }

  uploadFromBitmapData(source: BitmapData): void {
    this.__wRectangleTexture.uploadFromBitmapData(strict(source, BitmapData));
  }

  /**
   * The length is not passed: the data must hold the whole picture from `byteArrayOffset` on.
   */
  uploadFromByteArray(data: ByteArray, byteArrayOffset: uint): void {
    this.__wRectangleTexture.uploadFromByteArray(strict(data, ByteArray)!, byteArrayOffset >>> 0);
  }
}
