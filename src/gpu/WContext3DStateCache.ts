/*
 * Remembers the last value offered for each piece of WebGL state and reports whether a new one
 * differs. Every `update` method goes through `offer`, which compares, stores and answers; methods
 * that take several values join the answers into one. Single values live in named fields, grouped
 * ones in flat arrays with a fixed stride. An answer of true has already changed the record, so
 * the caller must then make the matching WebGL call, or later equal offers will be dropped.
 */
import { as3 } from '../kernel/class';
import type {
  WContext3DBlendEquation,
  WContext3DBlendFactor,
  WContext3DCompareMode,
  WContext3DTriangleFace,
} from './constants';
import type { WIndexBuffer3D } from './WIndexBuffer3D';
import type { WProgram3D } from './WProgram3D';
import type { WVertexBuffer3D } from './WVertexBuffer3D';

type Factor = WContext3DBlendFactor | 0 | null;
type Equation = WContext3DBlendEquation | 0 | null;
/**
 * Leaves only field names, so that `offer` cannot overwrite a method. A new method whose name does
 * not start with `update` has to be excluded here too.
 */
type Slot = Exclude<keyof WContext3DStateCache, 'clearSettings' | `update${string}`>;

/** Calls of WebGL that set up to four numbers at once. */
export const enum Setting {
  Scissor,
  ColorMask,
  StencilActions,
  StencilFunction,
  StencilMask,
  ClearColor,
  ClearDepth,
  ClearStencil,
}

/**
 * What the context last asked of WebGL. It offers each value here first; the answer tells whether WebGL must be told.
 *
 * WebGL hears of changes only, which saves a phone most of the calls of a frame. With `disableCache` it hears everything:
 * for hunting a driver that forgets its state.
 */
export class WContext3DStateCache {
  static {
    as3(this, 'flash.__native.renderer3D.state::WContext3DStateCache');
  }

  static disableCache: boolean = false;

  _srcBlendFactor!: Factor;
  _destBlendFactor!: Factor;
  _equation!: Equation;
  _srcBlendFactorAlpha!: Factor;
  _destBlendFactorAlpha!: Factor;
  _equationAlpha!: Equation;
  _depthTestEnabled!: boolean | null;
  _depthTestMask!: boolean | null;
  _depthTestCompareMode!: WContext3DCompareMode | null;
  _stencilTestEnabled!: boolean | null;
  _scissorTestEnabled!: boolean | null;
  _cullingMode!: WContext3DTriangleFace | null;
  _program!: WProgram3D | null;
  _activeTexture!: int;
  _viewportOriginX!: int;
  _viewportOriginY!: int;
  _viewportWidth!: int;
  _viewportHeight!: int;
  _indexBuffer!: WIndexBuffer3D | null;
  /** By `Setting`: its numbers. */
  _settings!: unknown[];
  /** By attribute slot: buffer, offset and format. */
  _attributes!: unknown[];
  /** By texture unit: texture and sampler. */
  _textures!: unknown[];

  constructor() {
    this.clearSettings();
  }

  /** Forgets everything. */
  clearSettings(): void {
    this._srcBlendFactor = this._destBlendFactor = this._equation = 0;
    this._srcBlendFactorAlpha = this._destBlendFactorAlpha = this._equationAlpha = 0;
    this._depthTestEnabled = this._depthTestMask = this._depthTestCompareMode = null;
    this._stencilTestEnabled = this._scissorTestEnabled = null;
    this._cullingMode = this._program = this._indexBuffer = null;
    // No texture unit is negative, so the first unit offered, even 0, answers true.
    this._activeTexture = -1;
    this._viewportOriginX = this._viewportOriginY = this._viewportWidth = this._viewportHeight = -1;
    // An empty array reads as undefined, which equals neither a number nor null, so the first
    // offer to a slot answers true even for 0 or a null buffer.
    this._settings = [];
    this._attributes = [];
    this._textures = [];
  }

  updateBlendSrcFactor(factor: Factor): boolean {
    return offer(this, '_srcBlendFactor', factor);
  }

  updateBlendDestFactor(factor: Factor): boolean {
    return offer(this, '_destBlendFactor', factor);
  }

  updateBlendEquation(equation: Equation): boolean {
    return offer(this, '_equation', equation);
  }

  updateBlendSrcFactorAlpha(factor: Factor): boolean {
    return offer(this, '_srcBlendFactorAlpha', factor);
  }

  updateBlendDestFactorAlpha(factor: Factor): boolean {
    return offer(this, '_destBlendFactorAlpha', factor);
  }

  updateBlendEquationAlpha(equation: Equation): boolean {
    return offer(this, '_equationAlpha', equation);
  }

  updateDepthTestEnabled(enabled: boolean): boolean {
    return offer(this, '_depthTestEnabled', enabled);
  }

  updateDepthTestMask(mask: boolean): boolean {
    return offer(this, '_depthTestMask', mask);
  }

  updateDepthCompareMode(mode: WContext3DCompareMode): boolean {
    return offer(this, '_depthTestCompareMode', mode);
  }

  updateStencilTestEnabled(enabled: boolean): boolean {
    return offer(this, '_stencilTestEnabled', enabled);
  }

  updateScissorTestEnabled(enabled: boolean): boolean {
    return offer(this, '_scissorTestEnabled', enabled);
  }

  updateCullingMode(face: WContext3DTriangleFace): boolean {
    return offer(this, '_cullingMode', face);
  }

  /**
   * `WProgram3D` offers null after linking anew: the same object then stands for another WebGL
   * program, and its next offer has to answer true.
   */
  updateProgram3D(program: WProgram3D | null): boolean {
    return offer(this, '_program', program);
  }

  updateActiveTextureSample(unit: int): boolean {
    return offer(this, '_activeTexture', unit);
  }

  updateViewport(x: int, y: int, width: int, height: int): boolean {
    // All four are offered before the answers are joined, because `||` between the calls would
    // stop at the first change. Going from 0, 0, 100, 50 to 10, 0, 100, 60 must store both the 10
    // and the 60.
    const moved = offer(this, '_viewportOriginX', x);
    const lifted = offer(this, '_viewportOriginY', y);
    const widened = offer(this, '_viewportWidth', width);
    return offer(this, '_viewportHeight', height) || moved || lifted || widened;
  }

  updateSetting(setting: Setting, a: number, b: number = 0, c: number = 0, d: number = 0): boolean {
    const settings = this._settings;
    // Each setting owns four neighbouring entries: `StencilMask` is 4, so its numbers lie at 16 to
    // 19. Omitted numbers are stored as 0 and compare equal from then on. `offer` stands left of
    // `||` so that it runs even when a change is already known.
    let changed = offer(settings, 4 * setting, a);
    changed = offer(settings, 4 * setting + 1, b) || changed;
    changed = offer(settings, 4 * setting + 2, c) || changed;
    return offer(settings, 4 * setting + 3, d) || changed;
  }

  updateIndexBuffer(buffer: WIndexBuffer3D | null): boolean {
    return offer(this, '_indexBuffer', buffer);
  }

  updateVertexBuffer(slot: int, buffer: WVertexBuffer3D | null, offset: int, format: int): boolean {
    // Three entries for each slot: slot 2 uses 6, 7 and 8.
    const other = offer(this._attributes, 3 * slot, buffer);
    const moved = offer(this._attributes, 3 * slot + 1, offset);
    return offer(this._attributes, 3 * slot + 2, format) || other || moved;
  }

  updateTexture(unit: int, texture: WebGLTexture | null): boolean {
    // Textures take the even entries and samplers the odd ones: unit 3 uses 6 and 7.
    return offer(this._textures, 2 * unit, texture);
  }

  updateSampler(unit: int, sampler: WebGLSampler): boolean {
    return offer(this._textures, 2 * unit + 1, sampler);
  }
}

function offer<K extends Slot>(record: WContext3DStateCache, slot: K, value: WContext3DStateCache[K]): boolean;
function offer(record: unknown[], slot: int, value: unknown): boolean;
function offer(record: any, slot: string | int, value: unknown): boolean {
  // Objects compare by identity, so new content in the same buffer is no change. With
  // `disableCache` the value is still stored, which keeps the record current if the flag is turned
  // off again.
  if (record[slot] === value && !WContext3DStateCache.disableCache) return false;
  record[slot] = value;
  return true;
}
