import { ASMMemOwner } from './ASMMemOwner';
import type { Instance } from './Instance';
import type { Address } from './ModuleCPP';

/** JPEG XR files begin with "II" and 0xBC. */
export const isJpegXr = (memory: Uint8Array, file: Address, length: uint): boolean =>
  length > 3 && memory[file] === 0x49 && memory[file + 1] === 0x49 && memory[file + 2] === 0xbc;

/**
 * Where the JPEG XR library works. It trusts the data it reads: a damaged file makes it write anywhere or fall into a trap. So
 * it has an instance of the module to itself, whose memory is set back before each call.
 */
export class JpegXrCell {
  /** The memory as it is after the start; everything behind it is heap. */
  private readonly fresh: Uint8Array;
  private readonly stack: number;

  constructor(private readonly cell: Instance) {
    this.fresh = cell.HEAPU8.slice(0, cell.exports.heapLastSize());
    this.stack = cell.exports.stackSave();
  }

  /**
   * Runs an operation on a copy of a block. Its result block (results 0 and 1: address, size) is copied back into the memory of the
   * instance that asked, along with two further results.
   */
  run(
    home: Instance,
    input: Address,
    length: uint,
    operation: (cell: Instance['exports'], copy: Address) => number,
  ): boolean {
    const { cell } = this;
    cell.HEAPU8.set(this.fresh);
    cell.exports.stackRestore(this.stack);
    try {
      const copy = cell.exports.getBuffer(length, ASMMemOwner.OWNER_IMAGE) >>> 0;
      if (copy === 0) return false;
      cell.HEAPU8.set(home.HEAPU8.subarray(input, input + length), copy);
      if (operation(cell.exports, copy) === 0) return false;
    } catch {
      return false;
    }
    const address = cell.result(0) >>> 0;
    const size = cell.result(1) >>> 0;
    const block = home.exports.getBuffer(size, ASMMemOwner.OWNER_IMAGE) >>> 0;
    if (block === 0) return false;
    home.HEAPU8.set(cell.HEAPU8.subarray(address, address + size), block);
    home.setResult(0, block);
    for (let n = 1; n < 4; n++) home.setResult(n, cell.result(n));
    return true;
  }
}
