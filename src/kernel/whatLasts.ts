import { getDomain } from './addresses';

/**
 * What the browser keeps of what this page stores. WebKit keeps the string storage and the databases of a frame only as long as it runs,
 * unless the page around has the same origin; what such a frame caches stays. Brave forgets all of a frame of another site, half a minute
 * after the last page of the site around it has closed.
 */
export function whatLasts(): 'all' | 'cache' | 'nothing' {
  const around = Array.from(globalThis.location?.ancestorOrigins ?? []).pop();
  if (!around || around === origin) return 'all';
  if (navigator.vendor.startsWith('Apple')) return 'cache';
  return 'brave' in navigator && getDomain(around) !== getDomain(origin) ? 'nothing' : 'all';
}
