import { IllegalOperationError } from '../core/errors/IllegalOperationError';
import {
  WContext3DBlendEquation,
  WContext3DBlendFactor,
  WContext3DCompareMode,
  WContext3DStencilAction,
  WContext3DTriangleFace,
} from './constants';
import { Setting, WContext3DStateCache } from './WContext3DStateCache';

export type Factor = WContext3DBlendFactor | 0 | null;
export type Equation = WContext3DBlendEquation | 0 | null;

const members = (enumeration: object): ReadonlySet<unknown> => new Set(Object.values(enumeration));
const blendFactors = members(WContext3DBlendFactor);
const compareModes = members(WContext3DCompareMode);
const stencilActions = members(WContext3DStencilAction);
const triangleFaces = members(WContext3DTriangleFace);

const { FRONT, BACK } = WContext3DTriangleFace;

/** The part of the context that says which pixels of a triangle are written, and how. */
export abstract class ContextState {
  readonly __stateCache = new WContext3DStateCache();
  protected __backBufferEnableDepthAndStencil: boolean = true;
  private __stencilCompareMode: WContext3DCompareMode = WContext3DCompareMode.ALWAYS;
  private __stencilRef: int = 0;
  private __stencilReadMask: int = 255;

  /** On version 1 only what WebGL 1 has. */
  constructor(readonly __gl: WebGL2RenderingContext) {}

  /** WebGL's value of an equation; 0 for none, which leaves the equation in force. */
  protected abstract __getGLBlendEquation(equation: Equation): GLenum;

  protected __switch(capability: GLenum, on: boolean): void {
    if (on) this.__gl.enable(capability);
    else this.__gl.disable(capability);
  }

  setColorMask(red: boolean, green: boolean, blue: boolean, alpha: boolean): void {
    if (this.__stateCache.updateSetting(Setting.ColorMask, +red, +green, +blue, +alpha))
      this.__gl.colorMask(red, green, blue, alpha);
  }

  setBlendFactors(source: Factor, destination: Factor, equation: Equation = WContext3DBlendEquation.ADD): void {
    this.setBlendFactorsSeparate(source, destination, equation, 0, 0, 0);
  }

  /** Null for source or destination: no blending. Null or 0 for the alpha values: as for the colours. */
  setBlendFactorsSeparate(
    source: Factor,
    destination: Factor,
    equation: Equation,
    sourceAlpha: Factor,
    destinationAlpha: Factor,
    equationAlpha: Equation,
  ): void {
    const cache = this.__stateCache;
    let changed = cache.updateBlendSrcFactor(source);
    changed = cache.updateBlendDestFactor(destination) || changed;
    changed = cache.updateBlendEquation(equation) || changed;
    changed = cache.updateBlendSrcFactorAlpha(sourceAlpha) || changed;
    changed = cache.updateBlendDestFactorAlpha(destinationAlpha) || changed;
    changed = cache.updateBlendEquationAlpha(equationAlpha) || changed;
    if (!changed) return;
    try {
      this.__updateBlend();
    } catch (refused) {
      // NaN equals nothing: the same values must be refused again.
      cache._equation = NaN as Equation;
      throw refused;
    }
  }

  private __updateBlend(): void {
    const gl = this.__gl;
    const cache = this.__stateCache;
    if (cache._srcBlendFactor === null || cache._destBlendFactor === null) return gl.disable(gl.BLEND);
    const equation = this.__getGLBlendEquation(cache._equation);
    const equationAlpha = cache._equationAlpha ? this.__getGLBlendEquation(cache._equationAlpha) : 0;
    if (equation && equationAlpha) gl.blendEquationSeparate(equation, equationAlpha);
    else if (equation) gl.blendEquation(equation);
    const source = glBlendFactor(cache._srcBlendFactor);
    const destination = glBlendFactor(cache._destBlendFactor);
    const separate = cache._srcBlendFactorAlpha && cache._destBlendFactorAlpha;
    const sourceAlpha = separate ? glBlendFactor(cache._srcBlendFactorAlpha) : source;
    const destinationAlpha = separate ? glBlendFactor(cache._destBlendFactorAlpha) : destination;
    gl.enable(gl.BLEND);
    if (separate) gl.blendFuncSeparate(source, destination, sourceAlpha, destinationAlpha);
    else gl.blendFunc(source, destination);
  }

  setDepthTest(write: boolean, compare: WContext3DCompareMode): void {
    const gl = this.__gl;
    const enabled = this.__backBufferEnableDepthAndStencil;
    if (this.__stateCache.updateDepthTestEnabled(enabled)) this.__switch(gl.DEPTH_TEST, enabled);
    if (this.__stateCache.updateDepthTestMask(write)) gl.depthMask(write);
    if (!compareModes.has(compare)) throw new IllegalOperationError();
    if (this.__stateCache.updateDepthCompareMode(compare)) gl.depthFunc(compare);
  }

  /** The sides that are not drawn. The interface's front faces are WebGL's back faces. */
  setCulling(face: WContext3DTriangleFace): void {
    const gl = this.__gl;
    if (!triangleFaces.has(face)) throw new IllegalOperationError();
    if (!this.__stateCache.updateCullingMode(face)) return;
    if (face === WContext3DTriangleFace.NONE) return gl.disable(gl.CULL_FACE);
    gl.enable(gl.CULL_FACE);
    gl.cullFace(face === FRONT ? gl.BACK : face === BACK ? gl.FRONT : gl.FRONT_AND_BACK);
  }

  /** The actions hold for both faces. */
  setStencilActions(
    face: WContext3DTriangleFace = WContext3DTriangleFace.FRONT_AND_BACK,
    compare: WContext3DCompareMode = WContext3DCompareMode.ALWAYS,
    pass: WContext3DStencilAction = WContext3DStencilAction.KEEP,
    stencilFail: WContext3DStencilAction = WContext3DStencilAction.KEEP,
    depthFail: WContext3DStencilAction = WContext3DStencilAction.KEEP,
  ): void {
    this.__stencilCompareMode = compare;
    const failed = glStencilAction(stencilFail);
    const covered = glStencilAction(depthFail);
    const passed = glStencilAction(pass);
    if (this.__stateCache.updateSetting(Setting.StencilActions, failed, covered, passed))
      this.__gl.stencilOp(failed, covered, passed);
    this.__updateStencilFunction();
  }

  setStencilReferenceValue(reference: int, readMask: int = 255, writeMask: int = 255): void {
    this.__stencilRef = reference | 0;
    this.__stencilReadMask = readMask | 0;
    this.__updateStencilFunction();
    if (this.__stateCache.updateSetting(Setting.StencilMask, writeMask)) this.__gl.stencilMask(writeMask);
  }

  private __updateStencilFunction(): void {
    const compare = compareModes.has(this.__stencilCompareMode)
      ? this.__stencilCompareMode
      : WContext3DCompareMode.EQUAL;
    const { __stencilRef: reference, __stencilReadMask: mask } = this;
    if (this.__stateCache.updateSetting(Setting.StencilFunction, compare, reference, mask))
      this.__gl.stencilFunc(compare, reference, mask);
  }
}

function glBlendFactor(factor: Factor): GLenum {
  if (!blendFactors.has(factor)) throw new IllegalOperationError();
  return factor === WContext3DBlendFactor.ZERO ? 0 : factor!;
}

const glStencilAction = (action: WContext3DStencilAction): GLenum =>
  stencilActions.has(action) ? action : WContext3DStencilAction.KEEP;
