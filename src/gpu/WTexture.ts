import type { ByteArray } from '../core/utils/ByteArray';
import { Event } from '../events/Event';
import { as3 } from '../kernel/class';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { scheduler } from '../kernel/scheduler';
import { isATF, uploadATF } from './atf';
import { pixelsFor, type PixelSource } from './bitmaps';
import { viewOf } from './sources';
import type { WContext3D } from './WContext3D';
import { WTextureBase } from './WTextureBase';

/** A 2D texture. Its storage is made by the first upload, or by `init`. */
export abstract class WTexture extends WTextureBase {
  static {
    as3(this, 'flash.__native.renderer3D.textures::WTexture');
  }

  /** A page element was uploaded: the texture cache refuses such textures. */
  __fromDOMElement: boolean = false;
  /** Bit n: level n has storage. */
  protected __levels: int = 0;

  constructor(
    context: WContext3D,
    width: int,
    height: int,
    optimizeForRenderToTexture: boolean,
    streamingLevels: int = 0,
  ) {
    super(context, context.__gl.TEXTURE_2D);
    this.__width = width;
    this.__height = height;
    this.__optimizeForRenderToTexture = optimizeForRenderToTexture;
    this.__streamingLevels = streamingLevels;
    this.__touch();
  }

  init(): void {
    if (this.__inited) return;
    this.__defineLevel(0, this.__width, this.__height, null);
    this.vramUpdtate();
    this.__inited = true;
  }

  /** Gives a level storage where it has none, and its content unless that is null. */
  protected abstract __defineLevel(level: int, width: int, height: int, data: Uint8Array | null): void;

  getGLTexture(): WebGLTexture | null {
    this.__touch();
    return this.__textureID;
  }

  protected __touch(): void {
    this.usedInFrame(this.__wctx3D.getFrameNumber());
  }

  /** Makes RGBA pixels the content of a level. */
  uploadFromTypedArray(data: Uint8Array | null, level: int = 0): void {
    this.init();
    const width = this.__width >> level;
    const height = this.__height >> level;
    if (!data || (!width && !height)) return;
    this.__defineLevel(level, width || 1, height || 1, data);
    this.__uploaded(level);
  }

  fragmentUploadFromTypedArray(
    data: Uint8Array | null,
    x: int = 0,
    y: int = 0,
    width: int = -1,
    height: int = -1,
    level: int = 0,
    premultiply: boolean = false,
  ): void {
    this.init();
    if (!data || (width === 0 && height === 0)) return;
    if (!((this.__levels >> level) & 1))
      this.__defineLevel(level, this.__width >> level || 1, this.__height >> level || 1, null);
    super.fragmentUploadFromTypedArray(data, x, y, width, height, level, premultiply);
    this.__uploaded(level);
  }

  uploadFromBitmapData(bitmap: PixelSource | null, level: int = 0): void {
    const width = this.__width >> level;
    const height = this.__height >> level;
    if (!bitmap || (!width && !height)) return;
    this.uploadFromTypedArray(pixelsFor(bitmap, width || 1, height || 1), level);
  }

  uploadFromByteArray(bytes: ByteArray, byteOffset: int, level: int = 0): void {
    this.uploadFromTypedArray(viewOf(Uint8Array, bytes, byteOffset), level);
  }

  uploadFromCppMemory(pointer: int, size: int, level: int = 0): void {
    this.uploadFromTypedArray(ModuleCPP.HEAPU8.subarray(pointer, pointer + size), level);
  }

  /**
   * Makes a canvas or image the content of level 0. An element of another size is resized, which clears a canvas. Where
   * this is the texture's first upload, the element brings the storage.
   */
  uploadFromElement(element: HTMLCanvasElement | HTMLImageElement): void {
    const { __gl: gl, __textureTarget: target } = this;
    if (!this.__width && !this.__height) return;
    const width = this.__width || 1;
    const height = this.__height || 1;
    if (element.width !== width || element.height !== height) {
      element.width = width;
      element.height = height;
    }
    this.__fromDOMElement = true;
    if (this.__inited) return this.__uploadPart(element, 0, 0);
    const bound = this.__bind(true);
    gl.texImage2D(target, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, element);
    gl.bindTexture(target, bound);
    this.vramUpdtate();
    this.__inited = true;
    this.__levels |= 1;
    this.__uploaded(0);
  }

  /** @internal Puts a canvas or image into level 0, which has storage, with its upper left corner at (x, y). */
  __uploadPart(element: HTMLCanvasElement | HTMLImageElement, x: int, y: int): void {
    const { __gl: gl, __textureTarget: target } = this;
    const bound = this.__bind(true);
    gl.texSubImage2D(target, 0, x, y, gl.RGBA, gl.UNSIGNED_BYTE, element);
    gl.bindTexture(target, bound);
    this.__uploaded(0);
  }

  /** Uploads compressed texture data; other data is ignored. `async`: `TEXTURE_READY` follows. */
  uploadCompressedTextureFromByteArray(bytes: ByteArray, byteOffset: int, async: boolean = false): void {
    if (isATF(bytes, byteOffset)) uploadATF(this, bytes, byteOffset);
    this.init();
    if (async) scheduler.setTimeout(() => this.dispatchEvent(new Event(Event.TEXTURE_READY)), 1);
    this.__touch();
  }

  /** @internal Makes compressed blocks the content of a level. */
  __uploadCompressedData(data: Uint8Array, level: int, format: GLenum): void {
    const { __gl: gl, __textureTarget: target } = this;
    this.__format = format;
    const bound = this.__bind(true);
    gl.compressedTexImage2D(target, level, format, this.__width >> level, this.__height >> level, 0, data);
    gl.bindTexture(target, bound);
    if (!this.__inited) this.vramUpdtate();
    this.__inited = true;
    this.__levels |= 1 << level;
    this.__mipmapped = true;
    this.__touch();
  }

  /** Mipmaps that were made from level 0 are out of date when it changes; ones that somebody uploads are in order. */
  private __uploaded(level: int): void {
    this.__mipmapped = level > 0;
    this.__touch();
  }
}

export abstract class WGLTexture extends WTexture {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.textures::WGLTexture');
  }
}

/**
 * Storage is immutable. The 2D renderer's textures have one level; a context for 3D content reserves them all, since storage
 * cannot grow.
 */
export class WGL20Texture extends WGLTexture {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl20.textures::WGL20Texture');
  }

  protected __defineLevel(level: int, width: int, height: int, data: Uint8Array | null): void {
    const { __gl: gl, __textureTarget: target } = this;
    const bound = this.__bind(false);
    if (!this.__levels) {
      const levels = this.__wctx3D.__optimizeUniforms ? 1 : 32 - Math.clz32(Math.max(this.__width, this.__height));
      gl.texStorage2D(target, levels, gl.RGBA8, this.__width, this.__height);
      this.__levels = (1 << levels) - 1;
    }
    if (data) gl.texSubImage2D(target, level, 0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, data);
    gl.bindTexture(target, bound);
  }

  /** Immutable storage can't become compressed: a new texture object takes the old one's place. */
  __uploadCompressedData(data: Uint8Array, level: int, format: GLenum): void {
    if (this.__inited && this.__format === this.__gl.RGBA) {
      this.__gl.deleteTexture(this.__textureID);
      this.__textureID = this.__gl.createTexture();
      this.__wctx3D.__textureReplaced(this);
    }
    super.__uploadCompressedData(data, level, format);
  }
}

export class WGL10Texture extends WGLTexture {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl10.textures::WGL10Texture');
  }

  protected __defineLevel(level: int, width: int, height: int, data: Uint8Array | null): void {
    const { __gl: gl, __textureTarget: target } = this;
    const bound = this.__bind(false);
    gl.texImage2D(target, level, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, data);
    gl.bindTexture(target, bound);
    this.__levels |= 1 << level;
  }
}
