import { expect, test } from 'vitest';
import { ColorUtils } from '../utils/ColorUtils';
import { FillType } from './fillTypes';
import {
  SWFMorphFillStyle,
  SWFMorphFocalGradient,
  SWFMorphGradientRecord,
  SWFMorphLineStyle,
  SWFMorphLineStyle2,
} from './morphStyles';
import { SWFMatrix } from './SWFMatrix';

const make = <T extends object>(record: T, members: Partial<T>): T => Object.assign(record, members);
const moved = (tx: number): SWFMatrix => new SWFMatrix().__setTo(1, 0, 0, 1, tx, 0);

test('widths and ratios lie between, cut to whole numbers', () => {
  const widthAt = (startWidth: number, endWidth: number, ratio: number): number =>
    make(new SWFMorphLineStyle(), { startWidth, endWidth }).getMorphedLineStyle(ratio).width;
  expect([widthAt(21, 40, 0.5), widthAt(100, 40, 0.3), widthAt(20, 40, 0), widthAt(20, 40, 1)]).toEqual([
    30, 82, 20, 40,
  ]);
  const stop = make(new SWFMorphGradientRecord(), { startRatio: 0, endRatio: 255 });
  expect(stop.getMorphedGradientRecord(0.5).ratio).toBe(127);
});

test('fills keep their kind', () => {
  const picture = make(new SWFMorphFillStyle(), {
    type: FillType.CLIPPED_BITMAP,
    bitmapId: 5,
    startBitmapMatrix: moved(20),
    endBitmapMatrix: moved(40),
  }).getMorphedFillStyle(0.5);
  expect([picture.type, picture.bitmapId, String(picture.bitmapMatrix)]).toEqual([
    FillType.CLIPPED_BITMAP,
    5,
    '(a=0.05, b=0, c=0, d=0.05, tx=30, ty=0)',
  ]);
  const focal = make(new SWFMorphFillStyle(), {
    type: FillType.FOCAL,
    startGradientMatrix: moved(0),
    endGradientMatrix: moved(0),
    gradient: make(new SWFMorphFocalGradient(), { startFocalPoint: 0.5, endFocalPoint: -0.5 }),
  });
  expect(focal.getMorphedFillStyle(0).gradient!.focalPoint).toBe(0);
  const line = make(new SWFMorphLineStyle2(), { hasFillFlag: true, fillType: focal }).getMorphedLineStyle(1);
  expect([line.fillType!.type, line.color]).toEqual([FillType.FOCAL, 0]);
});

test('colours lie between channel by channel', () => {
  const { interpolate, rgbaToString, argbToString } = ColorUtils;
  expect(interpolate(0xff000000, 0xffffffff, 0.5)).toBe(0xff7f7f7f);
  expect(interpolate(0x80123456, 0, 0)).toBe(0x80123456);
  // The sum of the fractions falls just below the end.
  expect(interpolate(0x010000, 0x210000, 1)).toBe(0x200000);
  expect([rgbaToString(0x80ff8000), argbToString(0x80ff8000)]).toEqual(['#ff8000(80)', '#(80)ff8000']);
});
