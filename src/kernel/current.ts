import type { Stage } from '../display/Stage';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';

/** The page's stage and its drawing context, for modules that the display tree is built on and that can't import them. */
export const current: { stage: Stage | null; context: WebGLContext2D | null } = { stage: null, context: null };
