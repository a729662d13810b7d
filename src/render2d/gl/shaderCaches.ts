/*
 * Makes a pair of shader cache classes, one for each WebGL version, out of each imported cache
 * class. `versionOf` picks the dialect, binds it into a subclass whose constructor takes no
 * arguments, and registers that subclass, so callers choose a version by choosing a class.
 */
import { as3 } from '../../kernel/class';
import { GLSL100, GLSL300, type Dialect } from './glsl';
import { WGLBatchingShaders } from './WGLBatchingShaders';
import { WGLBlendModeShaders } from './WGLBlendModeShaders';
import { WGLSingleShaders } from './WGLSingleShaders';

/** The registered class of one WebGL version over a cache that serves both. */
function versionOf<T extends object>(
  base: new (dialect: Dialect) => T,
  name: string,
  version: 'webgl20' | 'webgl10',
): new () => T {
  const dialect = version === 'webgl20' ? GLSL300 : GLSL100;
  const cls = class extends (base as new (dialect: Dialect) => object) {
    constructor() {
      super(dialect);
    }
  };
  // The registered name carries the version twice: `webgl20` with `BatchingShaders` gives
  // `flash.__native.renderer.webgl.webgl20.shaders::WGL20BatchingShaders`.
  as3(cls, `flash.__native.renderer.webgl.${version}.shaders::${version.replace('webgl', 'WGL')}${name}`);
  return cls as new () => T;
}

export const WGL20BatchingShaders = versionOf(WGLBatchingShaders, 'BatchingShaders', 'webgl20');
export const WGL10BatchingShaders = versionOf(WGLBatchingShaders, 'BatchingShaders', 'webgl10');
export const WGL20SingleShaders = versionOf(WGLSingleShaders, 'SingleShaders', 'webgl20');
export const WGL10SingleShaders = versionOf(WGLSingleShaders, 'SingleShaders', 'webgl10');
export const WGL20BlendModeShaders = versionOf(WGLBlendModeShaders, 'BlendModeShaders', 'webgl20');
export const WGL10BlendModeShaders = versionOf(WGLBlendModeShaders, 'BlendModeShaders', 'webgl10');
