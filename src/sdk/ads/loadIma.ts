import type { Sdk } from '../Sdk';
import { loadVendorScript } from './loadVendorScript';

const hasIma = (): boolean => !!(globalThis as { google?: { ima?: unknown } }).google?.ima;

/** Brings `google.ima`, which plays the video ads of many vendors. */
export const loadIma = (sdk: Sdk): Promise<void> => loadVendorScript(sdk.settings.ads.imaScript, hasIma);
