import { as3 } from '../kernel/class';
import type { WContext3DTextureFormat } from './constants';
import type { WContext3D } from './WContext3D';
import type { WTexture } from './WTexture';
import { WTextureBase } from './WTextureBase';

/** What all textures together are to take at most. Cheap phones end pages that take much more. */
export const TEXTURE_BUDGET = 128 << 20;

/**
 * So much may lie idle in any case. A drawing that changes in each frame gives its texture up and asks for another one: making that anew each
 * time would save nothing.
 */
const ALWAYS_IDLE = 8 << 20;

/** To paint such a picture anew takes longer than to make another texture. So it stays, in case it is wanted again, until room is needed. */
const LARGE = 1 << 20;

const bytesOf = (texture: WTexture): int => 4 * texture.__width * texture.__height;

/**
 * Keeps 2D textures that their owners have given up for the next one that asks for the same size. Nothing that was used in a
 * frame is handed out again in that frame.
 */
export class WTextureCache {
  static {
    as3(this, 'flash.__native.renderer3D.textures::WTextureCache');
  }

  /** Width << 16 | height → textures, in no order. */
  private readonly __textureCollection = new Map<int, WTexture[]>();
  private __vramUsed: int = 0;
  readonly __vramUsedMax: int = TEXTURE_BUDGET;
  /** Seconds after which a texture that nobody asks for may go. */
  readonly __unusedTime: number = 5;

  constructor(private readonly __wctx3D: WContext3D) {}

  /** Bytes held. */
  vramUsed(): int {
    return this.__vramUsed;
  }

  /** False for a texture that is still its owner's to dispose: one with the content of a page element. */
  pushTexture(texture: WTexture): boolean {
    if (texture.__fromDOMElement) return false;
    const key = (texture.__width << 16) | texture.__height;
    let textures = this.__textureCollection.get(key);
    if (!textures) this.__textureCollection.set(key, (textures = []));
    if (textures.includes(texture)) return true;
    textures.push(texture);
    this.__vramUsed += bytesOf(texture);
    if (this.__vramUsed > this.__vramUsedMax) this.clearUnused();
    this.makeRoom(0);
    return true;
  }

  popTexture(
    width: int,
    height: int,
    format: WContext3DTextureFormat,
    optimizeForRenderToTexture: boolean,
    streamingLevels: int = 0,
  ): WTexture | null {
    const textures = this.__textureCollection.get((width << 16) | height);
    if (!textures) return null;
    const frame = this.__wctx3D.getFrameNumber();
    for (let i = 0; i < textures.length; i++) {
      const texture = textures[i]!;
      if (
        texture.__lastFrame < frame &&
        !(texture.__picture && bytesOf(texture) >= LARGE) &&
        texture.__optimizeForRenderToTexture === optimizeForRenderToTexture &&
        texture.__streamingLevels === streamingLevels
      )
        return this.take(textures, i);
    }
    return null;
  }

  /** Hands out this very texture, which shows what it did when it came. False when it is no longer here. */
  reclaimTexture(texture: WTexture): boolean {
    const textures = this.__textureCollection.get((texture.__width << 16) | texture.__height);
    const index = textures?.indexOf(texture) ?? -1;
    if (index >= 0) this.take(textures!, index);
    return index >= 0;
  }

  /**
   * Before a texture of so many bytes is made: disposes those that have been idle for longest, until all textures together, in use or
   * not, keep to the budget, or hardly any is idle.
   */
  makeRoom(bytes: int): void {
    while (this.__vramUsed > ALWAYS_IDLE && WTextureBase.__vramUsed + bytes > TEXTURE_BUDGET) {
      let oldest: WTexture | null = null;
      for (const textures of this.__textureCollection.values())
        for (const texture of textures) if (!oldest || texture.__lastFrame < oldest.__lastFrame) oldest = texture;
      this.reclaimTexture(oldest!);
      oldest!.dispose();
    }
  }

  /** Disposes textures that have been idle for long, smallest width first, until half the budget is free. */
  clearUnused(): void {
    const threshold = this.__wctx3D.getFrameNumber() - this.__unusedTime * this.__wctx3D.getFrameRate();
    const sizes = [...this.__textureCollection].sort(([a], [b]) => a - b);
    for (const [, textures] of sizes) {
      for (let i = 0; i < textures.length;) {
        if (!(textures[i]!.__lastFrame < threshold)) {
          i++;
          continue;
        }
        this.take(textures, i).dispose();
        if (this.__vramUsed < this.__vramUsedMax / 2) return;
      }
    }
  }

  /** The last texture fills the gap. */
  private take(textures: WTexture[], index: int): WTexture {
    const texture = textures[index]!;
    const last = textures.pop()!;
    if (index < textures.length) textures[index] = last;
    this.__vramUsed -= bytesOf(texture);
    return texture;
  }
}
