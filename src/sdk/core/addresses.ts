/** The host of an address, without "www"; nothing where it has none. */
export function hostOf(address: unknown): string | null {
  try {
    const { protocol, hostname } = new URL(address as string);
    return protocol === 'file:' ? 'localhost' : hostname.replace(/^www\d?\./, '') || null;
  } catch {
    return null;
  }
}

/** Nobody can change on its way what comes from there: over https, or from this machine, where owners try things out. */
export const isSecure = (address: unknown): boolean =>
  typeof address === 'string' && /^https:\/\/[^/]|^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?(\/|$)/.test(address);

/** Whether an address leads, secure, to a host that the settings name. They may say "www" too. */
export function isListed(hosts: readonly string[], address: string): boolean {
  const found = isSecure(address) && hostOf(address);
  return !!found && hosts.some(host => hostOf(`https://${host}`) === found);
}

/** The domain under which a host is registered. */
export function siteDomainOf(host: string | null): string | null {
  return (
    host &&
    host
      .split('.')
      .slice(/\.co\.uk/i.test(host) ? -3 : -2)
      .join('.')
  );
}

/** Keeps a stray "%" as it is. */
function decodeValue(text: string): string {
  try {
    return decodeURI(text);
  } catch {
    return text;
  }
}

/** The values of a page's query, which begins with "?". */
export function parseQuery(query: string): Record<string, string> {
  const values = Object.create(null) as Record<string, string>;
  for (const part of query.slice(1).split('&')) {
    const end = part.indexOf('=');
    if (end >= 0) values[decodeValue(part.slice(0, end))] = decodeValue(part.slice(end + 1));
  }
  return values;
}

/** Links from outside lead only to pages, and those to stores also into the phone's store. */
export function isSafeLink(address: unknown, schemes = /^https?:\/\//i): address is string {
  return typeof address === 'string' && schemes.test(address);
}

/** Opens an address in a new window, which gets no hold of this one. */
export function openWindow(address: string): void {
  if (isSafeLink(address)) window.open(address, '_blank', 'noopener');
}
