/**
 * Compressed textures: a header, then for each mip level some blocks, each the same picture for another family of graphics
 * chips. Numbers are big-endian.
 */
import { IllegalOperationError } from '../core/errors/IllegalOperationError';
import type { ByteArray } from '../core/utils/ByteArray';
import { ASM } from '../kernel/codec/ASM';
import { ASMMemOwner } from '../kernel/codec/ASMMemOwner';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { withBlock } from '../kernel/codec/withBlock';
import { logError, trace } from '../kernel/log';
import type { Compression } from './glCapabilities';
import type { WTexture } from './WTexture';

/** The byte after a signature that a version follows. */
const VERSIONED = 255;

const enum Format {
  /** Accepted, not decoded. */
  RGB888,
  /** A JPEG XR file for each level. */
  RGBA8888,
  RAW_COMPRESSED = 3,
  RAW_COMPRESSED_ALPHA = 5,
}

interface Block {
  /** What a device must know to use it. */
  family: Compression;
  /** WebGL's number for its format. */
  format: GLenum;
  /** The file version that brought the block. */
  since?: int;
  /** Colours and alpha are two pictures of equal size; only the first is used. */
  halves?: boolean;
}

/** The blocks of a level in their order. The first one that the device can use is taken. */
const blocks: Readonly<Partial<Record<Format, readonly Block[]>>> = {
  [Format.RAW_COMPRESSED]: [
    { family: 'S3TC', format: 0x83f1 },
    { family: 'PVRTC', format: 0x8c00 },
    { family: 'ETC1', format: 0x8d64 },
    { family: 'ETC', format: 0x9274, since: 3 },
  ],
  [Format.RAW_COMPRESSED_ALPHA]: [
    { family: 'S3TC', format: 0x83f3 },
    { family: 'PVRTC', format: 0x8c02 },
    { family: 'ETC1', format: 0x8d64, halves: true },
    { family: 'ETC', format: 0x9278, since: 3 },
  ],
};

export const readUInt24 = (bytes: ByteArray): uint =>
  (bytes.readUnsignedByte() << 16) | (bytes.readUnsignedByte() << 8) | bytes.readUnsignedByte();

export const readUInt32 = (bytes: ByteArray): uint => bytes.readUnsignedByte() * 0x1000000 + readUInt24(bytes);

export const isATF = ({ __bytes: data, length }: ByteArray, at: int): boolean =>
  at + 3 <= length && data[at] === 0x41 && data[at + 1] === 0x54 && data[at + 2] === 0x46;

/** Reads signature and version from the position on; files of the first version carry none. */
export function getATFVersion(bytes: ByteArray): uint {
  if (!isATF(bytes, bytes.position)) throw new IllegalOperationError('ATF signature not found');
  bytes.position += 3;
  const start = bytes.position;
  if (bytes.bytesAvailable >= 5 && readUInt32(bytes) === VERSIONED) return bytes.readUnsignedByte();
  bytes.position = start;
  return 0;
}

/** Uploads the levels of the file that begins at `start`, as far as the device can use them. */
export function uploadATF(texture: WTexture, bytes: ByteArray, start: int): void {
  bytes.position = start + 6;
  const versioned = bytes.readUnsignedByte() === VERSIONED;
  bytes.position = start + (versioned ? 7 : 3);
  const version = versioned ? bytes.readUnsignedByte() : 0;
  skippable(bytes, versioned ? readUInt32(bytes) : readUInt24(bytes));

  const flags = bytes.readUnsignedByte();
  if (flags & 0x80) throw new IllegalOperationError('ATF Cube maps are not supported');
  const format: Format = flags & 0x7f;
  const width = 2 ** bytes.readUnsignedByte();
  const height = 2 ** bytes.readUnsignedByte();
  if (width !== texture.__width || height !== texture.__height)
    throw new IllegalOperationError('ATF width and height dont match');

  const readLength = version === 0 ? readUInt24 : readUInt32;
  const levels = bytes.readUnsignedByte();
  for (let level = 0; level < levels; level++) {
    const variants = blocks[format];
    if (variants) uploadBlocks(texture, bytes, level, variants, version, readLength);
    else if (format === Format.RGBA8888) uploadImage(texture, bytes, level, readLength(bytes));
    else if (format !== Format.RGB888)
      throw new IllegalOperationError('Only ATF block compressed textures without JPEG-XR+LZMA are supported');
  }
}

function uploadBlocks(
  texture: WTexture,
  bytes: ByteArray,
  level: int,
  variants: readonly Block[],
  version: int,
  readLength: (bytes: ByteArray) => uint,
): void {
  let uploaded = false;
  for (const { family, format, since = 0, halves = false } of variants) {
    if (version < since) continue;
    const length = skippable(bytes, readLength(bytes));
    if (length === 0) continue;
    const { position } = bytes;
    if (!uploaded && texture.__wctx3D.__capabilities.compression[family]) {
      const end = position + (halves ? length >> 1 : length);
      texture.__uploadCompressedData(bytes.__bytes.subarray(position, end), level, format);
      uploaded = true;
    }
    if (halves) trace('ETC1 with alpha is not supported yet');
    bytes.position = position + length;
  }
}

/** A level that cannot be decoded keeps its content. */
function uploadImage(texture: WTexture, bytes: ByteArray, level: int, length: uint): void {
  if (skippable(bytes, length) === 0) return;
  const { position } = bytes;
  bytes.position = position + length;
  const file = bytes.__bytes.subarray(position, position + length);
  const image = withBlock(file, ASMMemOwner.OWNER_IMAGE, (address, size) => ModuleCPP.decode(address, size));
  if (!image.decodedResult) return logError('Decompress error');
  const { decodedData, decodedDataSize, width, height } = image;
  try {
    texture.fragmentUploadFromCPPMemory(decodedData, decodedDataSize, 0, 0, width, height, level, true);
  } finally {
    ASM.freeBuffer(decodedData);
  }
}

/** The length of what comes next, which must lie in the byte array. */
function skippable(bytes: ByteArray, length: uint): uint {
  if (bytes.position + length > bytes.length) throw new IllegalOperationError('ATF length exceeds byte array length');
  return length;
}
