/** The numbers that stand in fields of the movie format, and their names. */
import { defineConstants, type ConstantClass } from '../../kernel/constants';

/** `toString(code)` gives the name of a code, `texts` where other parts of the runtime know it by another. */
function codes<const V extends Record<string, number>>(
  name: string,
  values: V,
  texts: Partial<Record<keyof V, string>> = {},
): ConstantClass<V> & { toString(code?: uint): string } {
  const cls = defineConstants(`flash.__native.format.swf.data.consts::${name}`, values, { type: 'uint' });
  const names = new Map(Object.entries(values).map(([key, code]) => [code, texts[key] ?? key]));
  const toString = (code?: uint): string =>
    code === undefined ? `[class ${name}]` : (names.get(code) ?? `unknown (${code})`);
  return Object.defineProperty(cls, 'toString', { value: toString });
}

export const BitmapFormat = codes('BitmapFormat', { BIT_8: 3, BIT_15: 4, BIT_24: 5 });
export const BitmapType = codes('BitmapType', { JPEG: 1, GIF89A: 2, PNG: 3 });
export const CSMTableHint = codes('CSMTableHint', { THIN: 0, MEDIUM: 1, THICK: 2 });

// Drawing takes these texts as the names of spread methods, interpolation methods, caps and joints.
export const GradientInterpolationMode = codes(
  'GradientInterpolationMode',
  { NORMAL: 0, LINEAR: 1 },
  { NORMAL: 'rgb', LINEAR: 'linearRGB' },
);
export const GradientSpreadMode = codes(
  'GradientSpreadMode',
  { PAD: 0, REFLECT: 1, REPEAT: 2 },
  { PAD: 'pad', REFLECT: 'reflect', REPEAT: 'repeat' },
);
export const LineCapsStyle = codes(
  'LineCapsStyle',
  { ROUND: 0, NO: 1, SQUARE: 2 },
  { ROUND: 'round', NO: 'none', SQUARE: 'square' },
);
export const LineJointStyle = codes(
  'LineJointStyle',
  { ROUND: 0, BEVEL: 1, MITER: 2 },
  { ROUND: 'round', BEVEL: 'bevel', MITER: 'miter' },
);

export const SoundCompression = codes('SoundCompression', {
  UNCOMPRESSED_NATIVE_ENDIAN: 0,
  ADPCM: 1,
  MP3: 2,
  UNCOMPRESSED_LITTLE_ENDIAN: 3,
  NELLYMOSER_16_KHZ: 4,
  NELLYMOSER_8_KHZ: 5,
  NELLYMOSER: 6,
  SPEEX: 11,
});
const rates = [5512, 11025, 22050, 44100];
export const SoundRate = Object.assign(codes('SoundRate', { KHZ_5: 0, KHZ_11: 1, KHZ_22: 2, KHZ_44: 3 }), {
  /** Samples a second. */
  toNumber: (code: uint): number => rates[code] ?? NaN,
});
export const SoundSize = codes('SoundSize', { BIT_8: 0, BIT_16: 1 });
export const SoundType = codes('SoundType', { MONO: 0, STEREO: 1 });

export const VideoCodecID = codes('VideoCodecID', { H263: 2, SCREEN: 3, VP6: 4, VP6ALPHA: 5, SCREENV2: 6 });
export const VideoDeblockingType = codes('VideoDeblockingType', {
  VIDEOPACKET: 0,
  OFF: 1,
  LEVEL1: 2,
  LEVEL2: 3,
  LEVEL3: 4,
  LEVEL4: 5,
});
