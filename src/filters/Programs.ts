import { bestPrecision } from '../gpu/precision';
import type { WContext3D } from '../gpu/WContext3D';
import type { WProgram3D } from '../gpu/WProgram3D';
import { GLSL100, GLSL300, placeSquare, type Dialect } from '../render2d/gl/glsl';

/** Opens every fragment shader. After it the words `read` and `result` mean the same in both WebGL versions. */
const opening = ({
  version,
  input,
  texture,
  declareResult,
  result,
}: Dialect): string => `${version}${bestPrecision}#define read ${texture}
#define result ${result}
uniform sampler2D fs0;
${input} vec2 vUV;
${declareResult}
`;

/**
 * Programs that differ in what their keys say. Each is compiled at its first use and kept for its GPU context.
 *
 * The picture to draw is `fs0`, its coordinate `vUV`. Each uniform is filled by a write of its own, see `WProgram3D`.
 */
export class Programs<K> {
  private readonly made = new WeakMap<WContext3D, Map<K, WProgram3D>>();

  /**
   * `write` answers the fragment shader's text from its own uniforms on. It is in the context's dialect unless another is given.
   * `readsBelow` is for blending, see `placeSquare`.
   */
  constructor(
    private readonly write: (key: K) => string,
    private readonly dialect?: Dialect,
    private readonly readsBelow: boolean = false,
  ) {}

  get(context: WContext3D, key: K): WProgram3D {
    let programs = this.made.get(context);
    if (!programs) this.made.set(context, (programs = new Map()));
    let program = programs.get(key);
    if (program) return program;
    program = context.createProgram();
    // Before it is compiled, so that a failure isn't repeated at every draw.
    programs.set(key, program);
    const dialect = this.dialect ?? (context.version === 2 ? GLSL300 : GLSL100);
    program.uploadFromGLSL(placeSquare(dialect, this.readsBelow), opening(dialect) + this.write(key));
    return program;
  }
}
