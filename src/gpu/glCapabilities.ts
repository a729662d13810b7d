/*
 * Asks a WebGL context once for its limits, compressed formats and driver names and returns them
 * as a plain record. Each query has a fallback or yields "absent", so a missing extension does not
 * make it throw.
 */
import { Capabilities } from '../system/Capabilities';

/** What a rendering context can do. */
export interface GLCapabilities {
  readonly viewportWidth: int;
  readonly viewportHeight: int;
  /** Longest edge of a texture. */
  readonly textureSize: int;
  /** 0 where there is no anisotropic filtering. */
  readonly anisotropy: int;
  /** The families of compressed textures. */
  readonly compression: Readonly<Record<Compression, boolean>>;
  /** For people. */
  readonly driverInfo: string;
  /** The driver forgets a clear under a scissor test unless it is told twice. */
  readonly clearsTwice: boolean;
}

export type Compression = 'S3TC' | 'ETC1' | 'PVRTC' | 'ETC';

export function readCapabilities(gl: WebGLRenderingContext): GLCapabilities {
  // Returns the first extension found, so the standard name goes before those with a vendor
  // prefix. In WebGL `getExtension` also enables what it finds, so the queries for compressed
  // textures below make those formats usable.
  const extension = (...names: string[]): any => {
    for (const name of names) {
      const found = gl.getExtension(name) as unknown;
      if (found) return found;
    }
    return null;
  };
  const viewport = gl.getParameter(gl.MAX_VIEWPORT_DIMS) as ArrayLike<int> | null;
  const anisotropy = extension(
    'EXT_texture_filter_anisotropic',
    'MOZ_EXT_texture_filter_anisotropic',
    'WEBKIT_EXT_texture_filter_anisotropic',
  ) as EXT_texture_filter_anisotropic | null;
  const unmasked = extension('WEBGL_debug_renderer_info') as WEBGL_debug_renderer_info | null;
  const text = (parameter: GLenum): string => String(gl.getParameter(parameter));
  // Without the debug extension these fall back to the general names, which browsers often mask.
  const vendor = text(unmasked?.UNMASKED_VENDOR_WEBGL ?? gl.VENDOR);
  const renderer = text(unmasked?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER);
  const glsl = text(gl.SHADING_LANGUAGE_VERSION);
  // The edge of a texture is capped at 8192 and falls back to 4096: a limit of 16384 gives 8192,
  // and a null or 0 gives 4096. Without viewport limits the resolution of the screen is used.
  // `clearsTwice` is true only if the unmasked renderer could be read, since a masked name does
  // not identify the hardware.
  return {
    viewportWidth: (viewport ? viewport[0]! : Capabilities.screenResolutionX) | 0,
    viewportHeight: (viewport ? viewport[1]! : Capabilities.screenResolutionY) | 0,
    textureSize: Math.min(8192, gl.getParameter(gl.MAX_TEXTURE_SIZE) || 4096) | 0,
    anisotropy: anisotropy ? gl.getParameter(anisotropy.MAX_TEXTURE_MAX_ANISOTROPY_EXT) | 0 : 0,
    compression: {
      S3TC: !!extension('WEBGL_compressed_texture_s3tc'),
      ETC1: !!extension('WEBGL_compressed_texture_etc1'),
      PVRTC: !!extension('WEBGL_compressed_texture_pvrtc', 'WEBKIT_WEBGL_compressed_texture_pvrtc'),
      ETC: !!extension('WEBGL_compressed_texture_etc'),
    },
    driverInfo: `OpenGL Vendor=${vendor} Version=${text(gl.VERSION)} Renderer=${renderer} GLSL=${glsl}`,
    clearsTwice: !!unmasked && renderer.includes('HD Graphics 630'),
  };
}
