import type { PageParts } from '../kernel/pageLoader';

/** What the build has written beside the loader: where everything is, and how long the first part is, since servers that compress don't tell. */
export const built = document.currentScript!.dataset as Record<keyof PageParts | 'sdk' | 'size', string>;
