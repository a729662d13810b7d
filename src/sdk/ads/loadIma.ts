import type { Sdk } from '../Sdk';
import { loadVendorScript } from './loadVendorScript';

const hasIma = (): boolean => !!(globalThis as { google?: { ima?: unknown } }).google?.ima;

/** Brings `google.ima`, which plays the video ads of many vendors. */
export async function loadIma({ settings }: Sdk): Promise<void> {
  const { imaScript } = settings.ads;
  if (!imaScript && !hasIma()) throw new Error('The settings have no "ads.imaScript", which plays video ads');
  await loadVendorScript(imaScript, hasIma);
}
