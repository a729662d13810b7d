import type { ByteArray } from '../../core/utils/ByteArray';
import { getNextPowerOfTwo } from '../../core/utils/getNextPowerOfTwo';
import { containerByBitmapData } from '../../display/stage/timelines';
import { WContext3D } from '../../gpu/WContext3D';
import { as3 } from '../../kernel/class';
import { Error } from '../../kernel/errors';
import { frame } from '../frame';
import { BitmapData } from './BitmapData';

/** The runtime's own bitmaps. Their kind decides how they are cloned, disposed and collected. */
export class SystemBitmapData extends BitmapData {
  static {
    as3(this, 'flash.__native.display::SystemBitmapData');
  }

  /** A bitmap of a movie's library: shared by its clones, never disposed; its texture goes while it is not on show. */
  static readonly SWF: int = 1;
  static readonly LOADER: int = 2;
  /** An embedded image: shared by its clones, never disposed. */
  static readonly EMBED: int = 3;
  /** A rasterised drawing. */
  static readonly VECTOR: int = 4;
  static readonly TEXT: int = 5;
  /** The cache of a display object. */
  static readonly DISPLAY: int = 6;
  static readonly FILTERS: int = 7;
  /** A scratch bitmap of the pool: `dispose` gives it back. */
  static readonly BUFFER: int = 8;
  /** Lives on the GPU alone, filled from the codec module's memory. */
  static readonly CPP_BUFFER: int = 9;

  /** Seconds after which an idle buffer leaves the pool. */
  static sUnusedTime: number = 5;
  /** @internal The buffers in the pool by texture size, the last one returned at the end. */
  static readonly sBufferCollection = new Map<int, SystemBitmapData[]>();

  /** @internal Library bitmaps: the image file they came from, to decode it again. */
  _encodedCache: ByteArray | null;
  /** @internal */
  _encodedAlphaCache: ByteArray | null;
  /** @internal Frames that a library bitmap may lie idle beyond what is usual. */
  _idleFramesMax: int;
  /** It was a clone of a library bitmap and has been written to since, so its own clones can't share it. */
  private _written: boolean;

  constructor(
    kind: int,
    width: int,
    height: int,
    transparent: boolean = true,
    fillColor: uint = 0xffffffff,
    fill: boolean = true,
  ) {
    super(width, height, transparent, fillColor, fill);
    this._type = kind;
    this._p2width = this.__textureSide(this._width);
    this._p2height = this.__textureSide(this._height);
    this._encodedCache = null;
    this._encodedAlphaCache = null;
    this._idleFramesMax = 0;
    this._written = false;
  }

  private get __shared(): boolean {
    return this._type === SystemBitmapData.SWF || this._type === SystemBitmapData.EMBED;
  }

  /**
   * @internal Most of what the GPU holds are pictures as large as the screen, of which powers of two would take twice the memory. So those
   * that only the runtime sees go in finer steps; few enough that one picture's texture often serves the next.
   */
  override __textureSide(length: number): number {
    const side = super.__textureSide(length);
    const isOwn = this._type === SystemBitmapData.VECTOR || this._type === SystemBitmapData.DISPLAY;
    return isOwn && side > SMALL_SIDE ? Math.ceil((8 * length) / side) * (side / 8) : side;
  }

  override clone(): BitmapData {
    const { _width, _height, _transparent } = this;
    const copy = new SystemBitmapData(this._type, _width, _height, _transparent, 0, false);
    return this.__shared && !this._written ? BitmapData.__clone__lazy(this, copy) : BitmapData.__clone(this, copy);
  }

  override dispose(): void {
    if (this._type === SystemBitmapData.BUFFER) SystemBitmapData.__pushBuffer(this);
    else if (!this.__shared) super.dispose();
  }

  override __consumeSources(): void {
    this._written ||= this._source !== null;
    super.__consumeSources();
  }

  override __allocPixels(): Uint8Array {
    if (this._type === SystemBitmapData.CPP_BUFFER) throw new Error("This type of buffer doesn't support local pixels");
    return super.__allocPixels();
  }

  override __textureCreated(): void {
    if (this._encoded) {
      this._encodedCache = this._encoded;
      this._encodedAlphaCache = this._encodedAlpha;
    }
    if (this._type !== SystemBitmapData.SWF || !this.__canRebuildTexture()) return;
    containerByBitmapData(this)?.__addActiveBitmapData(this);
  }

  override __changed(): void {
    super.__changed();
    this._encodedCache = this._encodedAlphaCache = null;
  }

  private __canRebuildTexture(): boolean {
    return this._encodedCache !== null || (this._pixels !== null && !this._dirtyPixels);
  }

  /** @internal Drops the texture of a library bitmap that can be made again. */
  __gc(idleFrames: int = 0): void {
    if (this._type !== SystemBitmapData.SWF || !this._texture || !this.__canRebuildTexture()) return;
    this.__disposeTexture();
    this.__recall();
  }

  override __recall(): void {
    if (!this._encodedCache) return super.__recall();
    this._dirtyTexture = false;
    this._dirtyPixels = true;
    this._encoded = this._encodedCache;
    this._encodedAlpha = this._encodedAlphaCache;
    this._encodedCache = this._encodedAlphaCache = null;
  }

  override get __isDrawnAgain(): boolean {
    return this._type >= SystemBitmapData.VECTOR;
  }

  /** @internal Only the shape that has just been rasterised shows the result. In battles some shape is, in most frames. */
  override __tellChange(): void {
    if (this._type === SystemBitmapData.VECTOR) this._version++;
    else super.__tellChange();
  }

  /** @internal Called once a frame. */
  static __finish(): void {}

  /**
   * @internal A scratch bitmap for one use, which `dispose` ends. Its sides are powers of two; `_systemWidth` and
   * `_systemHeight` hold the size asked for. Without `clean` it may show what its last user left.
   */
  static __popBuffer(width: number, height: number, transparent: boolean, clean: boolean = true): SystemBitmapData {
    width = Math.min(width, WContext3D.sMaxTextureWidth);
    height = Math.min(height, WContext3D.sMaxTextureHeight);
    const p2width = getNextPowerOfTwo(width);
    const p2height = getNextPowerOfTwo(height);
    let buffer = SystemBitmapData.sBufferCollection.get(keyOf(p2width, p2height))?.pop();
    if (buffer) {
      buffer._transparent = transparent;
      if (buffer._texture) buffer._texture.__transparent = transparent;
      if (clean) buffer.__clean();
    } else buffer = new SystemBitmapData(SystemBitmapData.BUFFER, p2width, p2height, transparent, 0);
    buffer._systemWidth = width | 0;
    buffer._systemHeight = height | 0;
    return buffer;
  }

  /** @internal */
  static __pushBuffer(bitmap: SystemBitmapData): void {
    if (bitmap._type !== SystemBitmapData.BUFFER) return;
    const key = keyOf(bitmap._width, bitmap._height);
    const buffers = SystemBitmapData.sBufferCollection.get(key);
    if (!buffers) SystemBitmapData.sBufferCollection.set(key, [bitmap]);
    else if (!buffers.includes(bitmap)) buffers.push(bitmap);
  }

  /** @internal Releases the buffers that nobody asked for lately. */
  static __clearUnused(): void {
    const oldest = frame.number - SystemBitmapData.sUnusedTime * frame.rate;
    for (const buffers of SystemBitmapData.sBufferCollection.values())
      for (let i = buffers.length - 1; i >= 0; i--) {
        const buffer = buffers[i]!;
        // One whose texture was never needed holds no memory worth freeing.
        if (buffer._requestedInFrame < 0 || buffer._requestedInFrame >= oldest) continue;
        buffers.splice(i, 1);
        BitmapData.prototype.dispose.call(buffer);
      }
  }
}

/** Up to here a texture's side is always a power of two. */
const SMALL_SIDE = 256;

const keyOf = (p2width: int, p2height: int): int => (p2width << 16) | p2height;
