/*
 * Makes a 2D texture with optional smaller levels and passes uploads on to a `WTexture`. The
 * constructor creates that object through the context and gives it to `__wrap`, after which
 * disposal, binding and the ready event work through the base class. The field here is the same
 * object under its precise type.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import { as3 } from '../../kernel/class';
import { native } from '../../kernel/metaTags';
import { strict } from '../../kernel/types';
import { BitmapData } from '../../render2d/bitmap/BitmapData';
import type { WTexture } from '../WTexture';
import { Context3DTextureFormat } from './constants';
import { Context3D } from './Context3D';
import { TextureBase } from './TextureBase';

/** A 2D texture. */
export class Texture extends TextureBase {
  static {
    as3(this, 'flash.display3D.textures::Texture', {
      final: true,
      meta: [native('Texture3DObject', 'Texture3DClass', { construct: 'native' })],
    });
  }

  private readonly __wTexture: WTexture;

  constructor(
    context3D: Context3D,
    width: int,
    height: int,
    format: string,
    optimizeForRenderToTexture: boolean,
    streamingLevels: int,
  ) {
    super(context3D);
    const { __wctx3D: context } = strict(context3D, Context3D)!;
    // `__wrap` returns its argument, so one statement fills both the field of the base class and
    // this one.
    this.__wTexture = this.__wrap(
      context.createTexture(
        width | 0,
        height | 0,
        Context3DTextureFormat.toNative(format),
        !!optimizeForRenderToTexture,
        streamingLevels | 0,
      ),
    );
  }

  /**
   * Level 0 is the full picture and each further level halves the edges: for 256 × 128, level 1 is
   * 128 × 64 and level 2 is 64 × 32.
   */
  uploadFromBitmapData(source: BitmapData, miplevel: uint = 0): void {
    this.__wTexture.uploadFromBitmapData(strict(source, BitmapData), miplevel >>> 0);
  }

  uploadFromByteArray(data: ByteArray, byteArrayOffset: uint, miplevel: uint = 0): void {
    this.__wTexture.uploadFromByteArray(strict(data, ByteArray)!, byteArrayOffset >>> 0, miplevel >>> 0);
  }

  /** `async`: an event tells when the texture is ready. */
  uploadCompressedTextureFromByteArray(data: ByteArray, byteArrayOffset: uint, async: boolean = false): void {
    this.__wTexture.uploadCompressedTextureFromByteArray(strict(data, ByteArray)!, byteArrayOffset >>> 0, !!async);
  }
}
