/*
 * Compares blending on the GPU with formulas worked out in plain numbers, for each pair from a
 * list of opaque, translucent and empty colours. Further tests cover what lies below turned
 * images, the number of programs made and linked, and the order of clamping and alpha in colour
 * transforms. They run for both WebGL versions, with a new drawing for each test.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { ColorTransform } from '../../core/geom/ColorTransform';
import { BitmapData } from '../bitmap/BitmapData';
import { BlendMode } from '../blendModes';
import { openDrawing, paint, type TestContext } from '../testing';
import { WGLBlendModeShaders } from './WGLBlendModeShaders';

/** The published definitions: what the colour below (b) and the image's (s) make of each other where both are opaque. */
const definitions: [name: keyof typeof BlendMode, blend: (b: number, s: number) => number][] = [
  ['NORMAL_1', (b, s) => s],
  ['MULTIPLY', (b, s) => b * s],
  ['SCREEN', (b, s) => b + s - b * s],
  ['LIGHTEN', Math.max],
  ['DARKEN', Math.min],
  ['DIFFERENCE', (b, s) => Math.abs(b - s)],
  ['OVERLAY', (b, s) => (b <= 0.5 ? 2 * b * s : 1 - 2 * (1 - b) * (1 - s))],
  ['HARDLIGHT', (b, s) => (s <= 0.5 ? 2 * b * s : 1 - 2 * (1 - b) * (1 - s))],
  ['INVERT', b => 1 - b],
];
const colors = [0xff000000, 0xffffffff, 0xff8040c0, 0xff20e060, 0x80ff8000, 0x40404040, 0];
const parts = (argb: uint): number[] =>
  [argb >>> 24, (argb >> 16) & 255, (argb >> 8) & 255, argb & 255].map(v => v / 255);

describe.each([2, 1] as const)('WebGL %i', version => {
  let drawing: TestContext;
  beforeEach(() => void (drawing = openDrawing(version, 64, 64)));

  test.each(definitions)('%s', (name, blend) => {
    const size = colors.length;
    const target = paint(size, size, x => colors[x]!);
    // Colours below vary by column and those above by row, so a single draw covers all 49 pairs.
    const image = paint(size, size, (x, y) => colors[y]!);
    target.__drawWithQuality(image, null, null, BlendMode[name] as int);
    const pixels = target.__getPixels();
    for (const [x, below] of colors.entries())
      for (const [y, above] of colors.entries()) {
        const [ab, ...b] = parts(below) as [number, ...number[]];
        const [as, ...s] = parts(above) as [number, ...number[]];
        // The sum of three parts, already multiplied by alpha: the image where nothing lies below,
        // what lies below where the image lets it through, and the blend where both are. INVERT
        // ignores the image's colour and counts it as white. For MULTIPLY with 0x80ff8000 on
        // white, green is 0.498 + 0.502 * 0.502 = 0.75, or about 191.
        const expected = b.map(
          (cb, i) => as * (1 - ab) * (name === 'INVERT' ? 1 : s[i]!) + ab * (1 - as) * cb + as * ab * blend(cb, s[i]!),
        );
        const actual = [...pixels.subarray(4 * (y * size + x), 4 * (y * size + x) + 4)];
        const difference = [...expected, as + ab * (1 - as)].map((v, i) => Math.abs(v * 255 - actual[i]!));
        // Colours are stored in 8 bits and multiplied by alpha, so rounding adds up to a few
        // steps.
        expect(Math.max(...difference), `${name}: ${above.toString(16)} on ${below.toString(16)}`).toBeLessThan(3);
      }
  });

  test('blending finds the right pixels below a turned and scaled image', () => {
    const { ctx } = drawing;
    // Red grows by 4 with each column and green by 4 with each row. Reading the place of a
    // neighbouring pixel thus exceeds the tolerance of 1 below.
    const target = paint(64, 64, (x, y) => 0xff000000 | ((x * 4) << 16) | ((y * 4) << 8));
    const white = new BitmapData(8, 8, true, 0xffffffff);
    const before = target.__getPixels().slice();
    ctx.saveAndReset().setRenderToBitmapData(target).blendMode(BlendMode.MULTIPLY);
    for (const smoothing of [true, false]) {
      // The three placements are one turned and scaled, one hanging over the left edge, and one
      // wholly outside the 64 pixels of the target.
      ctx.setTransform(3, 2, -2, 3, 30, 10).drawImage(white, false, smoothing);
      ctx.setTransform(2, 0, 0, 1, -5, 50).drawImage(white, false, smoothing);
      ctx.setTransform(1, 0, 0, 1, 200, 0).drawImage(white, false, smoothing);
    }
    ctx.restore();
    target.__drawingToTextureStart();
    target.__drawingToTextureStop();
    // Multiplying with white changes nothing, wherever it lands.
    const after = target.__getPixels();
    expect(after.findIndex((value, i) => Math.abs(value - before[i]!) > 1)).toBe(-1);
  });

  test('every shader compiles, and is made once', () => {
    const gpu = drawing.ctx.context;
    const gl = gpu.__gl;
    const link = vi.spyOn(gl, 'linkProgram');
    const { batchingShaders, singleShaders, blendModeShaders } = drawing.ctx.__render2D.__version;
    // Some were linked with the context.
    const ahead = batchingShaders.shadersMap.size + singleShaders.shadersMap.size;
    const both = [false, true];
    const makeAll = (): unknown[] =>
      [0, 1, 2, 3, 4].flatMap(colors => {
        // 0 to 3 are the combinations of multiplier and offset, and 4 stands for alpha alone,
        // which is not combined with the others.
        const [alphaOnly, multiplier, offset] = [colors === 4, (colors & 2) > 0, (colors & 1) > 0];
        return [
          ...(version === 2 ? both : [false]).map(mix =>
            batchingShaders.getProgram(gpu, alphaOnly, multiplier, offset, mix),
          ),
          ...both.flatMap(repeat =>
            both.flatMap(clamp => [
              singleShaders.getProgram(gpu, alphaOnly, multiplier, offset, repeat, clamp),
              ...WGLBlendModeShaders.sBlendModeWithShader.map(mode =>
                blendModeShaders.getProgram(gpu, mode, alphaOnly, multiplier, offset, repeat, clamp),
              ),
            ]),
          ),
        ];
      });
    const programs = makeAll();
    expect(makeAll()).toEqual(programs);
    // Each of the 5 colour cases has 2 batching programs, 4 single ones and 4 for each of 7 blend
    // modes: 5 * (2 + 4 + 28) = 170. WebGL 1 has one batching program per case, which makes 165.
    expect(new Set(programs).size).toBe(version === 2 ? 170 : 165);
    const linked = link.mock.calls.map(([program]) => gl.getProgramParameter(program, gl.LINK_STATUS) as boolean);
    // Counted after both runs of `makeAll`, so a program linked again in the second would make the
    // number too high.
    expect([linked.length, linked.every(Boolean)]).toEqual([programs.length - ahead, true]);
  });

  test('colour transforms clamp before alpha is applied, and leave empty pixels alone', () => {
    const target = new BitmapData(2, 1, true, 0);
    const image = paint(2, 1, x => (x ? 0x80ff8000 : 0));
    target.__drawWithQuality(image, null, new ColorTransform(1, 2, 63.99, 1, 255, 0, 4, 0));
    // Red 1 + 1 and green 2 * 0.502 are cut to 1 before alpha makes them 128. Blue is the offset
    // alone, 4 * 0.502, about 2. The empty pixel ignores the red offset of 255.
    expect([...target.__getPixels()]).toEqual([0, 0, 0, 0, 128, 128, 2, 128]);
    const tooMuch = new BitmapData(1, 1, true, 0);
    // A multiplier of 64 is one too large to be held and gives 0 for red, while 63.99 still clamps
    // to 255.
    tooMuch.__drawWithQuality(new BitmapData(1, 1, true, 0xffffffff), null, new ColorTransform(64, 63.99, 1, 1));
    expect([...tooMuch.__getPixels()]).toEqual([0, 255, 255, 255]);
  });
});
