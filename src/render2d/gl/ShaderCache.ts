import type { WContext3D } from '../../gpu/WContext3D';
import type { WProgram3D } from '../../gpu/WProgram3D';
import type { Dialect } from './glsl';

/** Programs by the number that stands for their flags. Each is made at its first use and kept. */
export abstract class ShaderCache {
  readonly shadersMap = new Map<int, WProgram3D>();

  constructor(protected readonly dialect: Dialect) {}

  /** Brings to an end what was begun for all programs so far. */
  prepare(): void {
    for (const program of this.shadersMap.values()) program.prepare();
  }

  protected __make(context3D: WContext3D, key: int, vertex: string, fragment: string): WProgram3D {
    const program = context3D.createProgram();
    // Before it is compiled, so that a failure isn't repeated at every draw.
    this.shadersMap.set(key, program);
    program.uploadFromGLSL(vertex, fragment);
    return program;
  }
}
