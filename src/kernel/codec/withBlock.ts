import { ASM } from './ASM';
import { ModuleCPP, type Address } from './ModuleCPP';

/**
 * Copies bytes into a block of the codec module's memory for as long as `use` runs, then frees it, also when something
 * throws. What lives longer (fonts, video files, pushed frames) takes its block from `ASM` itself.
 * @param owner one of `ASMMemOwner`
 */
export function withBlock<T>(bytes: Uint8Array, owner: uint, use: (address: Address, length: uint) => T): T {
  const address = ASM.getBuffer(bytes.length, owner);
  try {
    ModuleCPP.HEAPU8.set(bytes, address);
    return use(address, bytes.length);
  } finally {
    ASM.freeBuffer(address);
  }
}

/** Copies a result block out of the module's memory and frees it. */
export function takeBlock(address: Address, length: uint): Uint8Array<ArrayBuffer> {
  const bytes = ModuleCPP.HEAPU8.slice(address, address + length) as Uint8Array<ArrayBuffer>;
  ASM.freeBuffer(address);
  return bytes;
}
