/** Resolves an address as a link of the page would. */
export function getAbsoluteURL<T extends string | null | undefined>(url: T): T | string {
  if (!url) return url;
  try {
    return new URL(url, document.baseURI).href;
  } catch {
    return url;
  }
}

/** The address without the page's folder, which is where a file beside the page would be. */
export const getRelativeURL = (url: string): string => url.replace(getAbsoluteURL('1.txt').slice(0, -5), '');

const isFile = (url: string): boolean => url.startsWith('file:');

/** The host of an address without its "www."; null where there is none. */
export function getHostName(url: unknown): string | null {
  if (typeof url !== 'string') return null;
  if (isFile(url)) return 'localhost';
  return /:\/\/(?:www\d?\.)?(.[^/:]+)/i.exec(url)?.[1] ?? null;
}

/** The last two labels of an address's host, three below "co.uk". */
export function getDomain(url: unknown): string | null {
  const host = getHostName(url);
  const count = host?.toLowerCase().includes('.co.uk') ? 3 : 2;
  return host && host.split('.').slice(-count).join('.');
}
