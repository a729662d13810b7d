import { ASMMemOwner } from './ASMMemOwner';
import { ModuleCPP, type Address, type CompressionResult } from './ModuleCPP';
import { takeBlock, withBlock } from './withBlock';

/** zlib: with header and checksum; deflate: the raw data alone; lzma: with the 13-byte header of `.lzma` files. */
export type Packing = 'zlib' | 'deflate' | 'lzma';

interface Packer {
  readonly compress: (input: Address, length: uint) => CompressionResult;
  readonly uncompress: (input: Address, length: uint, expected: uint) => CompressionResult;
}

const packers: Record<Packing, Packer> = {
  zlib: {
    compress: (input, length) => ModuleCPP.compressZLIB(input, length),
    uncompress: (input, length, expected) => ModuleCPP.decompressZLIB(input, length, expected, true),
  },
  deflate: {
    compress: (input, length) => ModuleCPP.compressDeflate(input, length),
    // The module skips two bytes in front and four behind, and never reads them.
    uncompress: (input, length, expected) => ModuleCPP.decompressInflate(input - 2, length + 6, expected),
  },
  lzma: {
    compress: (input, length) => ModuleCPP.compressLZMA(input, length),
    uncompress: (input, length, expected) => ModuleCPP.decompressLZMA(input, length, expected),
  },
};

/** The bytes compressed, or null when memory is short. */
export function compress(bytes: Uint8Array, packing: Packing = 'zlib'): Uint8Array<ArrayBuffer> | null {
  return result(withBlock(bytes, ASMMemOwner.OWNER_ARCH, packers[packing].compress));
}

/**
 * The bytes decompressed, or null when they are damaged or cut off.
 * @param expected the output's length if known: saves memory, but need not be right
 */
export function uncompress(
  bytes: Uint8Array,
  packing: Packing = 'zlib',
  expected: uint = 0,
): Uint8Array<ArrayBuffer> | null {
  const { uncompress: unpack } = packers[packing];
  return result(withBlock(bytes, ASMMemOwner.OWNER_ARCH, (input, length) => unpack(input, length, expected)));
}

const result = (packed: CompressionResult): Uint8Array<ArrayBuffer> | null =>
  packed.errorCode === 0 ? takeBlock(packed.resultBuffer, packed.resultBufferDataSize) : null;
