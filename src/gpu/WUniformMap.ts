import { as3 } from '../kernel/class';
import type { WGLUniform } from './WUniform';

/** The uniforms of a shader stage that mirror constant registers. Only those whose registers were written are sent. */
export class WUniformMap {
  static {
    as3(this, 'flash.__native.renderer3D.shaders::WUniformMap');
  }

  /** By register: the uniform that covers it. */
  private readonly __registerLookup: (WGLUniform | undefined)[] = [];
  __anyDirty: boolean = true;
  __allDirty: boolean = true;

  constructor(private readonly __uniforms: readonly WGLUniform[]) {
    const registers = Math.max(0, ...__uniforms.map(uniform => uniform.regIndex + uniform.regCount));
    this.__registerLookup = Array.from({ length: registers });
    for (const uniform of __uniforms)
      this.__registerLookup.fill(uniform, uniform.regIndex, uniform.regIndex + uniform.regCount);
  }

  markDirty(first: int, count: int): void {
    if (this.__allDirty) return;
    const end = Math.min(first + count, this.__registerLookup.length);
    for (let register = first; register < end;) {
      const uniform = this.__registerLookup[register];
      if (uniform) {
        uniform.isDirty = this.__anyDirty = true;
        register = uniform.regIndex + uniform.regCount;
      } else register++;
    }
  }

  markAllDirty(): void {
    this.__allDirty = this.__anyDirty = true;
  }

  flush(): void {
    if (!this.__anyDirty) return;
    for (let i = 0; i < this.__uniforms.length; i++) {
      const uniform = this.__uniforms[i]!;
      if (!uniform.isDirty && !this.__allDirty) continue;
      uniform.flush();
      uniform.isDirty = false;
    }
    this.__anyDirty = this.__allDirty = false;
  }
}
