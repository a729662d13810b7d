import { page } from '../page';
import type { Quillfen } from '../face';
import type { Sdk } from '../Sdk';
import { isListed } from './addresses';
import { runScript } from './runScript';
import { LIMIT_MS, withLimit } from './withLimit';

const withoutScheme = (address: string): string => address.replace(/https?:\/\//g, '');

/** A clone serves the game in everything, so one that lacks anything is of no use. */
function offersAll(candidate: unknown, model: object): boolean {
  const found = Object(candidate) as Record<string, unknown>;
  return Object.entries(model).every(
    ([name, member]) =>
      name in found &&
      (typeof member !== 'function' || typeof found[name] === 'function') &&
      (typeof member !== 'object' || !member || Array.isArray(member) || offersAll(found[name], member as object)),
  );
}

/**
 * Fetches a newer copy of the SDK, which gets the player's saves and ids: only from hosts that the settings allow. Nothing where
 * that isn't wanted or doesn't work.
 */
export async function loadClone(sdk: Sdk): Promise<Quillfen | null> {
  const { script, hosts } = sdk.settings.clone;
  const address = script.replace(/\[ver\]/g, sdk.face.getSDKVersion());
  if (!isListed(hosts, address) || sdk.adapter.portal.keepsSdk) return null;
  const isThere = Array.from(document.head.querySelectorAll('script')).some(
    ({ src }) => withoutScheme(src) === withoutScheme(address),
  );
  if (isThere) return null;
  page.__QuillfenInited = true;
  try {
    const fresh = `${address}${address.includes('?') ? '&' : '?'}r=${Math.floor(50_000 + Math.random() * 100_000)}`;
    await withLimit(runScript(fresh), LIMIT_MS, () => {});
  } catch {
    return null;
  } finally {
    page.__QuillfenInited = false;
  }
  const clone = page.__Quillfen?.cloneObj;
  return offersAll(clone, sdk.face) ? clone! : null;
}
