import { as3 } from '../kernel/class';
import { Error } from '../kernel/errors';
import { WContext3DMipFilter, WContext3DTextureFilter, WContext3DWrapMode } from './constants';

/** Of the extension for anisotropic filtering. */
export const TEXTURE_MAX_ANISOTROPY_EXT = 0x84fe;

const REPEAT = 0x2901;
const CLAMP_TO_EDGE = 0x812f;
const NEAREST = 0x2600;
const LINEAR = 0x2601;
const NEAREST_MIPMAP_NEAREST = 0x2700;
const NEAREST_MIPMAP_LINEAR = 0x2702;

/** WebGL's wrap mode of each direction. */
export const wraps: Readonly<Record<int, readonly [s: int, t: int]>> = {
  [WContext3DWrapMode.CLAMP]: [CLAMP_TO_EDGE, CLAMP_TO_EDGE],
  [WContext3DWrapMode.CLAMP_U_REPEAT_V]: [CLAMP_TO_EDGE, REPEAT],
  [WContext3DWrapMode.REPEAT]: [REPEAT, REPEAT],
  [WContext3DWrapMode.REPEAT_U_CLAMP_V]: [REPEAT, CLAMP_TO_EDGE],
};

/** WebGL's filter for reduced sampling without smoothing; the next higher number is the one with smoothing. */
export const minFilters: Readonly<Record<int, int>> = {
  [WContext3DMipFilter.MIPNONE]: NEAREST,
  [WContext3DMipFilter.MIPNEAREST]: NEAREST_MIPMAP_NEAREST,
  [WContext3DMipFilter.MIPLINEAR]: NEAREST_MIPMAP_LINEAR,
};

/** The anisotropy that a filter asks for. */
export const anisotropies: Readonly<Record<int, int>> = {
  [WContext3DTextureFilter.NEAREST]: 1,
  [WContext3DTextureFilter.LINEAR]: 1,
  [WContext3DTextureFilter.ANISOTROPIC2X]: 2,
  [WContext3DTextureFilter.ANISOTROPIC4X]: 4,
  [WContext3DTextureFilter.ANISOTROPIC8X]: 8,
  [WContext3DTextureFilter.ANISOTROPIC16X]: 16,
};

/** How a texture unit reads its texture. */
export abstract class WSamplerState {
  static {
    as3(this, 'flash.__native.renderer3D.state::WSamplerState');
  }

  /** `maxAnisotropy`: what the device can do, 0 for nothing. */
  abstract set(wrap: int, filter: int, mipFilter: int, maxAnisotropy: int): void;
  /** Takes another state over, unless that says that the unit's own counts. */
  abstract copyFrom(other: WSamplerState | null | undefined): void;
  abstract equals(other: WSamplerState | null | undefined): boolean;
}

/** WebGL 2: the values as the context received them; `WGL20Samplers` has a sampler object for each combination. */
export class WGL20SamplerState extends WSamplerState {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl20.state::WGL20SamplerState');
  }

  constructor(
    public __filter: int = WContext3DTextureFilter.LINEAR,
    public __mipFilter: int = WContext3DMipFilter.MIPNONE,
    public __wrapMode: int = WContext3DWrapMode.CLAMP,
    readonly __ignoreSampler: boolean = false,
  ) {
    super();
  }

  set(wrap: int, filter: int, mipFilter: int): void {
    this.__wrapMode = wrap;
    this.__filter = filter;
    this.__mipFilter = mipFilter;
  }

  copyFrom(other: WGL20SamplerState | null | undefined): void {
    if (!other || other.__ignoreSampler) return;
    this.set(other.__wrapMode | 0, other.__filter | 0, other.__mipFilter | 0);
  }

  equals(other: WGL20SamplerState | null | undefined): boolean {
    return !!other && this.__getHash() === other.__getHash();
  }

  __getHash(): int {
    return (this.__filter << 8) | (this.__mipFilter << 4) | this.__wrapMode;
  }
}

/** WebGL 1: WebGL's own values, which go into the parameters of each texture. */
export class WGL10SamplerState extends WSamplerState {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl10.state::WGL10SamplerState');
  }

  constructor(
    public minFilter: int = LINEAR,
    public magFilter: int = LINEAR,
    public wrapModeS: int = CLAMP_TO_EDGE,
    public wrapModeT: int = CLAMP_TO_EDGE,
    public lodBias: number = 0,
    public maxAniso: number = 0,
    readonly ignoreSampler: boolean = false,
    public centroid: boolean = false,
  ) {
    super();
  }

  /** The texture must have mipmaps. */
  get mipmapped(): boolean {
    return this.minFilter >= NEAREST_MIPMAP_NEAREST;
  }

  set(wrap: int, filter: int, mipFilter: int, maxAnisotropy: int): void {
    const modes = wraps[wrap];
    if (!modes) throw new Error('wrap bad enum');
    this.wrapModeS = modes[0];
    this.wrapModeT = modes[1];
    const anisotropy = anisotropies[filter];
    if (!anisotropy) throw new Error('filter bad enum');
    // An anisotropic filter leaves it open how enlarged pixels look.
    if (anisotropy === 1) this.magFilter = NEAREST + filter;
    if (maxAnisotropy) this.maxAniso = Math.min(anisotropy, maxAnisotropy);
    const minFilter = minFilters[mipFilter];
    if (!minFilter) throw new Error('mipfiter bad enum');
    this.minFilter = minFilter + (filter === WContext3DTextureFilter.NEAREST ? 0 : 1);
  }

  copyFrom(other: WGL10SamplerState | null | undefined): void {
    if (!other || other.ignoreSampler) return;
    this.minFilter = other.minFilter;
    this.magFilter = other.magFilter;
    this.wrapModeS = other.wrapModeS;
    this.wrapModeT = other.wrapModeT;
    this.lodBias = other.lodBias;
    this.maxAniso = other.maxAniso;
    this.centroid = other.centroid;
  }

  equals(other: WGL10SamplerState | null | undefined): boolean {
    return (
      !!other &&
      this.minFilter === other.minFilter &&
      this.magFilter === other.magFilter &&
      this.wrapModeS === other.wrapModeS &&
      this.wrapModeT === other.wrapModeT &&
      this.lodBias === other.lodBias &&
      this.maxAniso === other.maxAniso
    );
  }
}
