import { removeScriptElement } from '../core/ByteUtils';
import { LIMIT_MS, withLimit } from '../core/withLimit';

const loads = new Map<string, Promise<void>>();

/**
 * Runs a vendor's script on the page, once however many ask for it, and then takes its element away. Rejected if it doesn't come or
 * what it should bring isn't there. It gets all rights of the page, so its address is one of the settings, and nobody can change it
 * on its way.
 */
export function loadVendorScript(
  address: string,
  isThere: () => boolean,
  { attributes = {}, limitMs = LIMIT_MS }: { attributes?: Record<string, string>; limitMs?: number } = {},
): Promise<void> {
  if (isThere()) return Promise.resolve();
  if (!address.startsWith('https://')) return Promise.reject(new Error(`"${address}" is no https address`));
  const found = loads.get(address);
  if (found) return found;
  const script = document.createElement('script');
  for (const [name, value] of Object.entries(attributes)) script.setAttribute(name, value);
  const loaded = new Promise<void>((resolve, reject) => {
    script.onload = () => (isThere() ? resolve() : reject(new Error(`${address} didn't bring what it should`)));
    script.onerror = () => reject(new Error(`${address} can't be loaded`));
  });
  script.src = address;
  document.head.append(script);
  const giveUp = (): never => {
    throw new Error(`${address} does not answer`);
  };
  const load = withLimit(loaded, limitMs, giveUp).finally(() => removeScriptElement(script));
  loads.set(address, load);
  // It may come with the next try.
  load.catch(() => loads.delete(address));
  return load;
}
