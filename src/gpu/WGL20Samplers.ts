/*
 * Turns a sampler state into a WebGL sampler object, creating it on first request and handing out
 * the same one for every later state with an equal hash.
 */
import { as3 } from '../kernel/class';
import { WContext3DTextureFilter } from './constants';
import { anisotropies, minFilters, TEXTURE_MAX_ANISOTROPY_EXT, wraps, type WGL20SamplerState } from './WSamplerState';

/** The sampler objects of a WebGL 2 context, one for each combination that was ever asked for. */
export class WGL20Samplers {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.webgl20.state::WGL20Samplers');
  }

  /**
   * The key holds no context, so one instance must serve a single `gl`.
   */
  readonly samplersMap = new Map<int, WebGLSampler>();

  /** `maxAnisotropy`: what the device can do, 0 for nothing. */
  constructor(private readonly maxAnisotropy: int) {}

  getSampler(gl: WebGL2RenderingContext, state: WGL20SamplerState): WebGLSampler {
    const hash = state.__getHash();
    let sampler = this.samplersMap.get(hash);
    if (!sampler) this.samplersMap.set(hash, (sampler = this.make(gl, state)));
    return sampler;
  }

  private make(gl: WebGL2RenderingContext, { __filter, __mipFilter, __wrapMode }: WGL20SamplerState): WebGLSampler {
    const sampler = gl.createSampler()!;
    const smooth = __filter === WContext3DTextureFilter.NEAREST ? 0 : 1;
    const [s, t] = wraps[__wrapMode] ?? [gl.REPEAT, gl.REPEAT];
    // In WebGL each LINEAR variant is the matching NEAREST constant plus 1, such as 9728 and 9729,
    // so `smooth` picks it by addition.
    gl.samplerParameteri(sampler, gl.TEXTURE_MIN_FILTER, (minFilters[__mipFilter] ?? gl.NEAREST) + smooth);
    gl.samplerParameteri(sampler, gl.TEXTURE_MAG_FILTER, gl.NEAREST + smooth);
    gl.samplerParameteri(sampler, gl.TEXTURE_WRAP_S, s);
    gl.samplerParameteri(sampler, gl.TEXTURE_WRAP_T, t);
    // A wish for 16 on a device that can do 8 gives 8. With a maximum of 0 the extension's
    // parameter is never set.
    const anisotropy = Math.min(anisotropies[__filter] ?? 1, this.maxAnisotropy);
    if (anisotropy > 1) gl.samplerParameterf(sampler, TEXTURE_MAX_ANISOTROPY_EXT, anisotropy);
    return sampler;
  }
}
