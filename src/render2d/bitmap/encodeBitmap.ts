import { ByteArray } from '../../core/utils/ByteArray';
import { encodeImage } from '../../kernel/codec/image';
import { logError } from '../../kernel/log';
import type { BitmapData } from './BitmapData';
import { JPEGEncoderOptions, JPEGXREncoderOptions, PNGEncoderOptions } from './encoderOptions';

/** The format that the options ask for, and its setting. */
function formatOf(options: object | null): [format: 'PNG' | 'JPEG' | 'JXR', level?: number] | null {
  if (options instanceof PNGEncoderOptions) return ['PNG'];
  if (options instanceof JPEGEncoderOptions) return ['JPEG', Math.trunc(options.quality)];
  if (options instanceof JPEGXREncoderOptions) return ['JXR', Math.trunc(options.quantization)];
  return null;
}

/** Writes the whole bitmap as a file into the byte array, or a new one. */
export function encodeBitmap(bitmap: BitmapData, options: object | null, bytes: ByteArray | null): ByteArray | null {
  const format = formatOf(options);
  if (!format) return null;
  const file = encodeImage(format[0], bitmap.__getPixels(), bitmap._width, bitmap._height, format[1]);
  if (file) return (bytes ?? new ByteArray()).__fromArrayBuffer(file.buffer);
  logError('__encodeWithCPP: encode error');
  return null;
}
