import type { Stage } from '../display/Stage';

/** The page's stage, for modules that the display tree is built on and that can't import it. */
export const current: { stage: Stage | null } = { stage: null };
