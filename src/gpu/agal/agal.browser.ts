/*
 * Puts converted shaders through the browser's own WebGL, which has the last word on whether the
 * GLSL is valid. For WebGL 2 and 1 in turn, one test draws a triangle and reads pixels back, and
 * the other uploads a long program for each stage and looks for errors.
 */
import { expect, test } from 'vitest';
import { build } from '../../kernel/log';
import { WContext3DProgramType } from '../constants';
import { assemble } from '../testing/assemble';
import { openContext, TestBitmap } from '../testing/contexts';

/**
 * Full and partial masks are mixed because operand widths follow them: `slt vt3.xy` compares two
 * components, `seq vt3.x` single numbers. `ifg`, `els` and `eif` each write one piece of the
 * braces, so they must stay together.
 */
const operations = {
  vertex: `mov vt0, va0
    add vt0, vt0, vc4
    m33 vt1.xyz, va0, vc0
    m34 vt1.xyz, va0, vc0
    crs vt2.xyz, va0, vc0
    nrm vt2.xyz, vt2
    dp4 vt2.w, va0, vc0
    sge vt3, va0, vc0
    slt vt3.xy, va0, vc0
    seq vt3.x, va0.x, vc0.y
    sne vt3, va0, vc0
    rsq vt3.x, vc4.x
    pow vt3, vc4, vc4
    mov v0, va1
    mov op, va0`,
  fragment: `ddx ft0, v0
    ddy ft0.xy, v0
    ifg v0.x, fc0.x
    mov ft1, fc0
    els
    sat ft1, v0
    eif
    kil ft1.x
    sgn ft0, ft0
    frc ft0.x, v0.x
    tex ft2, v0, fs0 <2d,linear>
    tex ft2.xyz, v0, fs1 <cube,nearest,2>
    mov oc, ft1`,
};

for (const version of [2, 1] as const) {
  test(`WebGL ${version} draws the triangle of a first program`, () => {
    const { context } = openContext(version, 16, 16);
    const program = context.createProgram();
    program.uploadFromAGAL(assemble('vertex', 'm44 op, va0, vc0\nmov v0, va1'), assemble('fragment', 'mov oc, v0'));
    const vertices = context.createVertexBuffer(3, 6);
    // x, y, z, r, g, b: a right angle in the top left corner.
    vertices.uploadFromVector([-1, 1, 0, 1, 0, 0, 1, 1, 0, 1, 0, 0, -1, -1, 0, 1, 0, 0], 0, 3);
    const indices = context.createIndexBuffer(3);
    indices.uploadFromVector([0, 1, 2], 0, 3);
    context.clear(0, 0, 1);
    context.setVertexBufferAt(0, vertices, 0, 3);
    context.setVertexBufferAt(1, vertices, 3, 3);
    context.setProgram(program);
    // The identity matrix, which is the same by rows or by columns; `m44` reads it from `vc0` to
    // `vc3`.
    const half = { rawData: [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1] };
    context.setProgramConstantsFromMatrix(WContext3DProgramType.VERTEX, 0, half, true);
    context.drawTriangles(indices);
    const picture = new TestBitmap(16, 16);
    context.drawToBitmapData(picture);
    // Pixel 1,1 lies inside the red triangle; 14,14 lies beyond its slanted edge and keeps the
    // blue of `clear`.
    expect([picture.at(1, 1), picture.at(14, 14)]).toEqual([
      [255, 0, 0, 255],
      [0, 0, 255, 255],
    ]);
  });

  test(`WebGL ${version} takes what every instruction becomes`, () => {
    const { context } = openContext(version, 1, 1);
    // The flag is shared module state, so `finally` clears it even when the upload throws.
    build.debug = true;
    const program = context.createProgram();
    try {
      program.uploadFromAGAL(assemble('vertex', operations.vertex), assemble('fragment', operations.fragment));
    } finally {
      build.debug = false;
    }
    // Refused if it does not link.
    context.setProgram(program);
    expect(context.__gl.getError()).toBe(0);
  });
}
