/*
 * Holds the parsed form of a kernel and hands out its blend program. Setting the byte code parses
 * it at once into a new ShaderData, and the program's text is written from that data when a draw
 * asks for it. A text that can't be parsed still leaves a ShaderData behind, only one that isn't
 * ready.
 */
import { ByteArray } from '../../core/utils/ByteArray';
import type { WProgram3D } from '../../gpu/WProgram3D';
import { as3 } from '../../kernel/class';
import { native, tag, version } from '../../kernel/metaTags';
import { as, strict } from '../../kernel/types';
import type { WebGLContext2D } from '../../render2d/WebGLContext2D';
import { kernelBlends } from './kernelPrograms';
import { ShaderData } from './ShaderData';

/** A Pixel Bender kernel, made from its source text. */
export class Shader {
  static {
    as3(this, 'flash.display::Shader', {
      meta: [native('ShaderObject', 'ShaderClass'), version('10')],
      memberMeta: { __blendProgram: [tag('internal', {})] },
    });
  }

  private _data: ShaderData | null = null;
  private _precisionHint: string | null = null;

  constructor(code: ByteArray | null = null) {
    // Without code the data stays null until `byteCode` or `data` is set.
    if (strict(code, ByteArray)) this.byteCode = code!;
  }

  get data(): ShaderData | null {
    return this._data;
  }
  set data(value: ShaderData | null) {
    this._data = strict(value, ShaderData);
  }

  get precisionHint(): string | null {
    return this._precisionHint;
  }
  set precisionHint(value: string | null) {
    this._precisionHint = as(value, String);
  }

  /**
   * The old ShaderData is replaced, and parameter values that were set on it don't carry over.
   */
  set byteCode(code: ByteArray) {
    this._data = new ShaderData(code);
  }

  /** @internal Null without a kernel that was understood. */
  public __blendProgram(ctx: WebGLContext2D): WProgram3D | null {
    const { data } = this;
    // The GLSL text is written on each call and is itself the key: `kernelBlends` uses its key as
    // the source.
    return data?.__ready ? kernelBlends.get(ctx.context, data.__fragmentBlendShaderGLSL()) : null;
  }
}
