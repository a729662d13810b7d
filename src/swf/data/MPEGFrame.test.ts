/*
 * Checks the header decoder with whole headers, with bytes it must reject, and with a checksum.
 */
import { expect, test } from 'vitest';
import { MPEGFrame } from './MPEGFrame';

/**
 * Feeds the bytes from index 0 upward, since the third needs what the second has set.
 */
const frameOf = (...bytes: number[]): MPEGFrame => {
  const frame = new MPEGFrame();
  bytes.forEach((byte, index) => frame.setHeaderByteAt(index, byte));
  return frame;
};

// The first size is 144000 * 128 / 44100, rounded down to 417, less 4 for the header. The padding
// bit in 0x92 adds one byte; 0xfa announces a checksum, which takes two.
test.each<[number[], string]>([
  [[0xff, 0xfb, 0x90, 0x64], 'MPEG 1.0 Layer III, 128 kbit/s, 44100 Hz, Joint stereo, 413 bytes'],
  [[0xff, 0xfb, 0x92, 0x64], 'MPEG 1.0 Layer III, 128 kbit/s, 44100 Hz, Joint stereo, 414 bytes'],
  [[0xff, 0xfa, 0x90, 0x64], 'MPEG 1.0 Layer III, 128 kbit/s, 44100 Hz, Joint stereo, 411 bytes'],
  [[0xff, 0xf3, 0x80, 0xc4], 'MPEG 2.0 Layer III, 64 kbit/s, 22050 Hz, Mono, 204 bytes'],
  [[0xff, 0xfb, 0xe4, 0x00], 'MPEG 1.0 Layer III, 320 kbit/s, 48000 Hz, Stereo, 956 bytes'],
])('%j is %s', (bytes, text) => expect(String(frameOf(...bytes))).toBe(text));

// Each list ends with the byte that must fail; the last has a valid header and one byte too many.
test.each<[number[], string]>([
  [[0xfe], 'Not a MPEG header.'],
  [[0xff, 0xdb], 'Not a MPEG header.'],
  [[0xff, 0xe3], 'Unsupported MPEG version.'],
  [[0xff, 0xfd], 'Unsupported MPEG layer.'],
  [[0xff, 0xfb, 0x00], 'Unsupported bitrate index.'],
  [[0xff, 0xfb, 0xf0], 'Unsupported bitrate index.'],
  [[0xff, 0xfb, 0x9c], 'Unsupported samplingrate index.'],
  [[0xff, 0xfb, 0x90, 0x64, 0], 'Index out of bounds.'],
])('%j: %s', (bytes, message) => expect(() => frameOf(...bytes)).toThrow(message));

test('a checksum stands between header and data', () => {
  const frame = frameOf(0xff, 0xfa, 0x90, 0x64);
  frame.setCRCByteAt(0, 0x12);
  frame.setCRCByteAt(1, 0x34);
  // 0x1234 is 4660. Without `data` the frame is four bytes of header and two of checksum.
  expect([frame.crc, frame.getFrame().length]).toEqual([4660, 6]);
});
