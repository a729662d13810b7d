/*
 * Makes a cube texture and fills its sides by passing each call on to a `WCubeTexture`. The
 * constructor creates that object and hands it to `__wrap` of the base class, which then covers
 * disposal, binding and the ready event. Uploads use the field here, which refers to the same
 * object under its precise type.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WCubeTexture } from '../WCubeTexture';
import { Context3DTextureFormat } from './constants';
import { Context3D } from './Context3D';
import { TextureBase } from './TextureBase';

/** Six square pictures around a point: +X, −X, +Y, −Y, +Z, −Z. */
export class CubeTexture extends TextureBase {
  static {
    as3(this, 'flash.display3D.textures::CubeTexture', {
      final: true,
      meta: [native('TextureCube3DObject', 'TextureCube3DClass', { construct: 'native' })],
    });
  }

  private readonly __wCubeTexture: WCubeTexture;

  constructor(
    context3D: Context3D,
    size: int,
    format: Context3DTextureFormat,
    optimizeForRenderToTexture: boolean,
    streamingLevels: int,
  ) {
    super(context3D);
    // Refuses anything but a `Context3D` before its native context is used.
    const { __wctx3D: context } = strict(context3D, Context3D)!;
    const nativeFormat = Context3DTextureFormat.toNative(format);
    this.__wCubeTexture = this.__wrap(
      context.createCubeTexture(size | 0, nativeFormat, !!optimizeForRenderToTexture, streamingLevels | 0),
    );
  }

  /**
   * A call names one side and one level, so a cube without smaller levels takes six calls.
   */
  uploadFromBitmapData(source: BitmapData, side: uint, miplevel: uint = 0): void {
    this.__wCubeTexture.uploadFromBitmapData(strict(source, BitmapData), side >>> 0, miplevel >>> 0);
  }

  uploadFromByteArray(data: ByteArray, byteArrayOffset: uint, side: uint, miplevel: uint = 0): void {
    this.__wCubeTexture.uploadFromByteArray(
      strict(data, ByteArray)!,
      byteArrayOffset >>> 0,
      side >>> 0,
      miplevel >>> 0,
    );
  }

  /**
   * Takes neither a side nor a level, unlike the two uploads above; nothing here picks them apart.
   */
  uploadCompressedTextureFromByteArray(data: ByteArray, byteArrayOffset: uint, async: boolean = false): void {
    this.__wCubeTexture.uploadCompressedTextureFromByteArray(strict(data, ByteArray)!, byteArrayOffset >>> 0, !!async);
  }
}
