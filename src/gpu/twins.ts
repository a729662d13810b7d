import { as3, type Class } from '../kernel/class';

/**
 * The registered classes of both WebGL versions over a class that serves them both: `…webgl.textures::WGLCubeTexture`, and
 * over that `…webgl20.textures::WGL20CubeTexture` and `…webgl10.textures::WGL10CubeTexture`.
 */
export function twins<C extends Class>(base: C, folder: string, name: string): readonly [webgl2: C, webgl1: C] {
  const extend = (parent: Class, version: string): C => {
    const cls = class extends (parent as new () => object) {};
    const home = `flash.__native.renderer3D.webgl.${version && `webgl${version}.`}${folder}`;
    as3(cls, `${home}::WGL${version}${name}`);
    return cls as unknown as C;
  };
  const common = extend(base, '');
  return [extend(common, '20'), extend(common, '10')];
}
