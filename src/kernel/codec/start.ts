/** Starts the codec module: the page does so before anything else, tests by `await codecReady()`. */
import wasm from '../../../codec/built/codec.wasm?deflated';
import fallback from '../../../codec/built/fallback.js?url';
import { warn } from '../log';
import { pageLoader } from '../pageLoader';
import { runScript } from '../runScript';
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
async function loadFallback(): Promise<(imports: Imports) => Exports> {
  const page = window as { codecFallback?: (imports: Imports) => Exports };
  if (pageLoader) await pageLoader.fetchScript(fallback, () => !!page.codecFallback);
  else await runScript(fallback);
  return page.codecFallback!;
}
