import { isSecure } from '../core/addresses';
import { runScript, type ScriptOptions } from '../core/runScript';

const loads = new Map<string, Promise<void>>();

/**
 * Runs a vendor's script on the page, and then takes its element away. Rejected if it can't be had; it may take its time, since on a slow
 * line it's still of use for the next ad. It gets all rights of the page, so its address is one of the settings, and nobody can change it
 * on its way.
 */
export async function runVendorScript(address: string, options?: ScriptOptions): Promise<void> {
  if (!isSecure(address)) throw new Error(`"${address}" is no https address`);
  await runScript(address, options);
}

/** Runs a vendor's script once, however many ask for it. Rejected if it doesn't come or what it should bring isn't there. */
export function loadVendorScript(address: string, isThere: () => boolean, options?: ScriptOptions): Promise<void> {
  if (isThere()) return Promise.resolve();
  const found = loads.get(address);
  if (found) return found;
  const load = runVendorScript(address, options).then(() => {
    if (!isThere()) throw new Error(`${address} didn't bring what it should`);
  });
  loads.set(address, load);
  // It may come with the next try.
  load.catch(() => loads.delete(address));
  return load;
}

/** What a vendor's script puts on the page under a name. */
export async function loadVendorObject<T>(address: string, name: string, options?: ScriptOptions): Promise<T> {
  const page = globalThis as Record<string, unknown>;
  await loadVendorScript(address, () => !!page[name], options);
  return page[name] as T;
}
