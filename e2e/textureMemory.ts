import type { Page } from 'playwright';

/** Before the page loads: counts the bytes of its textures. */
export const countTextures = (page: Page): Promise<unknown> =>
  page.addInitScript(() => {
    const sizes = new WeakMap<WebGLTexture, number>();
    const textures = { bytes: 0, mostBytes: 0 };
    Object.assign(window, { textures });
    const note = (texture: WebGLTexture | null, width: number, height: number): void => {
      if (!texture) return;
      textures.bytes += 4 * width * height - (sizes.get(texture) ?? 0);
      textures.mostBytes = Math.max(textures.mostBytes, textures.bytes);
      sizes.set(texture, 4 * width * height);
    };
    /** Runs `then` after each call of the method. */
    const follow = (gl: any, method: string, then: (context: WebGLRenderingContext, ...args: any[]) => void): void => {
      const original = gl[method];
      if (original)
        gl[method] = function (...args: any[]) {
          original.apply(this, args);
          then(this, ...args);
        };
    };
    for (const { prototype: gl } of [WebGLRenderingContext, WebGL2RenderingContext]) {
      const bound = (context: WebGLRenderingContext): WebGLTexture | null =>
        context.getParameter(context.TEXTURE_BINDING_2D) as WebGLTexture | null;
      follow(gl, 'texStorage2D', (context, target, levels, format, width, height) =>
        note(bound(context), width, height),
      );
      follow(gl, 'texImage2D', (context, target, level, format, ...rest) => {
        const { width, height } = rest.length > 3 ? { width: rest[0], height: rest[1] } : rest[2];
        if (level === 0) note(bound(context), width, height);
      });
      follow(gl, 'deleteTexture', (context, texture) => note(texture, 0, 0));
    }
  });

/** The most megabytes that they have taken at one time since the page was loaded. */
export const mostTextures = (page: Page): Promise<number> =>
  page.evaluate(() => (window as any).textures.mostBytes / (1 << 20));
