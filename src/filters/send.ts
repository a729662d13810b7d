import { WContext3DProgramType } from '../gpu/constants';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';

const values = new Float32Array(4);

/** Fills a vec4 of the fragment shader: `fc64` is register 64. */
export function send(ctx: WebGLContext2D, register: int, x: number, y: number = 0, z: number = 0, w: number = 0): void {
  values[0] = x;
  values[1] = y;
  values[2] = z;
  values[3] = w;
  ctx.setProgramConstantsFromVector(WContext3DProgramType.FRAGMENT, register, values);
}

/** The same with a colour, whose channels go from 0 to 1 in programs. */
export function sendColor(ctx: WebGLContext2D, register: int, color: uint, alpha: number): void {
  send(ctx, register, ((color >> 16) & 255) / 255, ((color >> 8) & 255) / 255, (color & 255) / 255, alpha);
}
