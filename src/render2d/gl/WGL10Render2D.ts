import type { WContext3D } from '../../gpu/WContext3D';
import { as3 } from '../../kernel/class';
import type { WebGLContext2D } from '../WebGLContext2D';
import { BatchingRender2D } from './BatchingRender2D';
import { WGL10BatchingShaders, WGL10BlendModeShaders, WGL10SingleShaders } from './shaderCaches';

/** Filtering belongs to the texture here, not to the sampler, so a batch has one smoothing. */
export class WGL10Render2D extends BatchingRender2D {
  static {
    as3(this, 'flash.__native.renderer.webgl.webgl10::WGL10Render2D');
  }

  constructor(ctx: WebGLContext2D, gpu: WContext3D) {
    super(ctx, gpu, {
      vertexSize: 12,
      mixesSmoothing: false,
      filterManager: 'flash.__native.filters.webgl.webgl10::WGL10FilterManager',
      batchingShaders: new WGL10BatchingShaders(),
      singleShaders: new WGL10SingleShaders(),
      blendModeShaders: new WGL10BlendModeShaders(),
    });
  }
}
