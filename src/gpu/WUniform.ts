import { as3 } from '../kernel/class';
import type { ConstantRegisters } from './registers';

const FLOAT = 0x1406;
const FLOAT_VEC2 = 0x8b50;
const FLOAT_VEC3 = 0x8b51;
const FLOAT_MAT2 = 0x8b5a;
const FLOAT_MAT3 = 0x8b5b;
const FLOAT_MAT4 = 0x8b5c;

/** Constant registers that one element of a uniform covers, and floats that it takes from them; others are vectors of 4. */
const layouts: Readonly<Record<GLenum, readonly [registers: int, floats: int]>> = {
  [FLOAT]: [1, 1],
  [FLOAT_VEC2]: [1, 2],
  [FLOAT_VEC3]: [1, 3],
  [FLOAT_MAT2]: [2, 4],
  [FLOAT_MAT3]: [3, 9],
  [FLOAT_MAT4]: [4, 16],
};
const vector4 = [1, 4] as const;

/** A uniform of a linked program. */
export class WUniform {
  static {
    as3(this, 'flash.__native.renderer3D.shaders::WUniform');
  }

  /** The first constant register, or a sampler's texture unit. */
  regIndex: int = 0;
  readonly regCount: int;
  isDirty: boolean = true;

  constructor(
    /** Without the index of an array. */
    readonly name: string,
    readonly type: GLenum,
    /** Elements of an array. */
    readonly size: int,
  ) {
    this.regCount = (layouts[type] ?? vector4)[0] * size;
  }
}

export class WGLUniform extends WUniform {
  static {
    as3(this, 'flash.__native.renderer3D.webgl.shaders::WGLUniform');
  }

  private registers: ConstantRegisters | null = null;
  /** What it reads, where that never changes its place. */
  private view: Float32Array | undefined;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    readonly location: WebGLUniformLocation | null,
    name: string,
    type: GLenum,
    size: int,
  ) {
    super(name, type, size);
  }

  /** From now on `flush` sends what is in the registers from `first` on. */
  mirror(registers: ConstantRegisters, first: int, fixed: boolean): void {
    this.registers = registers;
    this.regIndex = first;
    if (fixed) this.view = registers.read(first, (layouts[this.type] ?? vector4)[1] * this.size);
  }

  flush(): void {
    const { gl, location } = this;
    const data = this.view ?? this.registers?.read(this.regIndex, 0);
    if (!data) return;
    switch (this.type) {
      case FLOAT_MAT2:
        return gl.uniformMatrix2fv(location, false, data);
      case FLOAT_MAT3:
        return gl.uniformMatrix3fv(location, false, data);
      case FLOAT_MAT4:
        return gl.uniformMatrix4fv(location, false, data);
      case FLOAT:
        return gl.uniform1fv(location, data);
      case FLOAT_VEC2:
        return gl.uniform2fv(location, data);
      case FLOAT_VEC3:
        return gl.uniform3fv(location, data);
      default:
        return gl.uniform4fv(location, data);
    }
  }
}
