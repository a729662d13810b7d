import type { PageParts } from '../kernel/pageLoader';

/** What the build has written beside the loader: where everything is, and how long the first part is, since servers that compress don't tell. */
export const built = document.currentScript!.dataset as Record<keyof PageParts | 'sdk' | 'size', string>;

/** Pages from files, and those that portals lock into a frame, may run scripts but not read them. */
export let canRead = origin.startsWith('http');
// Others forbid it by their rules, and tell so when it is tried.
addEventListener('securitypolicyviolation', ({ effectiveDirective }) => {
  if (effectiveDirective === 'connect-src') canRead = false;
});
