/** The module's two forms: WebAssembly, and the same as JavaScript for browsers that lack or fail it. */
import type { Exports, Form, Imports } from './Instance';

const PAGE = 65536;
const MAX_PAGES = 8192;

export async function webAssemblyForm(binary: Uint8Array<ArrayBuffer>): Promise<Form> {
  const module = await WebAssembly.compile(binary);
  return {
    makeMemory: size => new WebAssembly.Memory({ initial: size / PAGE, maximum: MAX_PAGES }),
    instantiate: async env => {
      const imports = { env, wasi_snapshot_preview1: env } as unknown as WebAssembly.Imports;
      return (await WebAssembly.instantiate(module, imports)).exports as unknown as Exports;
    },
  };
}

/** @param instantiate what the fallback's script defines as `codecFallback` */
export const scriptForm = (instantiate: (imports: Imports) => Exports): Form => ({
  // The script gives the memory its `grow`.
  makeMemory: size => ({ buffer: new ArrayBuffer(size), grow: () => -1 }),
  instantiate: imports => Promise.resolve(instantiate(imports)),
});

/** Whether WebAssembly works here: it exists, makes an instance, and memories can grow. */
export function wasmAvailable(userAgent: string): boolean {
  if (typeof WebAssembly !== 'object' || typeof WebAssembly.instantiate !== 'function') return false;
  try {
    const empty = new WebAssembly.Module(new Uint8Array([0x00, 0x61, 0x73, 0x6d, 0x01, 0x00, 0x00, 0x00]));
    if (!(new WebAssembly.Instance(empty) instanceof WebAssembly.Instance)) return false;
  } catch {
    return false;
  }
  // These two versions cannot grow a memory.
  return !(userAgent.includes('Android') && /Chrome\/9[12]\b/.test(userAgent));
}
