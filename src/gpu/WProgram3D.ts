/**
 * A vertex and a fragment shader. Names of its GLSL carry meaning: attributes `va0` … are the context's vertex buffers 0 …,
 * uniforms `vc4` and `fc4` read the vertex and fragment constants from register 4 on, a sampler's last digit is its
 * texture unit, and the vertex shader multiplies its position by `vcPositionScale` (vec4).
 */
export abstract class WProgram3D {
  abstract uploadFromGLSL(vertex: string, fragment: string): void;
  abstract dispose(): void;
}
