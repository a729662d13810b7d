import type { SWFData } from '../SWFData';

/** The bytes of a text like "0a ff"; whatever is no digit parts them. */
export const bytesOf = (hex: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(hex.match(/[0-9a-f]{2}/g) ?? [], byte => parseInt(byte, 16));

export const hexOf = (data: SWFData): string =>
  [...data.__data()].map(byte => byte.toString(16).padStart(2, '0')).join('');
