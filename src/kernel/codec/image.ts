import { ASMMemOwner } from './ASMMemOwner';
import { ModuleCPP } from './ModuleCPP';
import { takeBlock, withBlock } from './withBlock';

export interface DecodedImage {
  width: uint;
  height: uint;
  /** RGBA rows from the top, colours as the file stores them (not premultiplied). */
  pixels: Uint8Array<ArrayBuffer>;
}

/** Decodes a PNG, JPEG, GIF (its first frame) or JPEG XR file, or gives null when it is damaged. */
export function decodeImage(file: Uint8Array): DecodedImage | null {
  const image = withBlock(file, ASMMemOwner.OWNER_IMAGE, (address, length) => ModuleCPP.decode(address, length));
  if (!image.decodedResult) return null;
  const { width, height, decodedData, decodedDataSize } = image;
  return { width, height, pixels: takeBlock(decodedData, decodedDataSize) };
}

/**
 * Encodes premultiplied RGBA pixels, or gives null when that fails.
 * @param level JPEG: quality, 0 to 100. JPEG XR: quantization, 1 (lossless) to 100. PNG: not used
 */
export function encodeImage(
  format: 'PNG' | 'JPEG' | 'JXR',
  pixels: Uint8Array,
  width: uint,
  height: uint,
  level: number = format === 'JPEG' ? 100 : 1,
): Uint8Array<ArrayBuffer> | null {
  const file = withBlock(pixels, ASMMemOwner.OWNER_IMAGE, (address, length) =>
    format === 'PNG'
      ? ModuleCPP.encodePNG(address, length, width, height)
      : ModuleCPP[`encode${format}`](address, length, width, height, level),
  );
  return file.encodedResult ? takeBlock(file.encodedData, file.encodedDataSize) : null;
}
