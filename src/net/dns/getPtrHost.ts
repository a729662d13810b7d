const IPV6 = /^(?:::)?[\da-f]{1,4}(?:::?[\da-f]{1,4}){0,7}(?:::)?$/i;
const GROUPS = 8;

/** The name under which a server tells the host of an address: "10.1.168.192.in-addr.arpa" for 192.168.1.10. */
export function getPtrHost(host: string | null): string | null {
  if (host === null || /\.(?:in-addr|ip6)\.arpa$/.test(host)) return host;
  if (/^\d{1,3}(?:\.\d{1,3}){3}$/.test(host)) return `${host.split('.').reverse().join('.')}.in-addr.arpa`;
  if (!IPV6.test(host)) return null;
  const halves = host.split('::').map(half => half.split(':').filter(Boolean));
  const missing = GROUPS - halves.flat().length;
  // "::" stands for at least one group, and only once.
  const isWhole = halves.length === 1 ? missing === 0 : halves.length === 2 && missing > 0;
  if (!isWhole) return null;
  const [first, last = []] = halves as [string[], string[]?];
  const groups = [...first, ...Array.from({ length: missing }, () => ''), ...last];
  const digits = groups.map(group => group.padStart(4, '0')).join('');
  return `${digits.split('').reverse().join('.')}.ip6.arpa`;
}
