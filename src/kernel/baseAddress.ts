/** Addresses as movies give them: relative to a base that the page may set, else to the page. */
import { getAbsoluteURL, getRelativeURL } from './addresses';
import { Error } from './errors';

/** A scheme, a drive, or a host without its scheme: "www.". */
const ABSOLUTE = /^(?:w+\.|[a-z]+:)/i;

/** The base in absolute form. */
let base: string | null = null;
export const getBaseURL = (): string | null => base;

const withSlashes = (url: string): string => url.replace(/\\/g, '/');

/** The address under which the page can fetch it. */
export function absoluteURL(url: string): string {
  const address = withSlashes(url);
  if (ABSOLUTE.test(address)) return address;
  return base !== null && !address.includes(base) ? `${base}/${address}` : getAbsoluteURL(address);
}

/** The way back: the path from the base, or from the page's folder. */
export function relativeURL(url: string): string {
  const address = withSlashes(url);
  if (!ABSOLUTE.test(address)) return address;
  return base !== null && address.startsWith(base)
    ? address.slice(base.length).replace(/^\/+/, '')
    : getRelativeURL(address);
}

/** Nothing given leaves the base as it is. */
export function setBaseURL(url: string | null | undefined): void {
  if (!url) return;
  base = absoluteURL(url);
  if (base.startsWith(location.href)) throw new Error('Base address cannot be part of the current location');
}
