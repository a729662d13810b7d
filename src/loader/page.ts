import type { PageParts } from '../kernel/pageLoader';

/** The loader as it stands within the page, also where a site's rules refuse it there and it comes as a file. */
const element = document.querySelector<HTMLScriptElement>('script[data-main]')!;

/** What the build has written beside it: where everything is, and how long the first part is, since servers that compress don't tell. */
export const built = element.dataset as Record<
  keyof PageParts | 'sdk' | 'size' | 'icon' | 'manifest' | 'worker',
  string
>;

/** Some sites let those scripts run that know the word of the day. */
export const { nonce } = element;

/** Pages from files, and those that portals lock into a frame, may run scripts but not read them. */
export let canRead = origin.startsWith('http');
// Others forbid it by their rules, and tell so when it is tried. What the SDK may not ask of other servers is no sign of it.
addEventListener('securitypolicyviolation', ({ effectiveDirective, blockedURI }) => {
  if (effectiveDirective === 'connect-src' && blockedURI.startsWith(origin)) canRead = false;
});
