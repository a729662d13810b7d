/**
 * Stands before every fragment shader. Some cheap phones have only the lower precision there, and refuse a shader that insists on the
 * higher one.
 */
export const bestPrecision = `#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
`;
