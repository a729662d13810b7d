import { expect, test } from 'vitest';
import { register } from '../../kernel/class';
import { SWFData } from '../SWFData';
import { bytesOf, hexOf } from '../testing/hex';
import type { IFilter } from './filters';

/** Stands in for every filter that is drawn with. */
class Drawn {
  values: unknown[];
  isFixed = false;
  constructor(...values: unknown[]) {
    this.values = values;
  }
  __setFixedHash(): this {
    this.isFixed = true;
    return this;
  }
  clone(): Drawn {
    // The new object starts with `isFixed` false, so the check on the copy passes only if the
    // record fixes the hash of the clone again.
    return new Drawn(...this.values);
  }
}
for (const name of 'DropShadow Blur Glow Bevel GradientGlow Convolution ColorMatrix GradientBevel'.split(' '))
  register(class extends Drawn {}, `flash.filters::${name}Filter`);

const read = (hex: string): IFilter => {
  const data = new SWFData();
  data.__write(bytesOf(hex));
  data.position = 0;
  const filter = data.readFILTER();
  // Leftover bytes would mean that the layout of the record is too short.
  expect(data.bytesAvailable).toBe(0);
  return filter;
};

/**
 * Numbers are little-endian: `00000200` is 0x00020000, which is 2 in 16.16 fixed point.
 */
const blur = '00000200 00000300';
/**
 * After the blur come the angle, 0xc90f / 65536 = 0.7853851318359375, the distance 4, and the
 * strength 0x0180 / 256 = 1.5.
 */
const slope = `${blur} 0fc90000 00000400 8001`;
/**
 * The file has radians and the runtime filter takes degrees. The operations run in the same order
 * as in the record, so the results are equal to the last bit.
 */
const angle = (180 * 0.7853851318359375) / Math.PI;
/**
 * The 32-bit float 1, low byte first.
 */
const one = '0000803f';

// Each row has the bytes, the expected text and the expected constructor values. The first byte is
// the filter id. The first two rows differ only in the 0x20 bit of the last byte, which turns
// `hideObject`, the last value, from false to true.
test.each<[string, string, unknown[]]>([
  [
    `00 11223380 ${slope} 23`,
    '[DropShadowFilter] DropShadowColor: #112233, BlurX: 2, BlurY: 3, Angle: 0.7853851318359375, Distance: 4, Strength: 1.5, Passes: 3, Flags: CompositeSource',
    [4, angle, 0x112233, 128 / 255, 2, 3, 1.5, 3, false, false, false],
  ],
  [
    `00 11223380 ${slope} 03`,
    '[DropShadowFilter] DropShadowColor: #112233, BlurX: 2, BlurY: 3, Angle: 0.7853851318359375, Distance: 4, Strength: 1.5, Passes: 3',
    [4, angle, 0x112233, 128 / 255, 2, 3, 1.5, 3, false, false, true],
  ],
  [`01 ${blur} 28`, '[BlurFilter] BlurX: 2, BlurY: 3, Passes: 5', [2, 3, 5]],
  [
    `02 112233ff ${blur} 8001 c1`,
    '[GlowFilter] GlowColor: #112233, BlurX: 2, BlurY: 3, Strength: 1.5, Passes: 1, Flags: InnerGlow, Knockout',
    [0x112233, 1, 2, 3, 1.5, 1, true, true],
  ],
  [
    `03 112233ff 44556600 ${slope} 11`,
    '[BevelFilter] ShadowColor: #445566, HighlightColor: #112233, BlurX: 2, BlurY: 3, Angle: 0.7853851318359375, Distance: 4, Strength: 1.5, Passes: 1, Flags: OnTop',
    [4, angle, 0x112233, 1, 0x445566, 0, 2, 3, 1.5, 1, 'full', false],
  ],
  [
    `04 02 112233ff 44556600 00 ff ${slope} 81`,
    '[GradientGlowFilter] BlurX: 2, BlurY: 3, Angle: 0.7853851318359375, Distance: 4, Strength: 1.5, Passes: 1, Flags: InnerShadow\n  GradientColors: #112233, #445566\n  GradientRatios: 0, 255',
    [4, angle, [0x112233, 0x445566], [1, 0], [0, 255], 2, 3, 1.5, 1, 'inner', false],
  ],
  [
    `05 02 01 ${one} 00000000 ${one} 00000040 000000ff 03`,
    '[ConvolutionFilter] DefaultColor: #000000, Divisor: 1, Bias: 0, Flags: Clamp, PreserveAlpha\n  Matrix:\n    [0] 1, 2',
    [2, 1, [1, 2], 1, 0, true, true, 0, 1],
  ],
  [
    `06 ${one.repeat(20)}`,
    `[ColorMatrixFilter]${['R', 'G', 'B', 'A'].map(row => `\n  [${row}] 1, 1, 1, 1, 1`).join('')}`,
    [Array(20).fill(1)],
  ],
  [
    `07 00 ${slope} 01`,
    '[GradientBevelFilter] BlurX: 2, BlurY: 3, Angle: 0.7853851318359375, Distance: 4, Strength: 1.5, Passes: 1',
    [4, angle, [], [], [], 2, 3, 1.5, 1, 'outer', false],
  ],
])('%s', (hex, text, values) => {
  const filter = read(hex);
  expect(filter.toString()).toBe(text);
  expect(filter.filter).toMatchObject({ values, isFixed: true });
  const copy = filter.clone();
  // The copy must own its runtime filter and not share the one of the source.
  expect(copy.filter).not.toBe(filter.filter);
  expect(copy.filter).toMatchObject({ values, isFixed: true });
  const data = new SWFData();
  data.writeFILTER(copy);
  expect(hexOf(data)).toBe(hex.replace(/ /g, ''));
});

// The ids run from 0 to 7, so 8 is the first one that has to be refused.
test('there are eight kinds', () => {
  expect(() => read('08')).toThrow('Unknown filter ID: 8');
});
