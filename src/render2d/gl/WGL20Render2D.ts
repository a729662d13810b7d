import type { WContext3D } from '../../gpu/WContext3D';
import { as3 } from '../../kernel/class';
import type { WebGLContext2D } from '../WebGLContext2D';
import { BatchingRender2D } from './BatchingRender2D';
import { WGL20BatchingShaders, WGL20BlendModeShaders, WGL20SingleShaders } from './shaderCaches';

export class WGL20Render2D extends BatchingRender2D {
  static {
    as3(this, 'flash.__native.renderer.webgl.webgl20::WGL20Render2D');
  }

  constructor(ctx: WebGLContext2D, gpu: WContext3D) {
    super(ctx, gpu, {
      vertexSize: 13,
      mixesSmoothing: true,
      filterManager: 'flash.__native.filters.webgl.webgl20::WGL20FilterManager',
      batchingShaders: new WGL20BatchingShaders(),
      singleShaders: new WGL20SingleShaders(),
      blendModeShaders: new WGL20BlendModeShaders(),
    });
  }
}
