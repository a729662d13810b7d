/** What outlines are filled and drawn with. Lengths are in pixels, angles in degrees. */
import type { Matrix } from '../../core/geom/Matrix';
import { Error } from '../../kernel/errors';
import { GradientInterpolationMode, GradientSpreadMode, LineCapsStyle, LineJointStyle } from '../data/constants';
import { FillType } from '../data/fillTypes';
import { SWFFocalGradient, SWFGradient, SWFGradientRecord } from '../data/gradients';
import { SWFLineStyle2 } from '../data/lineStyles';
import { SWFFillStyle } from '../data/SWFFillStyle';
import { SWFMatrix } from '../data/SWFMatrix';
import type { Character } from './Character';

/** 0xRRGGBB, or such a colour and an alpha from 0 to 1. */
export type Color = uint | readonly [rgb: uint, alpha: number];
/** A colour, or what `linear`, `radial` and `bitmap` give. */
export type Paint = Color | SWFFillStyle;
export type Point = readonly [x: number, y: number];

/** The colour as movies hold it, 0xAARRGGBB. */
export function argb(color: Color): uint {
  const [rgb, alpha] = typeof color === 'number' ? [color, 1] : color;
  return ((Math.round(alpha * 255) << 24) | rgb) >>> 0;
}

const fillOf = (type: uint, members: Partial<SWFFillStyle>): SWFFillStyle =>
  Object.assign(new SWFFillStyle(), { type, ...members });

export const toFill = (paint: Paint): SWFFillStyle =>
  paint instanceof SWFFillStyle ? paint : fillOf(FillType.SOLID, { rgb: argb(paint) });

interface GradientOptions {
  /** Where each colour stands, from 0 to 1; without it they stand at even distances. */
  places?: readonly number[];
  /** Beyond the ends: their colours, or the gradient there and back, or again from the start. */
  spread?: 'pad' | 'reflect' | 'repeat';
  /** Mixes light in place of numbers. */
  isLinearLight?: boolean;
}

const spreads = {
  pad: GradientSpreadMode.PAD,
  reflect: GradientSpreadMode.REFLECT,
  repeat: GradientSpreadMode.REPEAT,
};

function gradientOf<G extends SWFGradient>(
  gradient: G,
  colors: readonly Color[],
  { places, spread = 'pad', isLinearLight = false }: GradientOptions,
): G {
  const { length } = colors;
  if (length < 2 || length > 15) throw new Error(`A gradient has 2 to 15 colours, not ${length}.`);
  if (places && places.length !== length)
    throw new Error(`${length} colours need as many places, not ${places.length}.`);
  gradient.spreadMode = spreads[spread];
  gradient.interpolationMode = isLinearLight ? GradientInterpolationMode.LINEAR : GradientInterpolationMode.NORMAL;
  gradient.records = colors.map((color, i) => {
    const ratio = Math.round((places?.[i] ?? i / (length - 1)) * 255);
    return Object.assign(new SWFGradientRecord(), { ratio, color: argb(color) });
  });
  return gradient;
}

/** Half the side of the square that gradients are defined on. */
const REACH = 819.2;

/** Colours along the way from one point to another. */
export function linear(colors: readonly Color[], from: Point, to: Point, options: GradientOptions = {}): SWFFillStyle {
  const a = (to[0] - from[0]) / 2 / REACH;
  const b = (to[1] - from[1]) / 2 / REACH;
  return fillOf(FillType.LINEAR, {
    gradient: gradientOf(new SWFGradient(), colors, options),
    gradientMatrix: new SWFMatrix().__setTo(a, b, -b, a, (from[0] + to[0]) / 2, (from[1] + to[1]) / 2),
  });
}

/** Colours from a point outwards. `focus` moves the first colour off the centre: -1 and 1 are the rim, left and right. */
export function radial(
  colors: readonly Color[],
  center: Point,
  radius: number,
  { focus = 0, ...options }: GradientOptions & { focus?: number } = {},
): SWFFillStyle {
  const gradientMatrix = new SWFMatrix().__setTo(radius / REACH, 0, 0, radius / REACH, center[0], center[1]);
  if (focus === 0) {
    const gradient = gradientOf(new SWFGradient(), colors, options);
    return fillOf(FillType.RADIAL, { gradient, gradientMatrix });
  }
  const gradient = gradientOf(new SWFFocalGradient(), colors, options);
  gradient.focalPoint = focus;
  return fillOf(FillType.FOCAL, { gradient, gradientMatrix });
}

/** A picture, repeated or stretched at its rim. The matrix places it; without one its corner is at (0, 0). */
export function bitmap(
  picture: Character,
  { matrix, repeats = true, isSmooth = true }: { matrix?: Matrix; repeats?: boolean; isSmooth?: boolean } = {},
): SWFFillStyle {
  const types = repeats
    ? [FillType.ROUGH_REPEATING_BITMAP, FillType.REPEATING_BITMAP]
    : [FillType.ROUGH_CLIPPED_BITMAP, FillType.CLIPPED_BITMAP];
  const bitmapMatrix = new SWFMatrix();
  if (matrix) bitmapMatrix.__copyFrom(matrix);
  return fillOf(types[isSmooth ? 1 : 0]!, { bitmapId: picture.id, bitmapMatrix });
}

export interface LineOptions {
  caps?: 'round' | 'none' | 'square';
  joints?: 'round' | 'bevel' | 'miter';
  /** How far a sharp corner may reach out, in line widths. */
  miterLimit?: number;
  /** The line stays as wide as it is when the shape is scaled: in width, in height or in both. */
  keepsWidth?: 'horizontal' | 'vertical' | 'always';
  /** Ends that meet get caps all the same. */
  isOpen?: boolean;
}

const caps = { round: LineCapsStyle.ROUND, none: LineCapsStyle.NO, square: LineCapsStyle.SQUARE };
const joints = { round: LineJointStyle.ROUND, bevel: LineJointStyle.BEVEL, miter: LineJointStyle.MITER };

export function toLine(width: number, paint: Paint, options: LineOptions = {}): SWFLineStyle2 {
  const { keepsWidth, miterLimit = 3, isOpen = false } = options;
  const fill = paint instanceof SWFFillStyle ? paint : null;
  return Object.assign(new SWFLineStyle2(), {
    width: Math.round(width * 20),
    startCapsStyle: caps[options.caps ?? 'round'],
    endCapsStyle: caps[options.caps ?? 'round'],
    jointStyle: joints[options.joints ?? 'round'],
    miterLimitFactor: miterLimit,
    noHScaleFlag: keepsWidth === 'horizontal' || keepsWidth === 'always',
    noVScaleFlag: keepsWidth === 'vertical' || keepsWidth === 'always',
    noClose: isOpen,
    hasFillFlag: fill !== null,
    fillType: fill,
    color: fill ? 0 : argb(paint as Color),
  });
}
