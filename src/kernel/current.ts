import type { Stage } from '../display/Stage';
import type { WebGLContext2D } from '../render2d/WebGLContext2D';

/** The page's one stage and its drawing context, once they are there. */
export const current: { stage: Stage | null; context: WebGLContext2D | null } = { stage: null, context: null };
