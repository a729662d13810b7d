import { Rectangle } from '../../core/geom/Rectangle';
import { WContext3DMipFilter, WContext3DTextureFilter, WContext3DWrapMode } from '../../gpu/constants';
import type { WContext3D } from '../../gpu/WContext3D';
import type { WProgram3D } from '../../gpu/WProgram3D';
import type { WTextureBase } from '../../gpu/WTextureBase';
import type { BitmapData } from '../bitmap/BitmapData';
import { factorsOf } from '../blendModes';

const scissor = new Rectangle();

/** Remembers what the GPU was last set to, and sets only what changes. */
export class GPUState {
  /** The target bound: a bitmap's texture, or null for the screen. */
  target: WTextureBase | null | undefined = undefined;
  private program: WProgram3D | null = null;
  private blendMode: int = -1;
  /** Empty for none. */
  private readonly clip = new Rectangle();
  /** A change of target ends the GPU's scissor, whatever `clip` says. */
  private isClipSet = false;

  constructor(private readonly gpu: WContext3D) {}

  /** Null is the screen. False for a disposed bitmap. */
  setTarget(bitmap: BitmapData | null): boolean {
    const texture = bitmap && bitmap.__getTexture();
    if (bitmap && !texture) return false;
    if (texture === this.target) return true;
    this.target = texture;
    if (texture) this.gpu.setRenderToTexture(texture);
    else this.gpu.setRenderToBackBuffer();
    this.isClipSet = false;
    return true;
  }

  get targetWidth(): int {
    return this.target ? this.target.__width : this.gpu.backBufferWidth;
  }

  get targetHeight(): int {
    return this.target ? this.target.__height : this.gpu.backBufferHeight;
  }

  /** In pixels of the target; an empty rectangle ends clipping. */
  setClip(rect: Rectangle): void {
    if (this.isClipSet && this.clip.__equals(rect)) return;
    this.isClipSet = true;
    this.clip.__copyFrom(rect);
    if (rect.isEmpty()) {
      this.gpu.setScissorRectangle(null);
      return;
    }
    scissor.__copyFrom(rect);
    // Textures hold their top row first, and the GPU layer turns every scissor upside down.
    if (this.target) scissor.y = this.target.__height - rect.y - rect.height;
    this.gpu.setScissorRectangle(scissor);
  }

  setBlendMode(mode: int): void {
    if (mode === this.blendMode) return;
    this.blendMode = mode;
    this.gpu.setBlendFactorsSeparate(...factorsOf(mode));
  }

  setProgram(program: WProgram3D): void {
    if (program === this.program) return;
    this.program = program;
    this.gpu.setProgram(program);
  }

  setTexture(unit: int, texture: WTextureBase, smoothing: boolean): void {
    const filter = smoothing ? WContext3DTextureFilter.LINEAR : WContext3DTextureFilter.NEAREST;
    this.gpu.setSamplerStateAt(unit, WContext3DWrapMode.CLAMP, filter, WContext3DMipFilter.MIPNONE);
    this.gpu.setTextureAt(unit, texture);
  }
}
