import { as3 } from '../class';
import { Error } from '../errors';
import { ASMMemOwner } from './ASMMemOwner';
import { ModuleCPP, type Address } from './ModuleCPP';

const BLOCK_MAGIC = 0xab2253ab;

/** Cut to thousandths, so that a report never shows more than there is. */
const megabytes = (bytes: number): number => Math.trunc((bytes / 1048576) * 1000) / 1000;

/** Blocks of the codec module's memory. */
export class ASM {
  static {
    as3(this, 'flash.__native.utils::ASM');
  }

  static _ready = false;
  static _heapSize: uint = 0;

  static ready(): void {
    ASM._ready = true;
  }

  /** Takes note of the size that the memory is about to grow to. */
  static heapRealloc(size: uint): void {
    ASM._heapSize = size >>> 0;
  }

  static heapSize(): number {
    return ModuleCPP.HEAPU8.length;
  }

  static heapUsageSize(): number {
    return ModuleCPP.heapUsageSize();
  }

  static heapLastSize(): number {
    return ModuleCPP.heapLastSize();
  }

  /** Takes a block, never 0: throws when the memory is exhausted. `withBlock` also frees it. */
  static getBuffer(size: uint, owner: uint): Address {
    const address = ModuleCPP.CPPBuffer.getBuffer(size, owner) >>> 0;
    if (address === 0) throw new Error(`Not enough c++ memory to allocate ${size} bytes`);
    return address;
  }

  static freeBuffer(address: Address): void {
    ModuleCPP.CPPBuffer.freeBuffer(address);
  }

  /** A report of what lives in the module's memory. */
  static toString(): string {
    const owners = new Map<uint, { size: number; max: number; count: number }>();
    const lastAllocations: string[] = [];
    let total = 0;
    let max = 0;
    let count = 0;
    for (let header = ModuleCPP.heapLastFragment(); header !== 0; count++) {
      const word = header >>> 2;
      const [magic, next, , size = 0, owner = 0] = ModuleCPP.HEAPU32.subarray(word, word + 5);
      if (magic !== BLOCK_MAGIC) throw new Error('c++ memory corruption was detected');
      if (count < 10) lastAllocations.push(`\t\t${megabytes(size)} MB - ${ASMMemOwner.toString(owner)}\n`);
      let sum = owners.get(owner);
      if (!sum) owners.set(owner, (sum = { size: 0, max: 0, count: 0 }));
      sum.size += size;
      sum.max = Math.max(sum.max, size);
      sum.count++;
      total += size;
      max = Math.max(max, size);
      header = next;
    }
    const ownerLines = [...owners].map(
      ([owner, sum]) =>
        `\t\t${ASMMemOwner.toString(owner)}: size: \t${megabytes(sum.size)}MB, max: \t${megabytes(sum.max)}MB, cnt: ${sum.count}\n`,
    );
    return (
      `ASM memory state:\n\t size: \t${megabytes(total)}MB\n\t max: \t${megabytes(max)}MB\n\t cnt: \t${count}\n` +
      `\t heap: \t${megabytes(ASM.heapSize())}MB\n\towners:\n${ownerLines.join('')}` +
      `\tlast allocations:\n${lastAllocations.join('')}`
    );
  }
}
