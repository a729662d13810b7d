/*
 * Runs a movie's own shader as a filter. `__setup` gets the GLSL text from the shader's data,
 * picks the program for it, copies the parameters into their registers and binds up to three
 * pictures, of which the first is the bitmap being filtered. The text is kept until other data is
 * set. The hash is built from the parameters and the versions of the input bitmaps, since both can
 * change within the same shader object.
 */
import type { Matrix } from '../core/geom/Matrix';
import type { Rectangle } from '../core/geom/Rectangle';
import { as3 } from '../kernel/class';
import { version } from '../kernel/metaTags';
import { object } from '../kernel/propertyTypes';
import { BitmapData } from '../render2d/bitmap/BitmapData';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';
import { BitmapFilter } from './BitmapFilter';
import { defineFilter, type FieldsOf } from './defineFilter';
import { send } from './send';
import { kernelFilters } from './shaders/kernelPrograms';
import type { Shader } from './shaders/Shader';
import type { ShaderData } from './shaders/ShaderData';
import { WBitmapFilter } from './WBitmapFilter';

const parameters = [['shader', object<Shader>('flash.display::Shader'), null]] as const;

export class WShaderFilter extends WBitmapFilter<FieldsOf<typeof parameters>> {
  static {
    as3(this, 'flash.__native.filters::WShaderFilter');
  }

  /**
   * The data that `text` was made from. The two must change together, or a new shader would run
   * the old program.
   */
  private data: ShaderData | null = null;
  private text: string = '';

  override __setup(
    ctx: WebGLContext2D,
    source: BitmapData,
    pass: int,
    matrix: Matrix | null,
    rect: Rectangle | null,
  ): boolean {
    const data = this.settings.shader?.data;
    // Data that isn't ready has no program to run, so nothing is set.
    if (!data?.__ready) return false;
    if (data !== this.data) {
      this.data = data;
      this.text = data.__fragmentShaderGLSL();
    }
    ctx.setProgram(kernelFilters.get(ctx.context, this.text));
    for (const { value, __registerIndex: register } of data._params) {
      // A register takes four numbers. What is missing or not a number becomes 0, so the value [5]
      // is sent as 5, 0, 0, 0.
      const at = (i: int): number => Number(value?.[i]) || 0;
      send(ctx, register, at(0), at(1), at(2), at(3));
    }
    for (let i = 0; i < Math.min(data._inputs.length, 3); i++) {
      // The filtered bitmap takes the place of whatever the movie set as the first input.
      const picture: unknown = i === 0 ? source : data._inputs[i]!.input;
      const texture = picture instanceof BitmapData && picture.__getTexture();
      // An input that is no bitmap or has no texture is passed over, and its size isn't sent.
      if (!texture) continue;
      send(ctx, i, 0, 0, texture.__width, texture.__height);
      if (i === 1) ctx.setSampler1BitmapData(picture);
      if (i === 2) ctx.setSampler2BitmapData(picture);
    }
    return true;
  }
}

/** What a kernel's result depends on. */
function valuesOf({ _params, _inputs, __serial }: ShaderData): string {
  // A bitmap adds its id and version, such as 7.3. Drawing into it raises the version and so
  // changes the whole string.
  const inputs = _inputs.map(({ input }) => (input instanceof BitmapData ? ` ${input._uid}.${input._version}` : ' '));
  return `${_params.map(({ value }) => String(value)).join('')}${'input'.repeat(_inputs.length)} ${__serial}${inputs.join('')}`;
}

export const ShaderFilter = defineFilter('flash.filters::ShaderFilter', BitmapFilter, parameters, {
  implementation: WShaderFilter,
  // They count as a change, but the filter gets no more room.
  inherited: () => ({ bottomExtension: 0, leftExtension: 0, rightExtension: 0, topExtension: 0 }),
  // A shader that isn't ready gives an empty list, in keeping with `__setup`, which draws nothing
  // for it.
  hash: ({ shader, bottomExtension, leftExtension, rightExtension, topExtension }) =>
    shader?.data?.__ready ? [bottomExtension, leftExtension, rightExtension, topExtension, valuesOf(shader.data)] : [],
  record: { fields: { bottomExtension: 'int', leftExtension: 'int', rightExtension: 'int', topExtension: 'int' } },
  tags: [version('10')],
});
export type ShaderFilter = InstanceType<typeof ShaderFilter>;
