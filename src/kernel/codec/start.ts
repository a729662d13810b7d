/** Starts the codec module: the page does so before anything else, tests by `await codecReady()`. */
import wasm from '../../../codec/built/codec.wasm?deflated';
import fallback from '../../../codec/built/fallback.js?url';
import { Error } from '../errors';
import { warn } from '../log';
import { scriptForm, wasmAvailable, webAssemblyForm } from './forms';
import type { Exports, Imports } from './Instance';
import { ModuleCPP } from './ModuleCPP';

let ready: Promise<void> | undefined;

/** Resolves when the codec module can be used. The first call starts it. */
export const codecReady = (): Promise<void> => (ready ??= start());

async function start(): Promise<void> {
  // Tests also run where there is no navigator.
  if (wasmAvailable(typeof navigator === 'undefined' ? '' : navigator.userAgent))
    try {
      ModuleCPP.wasmBinary = await wasm();
      return await ModuleCPP.__start(await webAssemblyForm(ModuleCPP.wasmBinary));
    } catch (error) {
      // Phones short of memory refuse to reserve what the module may grow to.
      warn(`WebAssembly fails, the codec module's fallback starts: ${String(error)}`);
      ModuleCPP.wasmBinary = undefined;
    }
  return ModuleCPP.__start(scriptForm(await loadFallback()));
}

/** The fallback is a script beside the page, so that only who needs it loads its megabytes. */
const loadFallback = (): Promise<(imports: Imports) => Exports> =>
  new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = fallback;
    script.onload = () =>
      resolve((window as unknown as { codecFallback: (imports: Imports) => Exports }).codecFallback);
    script.onerror = () => reject(new Error(`The codec module's fallback does not load: ${fallback}`));
    document.head.append(script);
  });
